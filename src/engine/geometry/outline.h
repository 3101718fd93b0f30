#pragma once

#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// A picture as RGBA bytes, row by row from the top, that stands for a size in
// units.
struct PixelView {
    std::span<const unsigned char> rgba;
    int columns = 0, rows = 0;
    double width = 0, height = 0;
};

// The border of the largest connected area of opaque pixels (alpha above one
// half), in units from the picture's top left. Details up to the size
// `coarseness` may be lost, holes are ignored. A simple closed polygon, or
// nothing where no pixel is opaque.
std::vector<Vec2> outline(const PixelView& picture, double coarseness);

}  // namespace ruxi
