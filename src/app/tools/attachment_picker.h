#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/tools/sticker_shelf.h"
#include "app/tools/tool_page.h"
#include "engine/display/shape.h"
#include "lib/layout/layout_decode.h"
#include "lib/ui/slider_scale_manager.h"

namespace ruxi {

// A row of stickers. One that is pulled upwards becomes a new sticker, which stays
// where it is let go on the drawing, and vanishes anywhere else.
//
// Some sets come in several colours: their row shows one of them at a time.
class AttachmentPicker : public StickerShelf {
  public:
    // The set is "deco", "mix", "character" or "letter".
    AttachmentPicker(ToolPage& page, AttachmentManager& attachmentMgr, SliderScaleManager& sliderMgr,
                     const std::string& set);

    const std::vector<std::string>& colors() const { return set_.colors; }  // empty for most
    const std::string& currentColor() const { return currentColor_; }
    void setColor(const std::string& color);  // only to one of its colours

    // The pictures of a row are read when it is shown first.
    void prepareToShow();

  protected:
    Ref<DisplayObject> onCellRender(int index) override;
    void onInsertContent(Group& content) override;
    Group& top() override { return page_.top(); }
    Ref<Sticker> newSticker(Group& parent, DisplayObject& cell) override;
    void onDragBegan(DisplayObject& object, TouchEvent& event) override;
    void onDragMoved(DisplayObject& object, TouchEvent& event) override;
    void onDragEnded(DisplayObject& object, TouchEvent& event) override;

  private:
    struct Set {
        std::string name;
        std::vector<std::string> colors;
        std::shared_ptr<const Layout> row;
        const std::vector<LayoutRecord>& cells() const { return row->layout.at(0).children; }
    };
    AttachmentPicker(ToolPage& page, AttachmentManager& attachmentMgr, SliderScaleManager& sliderMgr,
                     Set set);
    void fillCells();

    ToolPage& page_;
    SliderScaleManager& sliderMgr_;
    Set set_;
    double widerGap_;
    std::string currentColor_;
    std::vector<Ref<Rect>> cells_;  // in the order of the row's records
    bool isFilled_ = false;
};

}  // namespace ruxi
