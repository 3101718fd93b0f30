#pragma once

#include "engine/display/container.h"
#include "engine/display/shape.h"
#include "lib/ui/component/scrollable.h"

namespace ruxi {

struct DragableScrollViewOptions {
    double width = 0, height = 0;
    Direction direction = Direction::horizontal;
    component::Padding padding;
    bool scrollDisabled = false;
    // Makes the object for a cell that is pulled out of the list, at the origin of
    // the group where it is to be dragged, and one without a touch listener gets a plain
    // drag. Nothing: it refuses, and the list scrolls. Without a maker cells cannot be pulled.
    std::function<Ref<DisplayObject>(DisplayObject& cell)> newItem;
    // Gets each new object with its made-up first event, and starts its drag in place of the list.
    std::function<void(DisplayObject& object, TouchEvent& began)> specialDrag;
    bool dragRelease = true;        // after a plain drag the object cannot be picked up again
    Callback<TouchEvent&> onTouch;  // every touch that reaches the list itself
    Callback<TouchEvent&> onAfter;  // a finger that scrolled was lifted
};

enum class RollDirection {
    left,   // from the start of the list to its end
    right,  // from the end to the start
};

// A clipped row or column of cells that scrolls under the fingers, and out of
// which a finger can pull a new object: upwards out of a row, to the right out of
// a column. The object follows that finger from then on. A row that begins
// wholly in sight lies in the middle.
class DragableScrollView : public Container {
  public:
    using Options = DragableScrollViewOptions;
    // The children of the content group are the cells. Its start is put to the
    // start of the view; across, it stays where it is.
    DragableScrollView(DragableScrollViewOptions options, Ref<Group> content);

    Group& content() { return *content_; }
    const std::vector<Ref<DisplayObject>>& cells() const { return cells_; }

    // Leaves a gap, but none at an end. Nothing happens when there is no such cell.
    void removeOneObject(int index);
    // Removes all cells.
    void destroy();
    // So much more room between neighbouring cells than they had at first.
    void setSeparate(double separation);
    const component::Padding& getPadding() const { return strip_->padding(); }
    void setPadding(component::Padding padding) { strip_->setPadding(padding); }
    // Puts an object behind the cells, at the size of the view if it is to fit.
    void addListBkg(const Ref<DisplayObject>& background, bool fits);
    // Makes the object for a cell and gives it the finger of this event, as a pull does. Nothing
    // when the maker refuses.
    Ref<DisplayObject> createNewItem(DisplayObject& cell, const TouchEvent& event);
    // Slides a pulled object back to a place in its group, and removes it.
    void destroyDragObject(const Ref<DisplayObject>& object, Vec2 originPos);

    // When it is off, cells can't be pulled out, and a finger on them scrolls.
    void setItemDragable(bool isDragable) { isDragable_ = isDragable; }
    // What does not scroll, or need not, gives up its cells in any direction.
    void setListScrollable(bool isScrollable);
    // Shows how long the list is: after a delay it slides from one end to the other.
    // Until then it does not scroll, and nothing can be pulled out of a column.
    void roll(double delay, double time, RollDirection direction, Callback<> done = {});
    // Brings a list that scrolls back when it lies beyond an end.
    void scrollToProperPosition();

  protected:
    void build() override;

  private:
    double startPlace() const;
    void measure();
    void makeGroundTouchable();
    double overhang() const;
    double spareRoom() const;
    bool isColumn() const { return options_.direction == Direction::vertical; }
    void addPlainDrag(DisplayObject& object) const;
    void makePullable(DisplayObject& cell);
    void aimPulls();
    void pull(DisplayObject& cell, const TouchEvent& event);

    DragableScrollViewOptions options_;
    Ref<Group> content_;
    std::vector<Ref<DisplayObject>> cells_;
    Ref<component::Scrollable> strip_;
    Ref<Rect> ground_;
    double separation_ = 0;
    bool isScrollable_, isDragable_ = true, isRolling_ = false;
    TransitionManager transMgr_;
};

}  // namespace ruxi
