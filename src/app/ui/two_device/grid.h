#pragma once

#include <string>
#include <string_view>
#include <unordered_set>

#include "engine/base/geometry.h"

namespace ruxi::two_device {

struct Cell {
    int row = 0, column = 0;
    bool operator==(const Cell&) const = default;

    struct Hash {
        std::size_t operator()(Cell cell) const noexcept {
            return static_cast<std::size_t>(cell.row) * 1021 + static_cast<std::size_t>(cell.column);
        }
    };
};
using CellSet = std::unordered_set<Cell, Cell::Hash>;

// An endless grid. Row and column 0 lie just above and left of its origin, and own their lower
// and right edges. A cell's id is "row,column".
struct Grid {
    Vec2 centre;
    double gridW = 1, gridH = 1;

    Cell getIndexInPostion(Vec2 point) const;
    std::string getIdInPosition(Vec2 point) const { return getIdInIndex(getIndexInPostion(point)); }
    Vec2 getGridPostionInIndex(Cell cell) const;  // its middle

    static std::string getIdInIndex(Cell cell);
    static Cell getIndexInId(std::string_view id);
    // The cells, and the square of that radius around each.
    static CellSet spread(const CellSet& cells, int radius);
};

// The share of the course's cells that are painted; 0 for a course without any.
double calcScore(const CellSet& course, const CellSet& painted);

}  // namespace ruxi::two_device
