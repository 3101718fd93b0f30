/*
 * Computes the centres and sizes of grid slots, page after page.
 */
#include "lib/ui/layout.h"

namespace ruxi {

// With 2 rows and 3 columns in a box of 300 by 200 from 0, index 7 is the second slot of page 1: x
// is 1536 + 150, y is 50. Rows and columns must not be 0.
std::vector<GridSlot> layoutSetting(const SlotArea& area, int count) {
    const double width = area.box.width() / area.column, height = area.box.height() / area.row;
    std::vector<GridSlot> slots;
    for (int index = 0; index < count; ++index) {
        const int page = index / (area.row * area.column), onPage = index % (area.row * area.column);
        slots.push_back({.x = page * area.moveW + area.box.xMin + (onPage % area.column + 0.5) * width,
                         .y = area.box.yMin + (onPage / area.column + 0.5) * height,
                         .width = 0.9 * width,
                         .height = 0.9 * height});
    }
    return slots;
}

}  // namespace ruxi
