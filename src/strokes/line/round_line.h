#pragma once

#include <vector>

#include "engine/base/geometry.h"
#include "strokes/brush/base_brush.h"

namespace ruxi {

// Turns the points of a finger into places for the discs of a round brush: a curve from one
// midpoint to the next, in equal steps, and usually one step past its end.
class RoundLine {
  public:
    explicit RoundLine(Vec2 start = {}) : currP_(start), lastP_(start) {}

    // A fifth of the size apart at most. No places for a move of up to 3 units; the next one is measured
    // from the same point.
    std::vector<Vec2> moveTo(Vec2 point, double brushSize);

  private:
    Vec2 currP_;  // the last point of the finger: the next curve's control point
    Vec2 lastP_;  // where the last curve ended
};

// A brush of plain soft discs.
BaseBrush discBrush(double diameter, const Colour& colour, BrushMode mode);

// A disc brush that is set by its radius, which also counts as its size along a line, and that erases
// wider than it draws.
struct Brush {
    static constexpr double defaultSize = 30, eraserScale = 1.3;
    double size = defaultSize;
    Colour color{0, 0, 0, 0.7};
    BrushMode mode = BrushMode::draw;

    void setSizeScale(double scale) { size = defaultSize * scale; }
    double getSize() const { return 2 * size * (mode == BrushMode::erase ? eraserScale : 1); }
    BaseBrush toBaseBrush() const;
};

}  // namespace ruxi
