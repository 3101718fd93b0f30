#include "devtools/trials/yard_services.h"

#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "levels/runtime/helper.h"
#include "lib/graphics/display.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

YardSounds::YardSounds() {
    SoundLoader.dynamicLoadSounds(group);
}

void YardSounds::unload() {
    SoundLoader.removeDynamicSounds(group);
}

YardSky::YardSky(Group& parent) : clouds_(createIn<Group>(parent)) {
    clouds_->name = "cloud1";
    for (int i = 0; i < 6; ++i) {
        const Ref<Group> cloud = createIn<Group>(*clouds_, 240 + i * 560, screen().T + (i % 2 ? 260 : 380));
        createIn<Rect>(*cloud, 0, 0, 200, 56, 28);
        createIn<Circle>(*cloud, -22, -28, 48);
        createIn<Circle>(*cloud, 38, -22, 32);
    }
}

void YardSky::addToCamera(Camera& camera) {
    camera.addLayer(clouds_->name, clouds_, {.moveRatioX = 0.08, .lockY = true, .lockScale = true});
}

Ref<DisplayObject> YardSky::layerNamed(std::string_view name) const {
    return name == clouds_->name ? clouds_ : nullptr;
}

void PaintingSheet::build() {
    const Vec2 middle = screen().bounds().centre();
    addFullScreenColorBackground(*this, house::paper)->addTouchListener([](TouchEvent&) { return true; });
    createIn<Text>(*this, {figure_, middle.x, middle.y - 200, 96, Font::rounded, house::ink});
    addTrialButton(*this, "confirm", middle, [this] { confirm(); });
}

void PaintingSheet::show(double time) {
    isVisible = true;
    ctx_->transMgr.add(this, {.time = time, .y = 0});
}

void PaintingSheet::hide() {
    ctx_->transMgr.cancel(this);
    isVisible = false;
    y = screen().RH;
}

void PaintingSheet::confirm() {
    hide();
    levels::reportPainting(*Ref(ctx_), Ref(tag_));
}

}  // namespace ruxi::devtools
