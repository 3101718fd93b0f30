#include "devtools/trials/yard_services.h"

#include "engine/display/shape.h"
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

}  // namespace ruxi::devtools
