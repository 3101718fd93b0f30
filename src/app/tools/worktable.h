#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/tools/tool_page.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/system/object_trans.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi {

class AttachmentManager;
class AttachmentPicker;
class BrushPreviewLayout;
class ColorPannel;
class ColorPicker;
class SliderScaleManager;

// The tray below a drawing: two crayons with their colours and an eraser, a slider
// for their size, and four sets of stickers that are pulled up onto the drawing.
//
//     worktable = createIn<Worktable>(page, page, *canvasLayer);
//
// It lies over the canvas manager, in a group at the screen's origin.
class Worktable : public Group {
  public:
    Worktable(ToolPage& page, CanvasManager& canvasLayer);

    // The part of the screen that the tray leaves for drawing.
    static Bounds drawingBounds();

    // For drawing, with the crayon that was used last, or another: 1 draws outlines,
    // 2 colours.
    void prepareToDraw(std::optional<int> brush = {});
    // For placing stickers, from the set that was shown last.
    void prepareToAttach();
    // Out of the way, and back.
    void show();
    void hide();

    // Stickers that a reopened drawing brought along are dragged like all others.
    void adoptAttachments();

  protected:
    void build() override;
};

}  // namespace ruxi
