#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/display/image.h"
#include "lib/assets/colors.h"
#include "lib/ui/picker_view.h"
#include "lib/ui/ui.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/drawing/course_config.h"

namespace ruxi {

// The crayons of the tray.
enum class Crayon { outline, color };
// Refuses the start when drawings can't keep one of these brushes.
bool checkCrayons(const std::vector<std::string_view>& presets = {course::outlineBrush.preset,
                                                                  course::colorBrush.preset});

// How the swatches of a row lie in its tray.
struct ColorRowFit {
    double pitch;  // from one to the next
    double scale;
};

// The colours of one crayon and its eraser. What a child picks is what it draws
// with at once.
class ColorPicker : public PickerView {
  public:
    // One of the groups of colours shows at a time, at first the first.
    ColorPicker(CanvasManager& canvasLayer, Crayon crayon, const std::vector<Palette>& groups);

    Signal<> onSelect;          // the brush is another one now
    Signal<> onSelectColor;     // a finger chose a colour
    Signal<int> onSelectGroup;  // from 0

    // Shows that group, or the last if there is no such one, and draws with the colour last picked in it.
    void selectColorGroup(int index);
    std::string getCurrentColor() const;  // white while the eraser is picked

    // Gives the canvas manager back the brush that was picked here.
    void resumeBrushStatus();
    void setCanvasLayer(CanvasManager& layer) { canvasLayer_ = &layer; }

  protected:
    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    void onInsertContent(Group& content) override;

  private:
    struct Swatch {
        int group, place;  // in its group
        PaletteEntry entry;
        std::string filename;
        Ref<Image> image = {};
    };

    const Swatch& selected() const { return swatches_[selected_[group_]]; }
    void select(int index);
    void selectEraser();
    void showRing();

    CanvasManager* canvasLayer_;
    Crayon crayon_;
    ColorRowFit fit_;
    std::vector<Swatch> swatches_;  // of all groups
    std::vector<int> selected_;     // for each group, its swatch
    int group_ = 0;
    bool isErasing_ = false;
    Ref<Image> ring_, eraserRing_;
    Ref<ui::Button> eraser_;
};

}  // namespace ruxi
