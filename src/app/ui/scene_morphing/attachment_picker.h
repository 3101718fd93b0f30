#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/courses/spine_partial_render.h"
#include "lib/ui/picker_view.h"

namespace ruxi::morphing {

struct AttachmentPickerOptions {
    std::string roleName;
    std::vector<std::string> variants;  // of one part type
    std::vector<Partial> partials;      // its bones
    // Makes what the finger drags for a cell, about the origin of its group. Nothing: it refuses.
    std::function<Ref<DisplayObject>(DisplayObject& cell)> newCopy;
};

// The row of all variants of one part type. Its cells are named after their variants.
class AttachmentPicker : public PickerView {
  public:
    using Options = AttachmentPickerOptions;
    explicit AttachmentPicker(AttachmentPickerOptions options);

    // With the copy. It ends also when the touch is cancelled.
    Signal<DisplayObject&> dragBegan, dragMoved, dragEnded;

    // Shows all cells but these.
    void hideCells(const std::vector<std::string>& variants);
    // Slides below the screen, and back.
    void hide(TransitionManager& transMgr);
    void show(TransitionManager& transMgr);

  protected:
    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    Ref<DisplayObject> onNewItem(DisplayObject& cell) override;
    void onDragBegan(DisplayObject& copy, TouchEvent&) override { dragBegan.emit(copy); }
    void onDragMoved(DisplayObject& copy, TouchEvent&) override { dragMoved.emit(copy); }
    void onDragEnded(DisplayObject& copy, TouchEvent&) override { dragEnded.emit(copy); }

  private:
    void slideTo(double y, TransitionManager& transMgr);

    AttachmentPickerOptions options_;
};

}  // namespace ruxi::morphing
