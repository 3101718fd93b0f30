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
