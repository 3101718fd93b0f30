#pragma once

#include <optional>

#include "engine/draw/draw_list.h"

namespace ruxi {

// Where a list is painted to.
struct RenderTarget {
    unsigned framebuffer = 0;
    int width = 0, height = 0;
    std::optional<Colour> background = Colour{0, 0, 0, 1};  // nothing: over what is there
    std::optional<Bounds> part = {};                        // paint only here, in pixels
};

void render(const DrawList& list, const RenderTarget& target);

}  // namespace ruxi
