/*
 * Converts between points, cells and their ids, and scores how much of a course was painted.
 */
#include "app/ui/two_device/grid.h"

#include <algorithm>
#include <charconv>

namespace ruxi::two_device {

// Rounding up gives a cell its far edge: with a width of 10, offsets 0.1 to 10 are column 1, and 0
// is column 0.
Cell Grid::getIndexInPostion(Vec2 point) const {
    return {static_cast<int>(std::ceil((point.y - centre.y) / gridH)),
            static_cast<int>(std::ceil((point.x - centre.x) / gridW))};
}

Vec2 Grid::getGridPostionInIndex(Cell cell) const {
    return centre + Vec2{(cell.column - 0.5) * gridW, (cell.row - 0.5) * gridH};
}

std::string Grid::getIdInIndex(Cell cell) {
    return std::to_string(cell.row) + "," + std::to_string(cell.column);
}

// A part that can't be read stays 0, so "3" gives row 3, column 0.
Cell Grid::getIndexInId(std::string_view id) {
    Cell cell;
    const char* const end = id.data() + id.size();
    const char* const comma = std::from_chars(id.data(), end, cell.row).ptr;
    if (comma != end) std::from_chars(comma + 1, end, cell.column);
    return cell;
}

// Radius 1 turns a lone cell into 9; overlaps merge in the set.
CellSet Grid::spread(const CellSet& cells, int radius) {
    CellSet wider;
    for (const Cell cell : cells)
        for (int row = cell.row - radius; row <= cell.row + radius; ++row)
            for (int column = cell.column - radius; column <= cell.column + radius; ++column)
                wider.insert({row, column});
    return wider;
}

// Paint outside the course costs nothing: 3 of 4 cells hit gives 0.75, however many others are
// painted.
double calcScore(const CellSet& course, const CellSet& painted) {
    if (course.empty()) return 0;
    const auto matched = std::ranges::count_if(course, [&](Cell cell) { return painted.contains(cell); });
    return static_cast<double>(matched) / static_cast<double>(course.size());
}

}  // namespace ruxi::two_device
