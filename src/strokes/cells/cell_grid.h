#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

class Group;

// All that is needed to make the same grid again.
struct GridInfo {
    Bounds region;
    double width = 50, height = 50;  // of a cell
};

// Rows, columns and ids count from 1, as in the documents that store them.
struct GridCell {
    int id = 0, row = 0, column = 0;
    Vec2 centre;
    bool operator==(const GridCell&) const = default;
};

// Equal cells over a rectangle. The last row and column may reach beyond it.
class CellGrid {
  public:
    explicit CellGrid(const GridInfo& info);

    const GridInfo& gridInfo() const { return info_; }
    int rows() const { return rows_; }
    int columns() const { return columns_; }
    int count() const { return rows_ * columns_; }
    std::vector<GridCell> cells() const;  // row by row

    // Nothing outside the grid. A point on a line belongs to the cell above it or left of it.
    std::optional<GridCell> gridInIdx(int row, int column) const;
    std::optional<GridCell> gridInId(int id) const;
    std::optional<GridCell> gridInPos(Vec2 point) const;
    // The square block of cells that a brush of this size reaches: 3 by 3 at least.
    std::vector<GridCell> getNeighbor(int row, int column, double size) const;

    void drawLines(Group& group, double lineWidth = 4) const;

  private:
    GridInfo info_;
    int rows_, columns_;
};

// Equal triangles around a point, clockwise from the right, whose sides are `reach` long.
class Sectors {
  public:
    Sectors(int count, double reach);

    int count() const { return static_cast<int>(rays_.size()) - 1; }
    // Offsets are from the point. Edges belong to no sector.
    bool holds(int sector, Vec2 offset) const;
    std::optional<int> sectorOf(Vec2 offset) const;  // from 0
    // No other cell lies in the sector, and at least one lies outside its bounding box.
    bool isOpen(int sector, const GridCell& cell, std::span<const GridCell> cells) const;

  private:
    std::vector<Vec2> rays_;  // the first one again at the end
};

}  // namespace ruxi
