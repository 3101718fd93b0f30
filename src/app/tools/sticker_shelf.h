#pragma once

#include "app/tools/attachment_manager.h"
#include "lib/ui/picker_view.h"

namespace ruxi {

// A row out of which stickers or wheels are pulled, one at a time. What is pulled out follows the
// finger, and its manager places it where it is let go.
class StickerShelf : public PickerView {
  public:
    Signal<Sticker&, TouchEvent&> onMoved, onEnded;
    bool isHidden = false;  // nothing can be pulled out

  protected:
    StickerShelf(int itemCount, PickerViewOptions options, AttachmentManager& manager)
        : PickerView(itemCount, options), manager_(manager) {}

    AttachmentManager& manager() const { return manager_; }
    // Where new stickers are carried: over everything else, at the screen's origin.
    virtual Group& top() = 0;
    // Nothing for a cell that cannot be pulled out.
    virtual Ref<Sticker> newSticker(Group& parent, DisplayObject& cell) = 0;

    Ref<DisplayObject> onNewItem(DisplayObject& cell) override;
    void onDragBegan(DisplayObject& object, TouchEvent& event) override;
    void onDragMoved(DisplayObject& object, TouchEvent& event) override;
    void onDragEnded(DisplayObject& object, TouchEvent& event) override;

  private:
    AttachmentManager& manager_;
};

}  // namespace ruxi
