#pragma once

#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::spare {

struct Packing {
    std::vector<Vec2> places;  // the top left corner of each rectangle
    Vec2 size;                 // of all together
};

// Lays rectangles of these sizes side by side without overlap, in the order given; largest first
// wastes least. Each goes into the gap that fits it best, or else makes the whole grow to the right
// or downwards, whichever leaves the smaller gap.
Packing packBlocks(std::span<const Vec2> sizes);

}  // namespace ruxi::spare
