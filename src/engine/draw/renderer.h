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

// Waits until the graphics have done all that they were given. Long work that is spread
// over ticks calls it in each, or the first picture after them would pay for all.
void finishRendering();
// Without a graphics card: lets go of what earlier pictures were made of. To be called right after much was
// drawn.
void releaseFinishedPictures();

}  // namespace ruxi
