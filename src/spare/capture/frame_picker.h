#pragma once

#include "lib/ui/picker_view.h"

namespace ruxi::spare {

struct FramePickerOptions {
    std::vector<std::string> names;  // of files in scene/draw/frames/ and frames_icon/
    // A frame was let go above the row, or elsewhere. It is the page's from then on.
    Callback<DisplayObject&> addPictureFrame, removePictureFrame;
};

// A row out of which picture frames are pulled, one at a time. A frame is named after its file, and
// is pale while it would not stay.
class FramePicker : public PickerView {
  public:
    using Options = FramePickerOptions;
    // Frames are carried in `view`.
    FramePicker(FramePickerOptions options, Group& view);

    // While it is hidden nothing can be pulled out.
    void show() { setHidden(false); }
    void hide() { setHidden(true); }

  protected:
    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    Ref<DisplayObject> onNewItem(DisplayObject& cell) override;
    void onDragBegan(DisplayObject&, TouchEvent&) override { isDragging_ = true; }
    void onDragMoved(DisplayObject& frame, TouchEvent&) override;
    void onDragEnded(DisplayObject& frame, TouchEvent&) override;

  private:
    void setHidden(bool isHidden);
    bool isAboveRow(const DisplayObject& frame) const;

    FramePickerOptions options_;
    Group& view_;
    Ref<DisplayObject> base_;
    double startX_ = 0;
    bool isHidden_ = false, isDragging_ = false;
};

}  // namespace ruxi::spare
