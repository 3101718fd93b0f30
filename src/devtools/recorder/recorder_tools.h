#pragma once

#include "app/ui/scene_draw/paint_tools.h"
#include "devtools/recorder/drawing_surface.h"

namespace ruxi::recorder {

// The car page's tools with an outline brush and a colour brush. The brush chooses the layer, also for
// the eraser, and each has its own sizes and its own place of the slider.
class RecorderTools : public car::PaintTools {
  public:
    explicit RecorderTools(DrawingSurface& canvasLayer);

  protected:
    void apply(const car::PaintChoice& choice) override;

  private:
    DrawingSurface& canvasLayer_;
    std::string_view brushTypeName_;
};

}  // namespace ruxi::recorder
