#pragma once

#include <string>

#include "engine/display/image.h"
#include "lib/assets/colors.h"
#include "lib/ui/picker_view.h"
#include "lib/ui/ui.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi {

// The crayons of the tray.
enum class Crayon { outline, color };

// The colours of one crayon and its eraser. What a child picks is what it draws
// with at once.
class ColorPicker : public PickerView {
  public:
    ColorPicker(CanvasManager& canvasLayer, Crayon crayon);

    Signal<> onSelect;  // the brush is another one now

    // Gives the canvas manager back the brush that was picked here.
    void resumeBrushStatus();
    void setCanvasLayer(CanvasManager& layer) { canvasLayer_ = &layer; }

  protected:
    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    void onInsertContent(Group& content) override;

  private:
    const PaletteEntry& entry(int index) const { return palette_.entries[index]; }
    void select(int index);
    void selectEraser();
    void showRing();

    CanvasManager* canvasLayer_;
    Crayon crayon_;
    const Palette& palette_;
    int selected_ = 0;  // of the palette
    bool isErasing_ = false;
    std::vector<Ref<Image>> swatches_;
    Ref<Image> ring_, eraserRing_;
    Ref<ui::Button> eraser_;
};

}  // namespace ruxi
