#include "strokes/canvas/shape_canvas.h"

namespace ruxi {

void ShapeCanvas::drawShape(std::span<const Vec2> points) {
    if (!stroke_) stroke_ = newStroke(brush());
    for (const Vec2 point : points) addPoint(*stroke_, point);
    drawPoints(*stroke_);
}

void ShapeCanvas::drawMeshElement(Vec2 place) {
    BaseCanvas::drawMeshElement(*newStroke(brush()), place);
}

}  // namespace ruxi
