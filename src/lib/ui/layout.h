#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

struct SlotArea {
    int row = 1, column = 1;  // of one page
    Bounds box;
    double moveW = 1536;  // from one page to the next
};

struct GridSlot {
    double x = 0, y = 0;  // its centre
    double width = 0, height = 0;
};

// Places for so many things in a grid without gaps, row by row, page beside page.
// Each fills nine tenths of its room.
std::vector<GridSlot> layoutSetting(const SlotArea& area, int count);

}  // namespace ruxi
