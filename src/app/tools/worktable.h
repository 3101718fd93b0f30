#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/tools/attachment_picker.h"
#include "app/tools/brush_preview_layout.h"
#include "app/tools/color_pannel.h"
#include "app/tools/color_picker.h"
#include "app/tools/tool_page.h"
#include "lib/layout/layout_node.h"

namespace ruxi {

// The tray below a drawing: two crayons with their colours and an eraser, a slider
// for their size, and rows of stickers that are pulled up onto the drawing.
//
//     worktable = createIn<Worktable>(*this, *this, *canvasLayer);
//
// It lies over the canvas manager, in a group at the screen's origin, and begins
// with the crayon for outlines.
class Worktable : public Group {
  public:
    Worktable(ToolPage& page, CanvasManager& canvasLayer) : page_(page), canvasLayer_(&canvasLayer) {}

    enum class Mode { draw, attach, frame, wheel };
    Signal<Mode, int> onSelectTab;  // a finger chose another tab; from 0

    // The part of the screen that the tray leaves for drawing.
    static Bounds drawingBounds();

    // For drawing or attaching, with the tab that was chosen last or another one, from 0.
    void selectByIndex(Mode mode, std::optional<int> index = {});
    // For drawing, with the crayon that was used last or another one.
    void prepareToDraw(std::optional<Crayon> crayon = {});
    // For placing stickers, from the row that was shown last.
    void prepareToAttach();
    // Both leave the tray empty, for a row of frames or wheels that the page lays on it. With
    // wheels, the scale slider resizes the selected one.
    void prepareToFrame();
    void prepareToWheel(AttachmentManager& wheelMgr);
    // Back to its place, and down out of sight.
    void show();
    void hide();
    // While it isn't, it swallows every touch.
    void setTouchable(bool isTouchable);

    // Stickers that a reopened drawing brought along can be dragged like new ones.
    void adoptAttachments();

    // Lend the crayons to another drawing, such as a wheel in a popup, and hand them back to the page's own.
    // Meanwhile the tray lies above that drawing, without the slider, and the drawing must not be removed.
    void prepareToDrawWheel(CanvasManager& layer);
    void onCloseDrawWheel(CanvasManager& layer);

  protected:
    void build() override;
    void onRemove() override;

  private:
    // Buttons of which one is chosen.
    struct Tabs {
        Ref<Group> row;
        std::vector<Ref<Group>> buttons;
        int current = 0;
        void select(int index);
    };
    struct StickerRow {
        Ref<AttachmentPicker> picker;
        Ref<ColorPannel> colors;  // of a set that comes in several
    };

    void makeTray();
    void makeSliders();
    void makeTabs(Tabs& tabs, const std::string& row, const std::string& icon);
    void makePickers();
    Ref<ColorPannel> makeColors(const std::string& set, AttachmentPicker& picker);

    void setCanvasLayer(CanvasManager& layer);
    void setMode(Mode mode);
    void pressTab(Tabs& tabs, int index);
    void selectBrush(int index);
    void selectStickers(int index);
    void showColors(bool areShown);
    void resizeBrush();

    ToolPage& page_;
    CanvasManager* canvasLayer_;
    Ref<LayoutNode> view_;
    std::optional<ObjectTrans> slide_;
    double shownY_ = 0;
    Ref<Rect> shield_;  // while it is not touchable
    Mode mode_ = Mode::draw;
    int homeIndex_ = 0;  // among its siblings, while it is raised

    Tabs brushTabs_, stickerTabs_;
    std::vector<Ref<ColorPicker>> colorPickers_;
    std::vector<StickerRow> stickerRows_;
    std::optional<SliderScaleManager> sliderMgr_;
    Ref<AttachmentManager> attachmentMgr_;
    Ref<AttachmentManager> wheelMgr_;  // in wheel mode
    Ref<BrushPreviewLayout> brushPreview_;
};

}  // namespace ruxi
