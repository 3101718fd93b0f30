#pragma once

#include <span>

#include "strokes/canvas/base_canvas.h"

namespace ruxi {

// Draws lists of points: samples of brushes are made with it. It takes no
// touches; its owner sets up brush().
class ShapeCanvas : public BaseCanvas {
  public:
    ShapeCanvas(double width, double height) : BaseCanvas({width, height}) {}

    // One stroke through the points. The next one goes on from its end, until
    // the points are cleared.
    void drawShape(std::span<const Vec2> points);
    void clearPoints() { stroke_ = nullptr; }
    // A single dab.
    void drawMeshElement(Vec2 place);

  private:
    Ref<CanvasStroke> stroke_;
};

}  // namespace ruxi
