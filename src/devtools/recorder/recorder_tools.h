#pragma once

#include "app/car/painting/paint_tools.h"
#include "devtools/recorder/drawing_surface.h"

namespace ruxi::recorder {

// The car page's tools with an outline brush and a colour brush. The brush chooses the layer, also for
// the eraser, and each has its own sizes and its own place of the slider.
class RecorderTools : public car::PaintTools {
  public:
    explicit RecorderTools(DrawingSurface& canvasLayer);

    void resetToDefaultBrush() { brushColumn().choose(0); }  // the outline brush
    void selectByIndex(int place) { brushColumn().selectByIndex(place); }
    // Another sheet gets the brush as it is, and is drawn on in that brush's layer.
    void setCanvasLayer(DrawingSurface& canvasLayer);

  protected:
    void apply(const car::PaintChoice& choice) override;

  private:
    void selectLayer();

    Ref<DrawingSurface> canvasLayer_;
    std::string_view brushTypeName_;
};

}  // namespace ruxi::recorder
