#pragma once

#include "engine/display/image.h"

namespace ruxi {

// The daisy that turns, once it is played, while something is being waited for.
inline Ref<Sprite> createSpinner(Group& parent, Vec2 place) {
    const Ref<Texture> texture = loadTexture("assets/images/scene/webview/loading-sprite.png");
    const Ref<Sprite> spinner = createIn<Sprite>(
        parent, Sheet::grid(texture, 64, 64, 12, 768, 64),
        std::vector<Sequence>{{.name = "loading", .count = 12, .time = 600}}, place.x, place.y);
    spinner->name = "spinner";
    return spinner;
}

}  // namespace ruxi
