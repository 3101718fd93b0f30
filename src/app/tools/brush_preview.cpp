#include "app/tools/brush_preview.h"

#include <algorithm>
#include <array>

namespace ruxi {

void BrushPreview::refresh() {
    canvas_->clearPoints();
    canvas_->clear();
    BaseBrush& sample = canvas_->brush();
    sample = *brush_;
    if (sample.isEraserMode()) {
        sample.setMode(BrushMode::draw);
        sample.setColor(Colour{});
    }
    if (sample.previewType == PreviewType::dot) {
        sample.setSize(std::min(sample.getSize(), width_));  // else its shape is cut off
        canvas_->drawMeshElement(canvas_->localToContent({}));
        return;
    }
    std::array<Vec2, 7> points;
    for (std::size_t i = 0; const double place : {-50, -35, -25, 0, 25, 35, 50})
        points[i++] = canvas_->localToContent({0, place});
    canvas_->drawShape(points);
}

}  // namespace ruxi
