#pragma once

#include <optional>

#include "engine/draw/draw_list.h"

namespace ruxi {

// Where a list is painted to.
struct RenderTarget {
    unsigned framebuffer = 0;  // 0: the window
    int width = 0, height = 0;
    std::optional<Colour> background = Colour{0, 0, 0, 1};  // nothing: over what is there
    // The window's first row of pixels is its lowest, that of a texture its top.
    bool isFlipped = false;
};

void render(const DrawList& list, const RenderTarget& target);

}  // namespace ruxi
