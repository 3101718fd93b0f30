#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

class Group;
struct Colour;

struct CellIndex {
    int row = 0, column = 0;
    bool operator==(const CellIndex&) const = default;

    struct Hash {
        std::size_t operator()(CellIndex cell) const noexcept {
            return static_cast<std::size_t>(cell.row) * 1021 + static_cast<std::size_t>(cell.column);
        }
    };
};
using CellSet = std::unordered_set<CellIndex, CellIndex::Hash>;

struct CellRecord {
    std::string id;
    CellIndex index;
    Vec2 centre;
};

// An endless grid. Row and column 1 lie just below and right of its origin. A point on a line
// belongs to the cell above it or left of it. A cell's id is "row,column".
struct Grid {
    Vec2 centre;  // the origin
    double gridW = 1, gridH = 1;

    CellIndex getIndexInPostion(Vec2 point) const;
    std::string getIdInPosition(Vec2 point) const { return getIdInIndex(getIndexInPostion(point)); }
    // The middle of a cell.
    Vec2 getGridPostionInIndex(CellIndex cell) const;
    Vec2 getGridPosition(Vec2 point) const { return getGridPostionInIndex(getIndexInPostion(point)); }
    CellRecord gridInIndex(CellIndex cell) const {
        return {getIdInIndex(cell), cell, getGridPostionInIndex(cell)};
    }
    CellRecord gridInPosition(Vec2 point) const { return gridInIndex(getIndexInPostion(point)); }
    // The lines of the cells in a rectangle of this size, whose top left corner is the origin.
    void debugDraw(Group& parent, Vec2 size, const Colour& colour, double lineWidth) const;

    static std::string getIdInIndex(CellIndex cell);
    static CellIndex getIndexInId(std::string_view id);
    // The square of that radius around a cell, row by row.
    static std::vector<CellIndex> getRegion(CellIndex cell, int radius);
    // The regions of all these cells.
    static CellSet spread(const CellSet& cells, int radius);
};

}  // namespace ruxi
