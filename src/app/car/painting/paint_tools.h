#pragma once

#include <memory>
#include <span>

#include "app/car/document/car_config.h"
#include "app/car/painting/color_picker.h"
#include "app/car/painting/pop_out_column.h"
#include "app/tools/brush_preview.h"
#include "lib/layout/layout_node.h"
#include "lib/system/object_trans.h"
#include "lib/ui/slider.h"
#include "strokes/canvas/grid_canvas.h"

namespace ruxi::car {

struct PaintToolsOptions {
    Palette palette = colors()[0];
    double pitch = swatchPitch;
    std::span<const course::BrushButton> brushes = car::brushes;  // the first is loaded at the start
    std::optional<double> size;                                   // where the slider starts, 0 to 1
    std::shared_ptr<BaseBrush> brush = std::make_shared<BaseBrush>();
};

// What is picked in the tools.
struct PaintChoice {
    std::optional<Colour> colour;  // nothing: the eraser
    std::string_view preset;       // of the chosen brush, also while the eraser is picked
    double size = 0;               // of the slider, 0 to 1
};

// Colour bar, brush column and size slider along the bottom of the screen, with a button that
// slides them off to the right. They own the brush and know nothing but the canvas they serve:
//
//     createIn<PaintTools>(page)->setCanvasLayer(canvas);
class PaintTools : public Group {
  public:
    using Options = PaintToolsOptions;
    explicit PaintTools(PaintToolsOptions options = {}) : options_(std::move(options)) {}

    // Follows what is picked. For other surfaces than a car's.
    const std::shared_ptr<BaseBrush>& brush() const { return brush_; }
    // The canvas paints with this brush from now on.
    void setCanvasLayer(GridCanvas& canvas);
    // As if the child had chosen that colour of the bar, and moved the slider (0 to 1).
    void pick(int colourIndex, double size);
    // The upper edge of the colour bar while it is in its place.
    double barTop() const { return barTop_; }
    // Slide all of it below the screen, and back.
    void hide() { slide_->out({.y = layout_->height()}); }
    void show() { slide_->in({.y = 0}); }

  protected:
    void build() override;
    void onRemove() override { canvas_ = nullptr; }
    // Something was picked. The brush has its mode, preset and colour, and gets its size here.
    virtual void apply(const PaintChoice& choice);
    Slider& slider() const { return *slider_; }
    PopOutColumn& brushColumn() const { return *brushColumn_; }

  private:
    void addColorBar();
    void addBrushColumn();
    void addSlider();
    void addHideButton();
    void toggle();
    void updateBrush();

    PaintToolsOptions options_;
    std::shared_ptr<BaseBrush> brush_ = options_.brush;
    std::string_view brushTypeName_ = options_.brushes.front().preset;
    Ref<GridCanvas> canvas_;

    Ref<LayoutNode> layout_;
    Ref<Group> drawer_;  // all that slides away
    Ref<ColorPicker> colorPicker_;
    Ref<PopOutColumn> brushColumn_;
    Ref<Slider> slider_;
    Ref<Group> bubble_;
    Ref<BrushPreview> preview_;
    double barTop_ = 0;
    bool isShown_ = true;
    Ref<TransitionRecord> toggling_;
    TransitionManager transMgr_;
    std::optional<ObjectTrans> slide_;  // of the layout
};

}  // namespace ruxi::car
