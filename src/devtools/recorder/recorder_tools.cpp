/*
 * Ties the brush in hand to a layer of the sheet and to a size. A choice in the tools arrives in
 * apply(), which switches the layer when the brush has changed and then sets the size. The name of
 * the last brush is kept, so that setCanvasLayer() can put a new sheet on the same layer.
 */
#include "devtools/recorder/recorder_tools.h"

#include "app/tools/brush_size.h"

namespace ruxi::recorder {

namespace {

constexpr std::array brushes{course::outlineBrush, course::colorBrush};
constexpr BrushSizeTable outlineSizes{0.2, 0.2, 0.2, 0.4, 0.5, 0.6};

}  // namespace

RecorderTools::RecorderTools(DrawingSurface& canvasLayer)
    : PaintTools({.palette = {"circle2.png", colors()[0].entries},
                  .brushes = brushes,
                  .size = 0,
                  .brush = canvasLayer.brush()}),
      canvasLayer_(&canvasLayer) {}

void RecorderTools::setCanvasLayer(DrawingSurface& canvasLayer) {
    canvasLayer_ = &canvasLayer;
    canvasLayer.setBrush(brush());
    selectLayer();
}

// Also switches drawing on. Whatever is not the outline brush draws on the colour layer.
void RecorderTools::selectLayer() {
    canvasLayer_->setCurrentCanvas(brushTypeName_ == course::outlineBrush.preset ? outlineLayer : colorLayer);
    canvasLayer_->setDrawable(true);
}

void RecorderTools::apply(const car::PaintChoice& choice) {
    // The new name must be stored before selectLayer() and the slider are called, as both paths
    // read it. In the nested call the names are equal, so that call goes straight on to the size
    // and the recursion ends.
    const bool isOtherBrush = std::exchange(brushTypeName_, choice.preset) != choice.preset;
    if (isOtherBrush) selectLayer();
    if (isOtherBrush && choice.colour)
        if (const std::optional<double> value = canvasLayer_->setBrushPreset(findBrushPreset(choice.preset)))
            return slider().setSliderValue(*value);  // calls apply() again
    const double scale = canvasLayer_->isDrawingOutinle() ? brushSizeScale(choice.size, outlineSizes)
                                                          : brushSizeScale(choice.size, false);
    canvasLayer_->setBrushSizeScale(scale, choice.size);
}

}  // namespace ruxi::recorder
