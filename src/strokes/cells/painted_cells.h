#pragma once

#include <functional>
#include <vector>

#include "strokes/cells/cell_grid.h"

namespace ruxi {

// The cells of a grid that a brush has passed over. Their rim becomes the shape of a physics body.
class PaintedCells {
  public:
    explicit PaintedCells(const GridInfo& info) : grid_(info), isPainted_(grid_.count() + 1) {}

    const CellGrid& grid() const { return grid_; }
    std::vector<GridCell> painted() const;

    // Points are in the grid's coordinates; outside the grid nothing happens.
    void mark(Vec2 point);
    void markAll() { isPainted_.assign(isPainted_.size(), true); }
    // Clears the cells within reach of the brush, but only when its centre is on a painted one.
    void erase(Vec2 point, double brushSize);

    // Of the painted cells whose centre `counts`, those that have no other within `reach` in some
    // direction. Sideways that rim is two cells thick, and a lone cell has none.
    std::vector<GridCell> rim(double reach, const std::function<bool(Vec2)>& counts = {}) const;

  private:
    CellGrid grid_;
    std::vector<char> isPainted_;  // by id
};

}  // namespace ruxi
