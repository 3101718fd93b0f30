#pragma once

#include "lib/ui/component/draggable.h"
#include "lib/ui/views/dragable_scroll_view.h"

namespace ruxi {

struct PickerViewOptions {
    double width = 0, height = 0;  // of the strip; 0: as large as its content
    component::Padding padding;
    Direction direction = Direction::horizontal;
    bool scrollDisabled = false;
    bool dragDisabled = false;  // cells cannot be pulled out
    bool draggable = false;     // a pulled cell becomes a new object
};

// The base of all strips to pick from: stickers, wheels, colours, cards. It scrolls
// a row of cells; pulled upwards, a cell becomes a new object that follows the
// finger. Subclasses say what a cell looks like, what it becomes, and what happens
// to it.
class PickerView : public Group {
  public:
    DragableScrollView& picker() { return *picker_; }
    // For objects that were not pulled out just now, but restored: drags them the
    // same way.
    void makeDraggable(DisplayObject& object);
    void makeCellDraggable(DisplayObject& cell, bool isDraggable);
    void roll(double delay, double time, RollDirection direction, Callback<> done = {}) {
        picker_->roll(delay, time, direction, std::move(done));
    }

  protected:
    PickerView(int itemCount, PickerViewOptions options) : itemCount_(itemCount), options_(options) {}
    void build() override;

    // Makes the cell of an item, counted from 0, at its place in the row.
    virtual Ref<DisplayObject> onCellRender(int index) = 0;
    // The content is about to go into the strip. Centres it on its origin; a
    // subclass may scale it first.
    virtual void onInsertContent(Group& content);
    // Returns the new object at the origin of the group where it is to be dragged,
    // or nothing to refuse.
    virtual Ref<DisplayObject> onNewItem(DisplayObject& /*cell*/) { return nullptr; }
    // Moves a dragged object with the finger, by so much in its parent's frame.
    virtual void drag(DisplayObject& object, double dx, double dy) { object.translate(dx, dy); }
    virtual void onDragBegan(DisplayObject&, TouchEvent&) {}
    virtual void onDragMoved(DisplayObject&, TouchEvent&) {}
    virtual void onDragEnded(DisplayObject&, TouchEvent&) {}  // also when the touch was cancelled

  private:
    int itemCount_;
    PickerViewOptions options_;
    Ref<DragableScrollView> picker_;
};

}  // namespace ruxi
