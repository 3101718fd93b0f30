#pragma once

#include "engine/display/group.h"
#include "strokes/canvas/shape_canvas.h"

namespace ruxi {

// Shows what a brush draws: a short stroke, or one dab of brushes that leave single
// pictures.
class BrushPreview : public Group {
  public:
    BrushPreview(const BaseBrush& brush, double width, double height)
        : brush_(&brush), width_(width), height_(height) {}

    // As the brush is now.
    void refresh();
    // From the next refresh on. The brush must outlive the preview.
    void setBrush(const BaseBrush& brush) { brush_ = &brush; }

  protected:
    void build() override { canvas_ = createIn<ShapeCanvas>(*this, width_, height_); }

  private:
    const BaseBrush* brush_;
    double width_, height_;
    Ref<ShapeCanvas> canvas_;
};

}  // namespace ruxi
