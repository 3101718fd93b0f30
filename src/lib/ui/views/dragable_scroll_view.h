#pragma once

#include "engine/display/container.h"
#include "lib/ui/component/scrollable.h"

namespace ruxi {

struct DragableScrollViewOptions {
    double width = 0, height = 0;
    Direction direction = Direction::horizontal;
    component::Padding padding;
    bool scrollDisabled = false;
    // Makes the object for a cell that is pulled out of the list, at the origin of
    // the group where it is to be dragged, with its own touch handling. Nothing: it
    // refuses, and the list scrolls. Without a maker cells cannot be pulled.
    std::function<Ref<DisplayObject>(DisplayObject& cell)> newItem;
    Callback<TouchEvent&> onTouch;  // every touch that reaches the list itself
    Callback<TouchEvent&> onAfter;  // a finger that scrolled was lifted
};

enum class RollDirection {
    left,   // from the start of the list to its end
    right,  // from the end to the start
};

// A clipped row or column of cells that scrolls under the fingers, and out of
// which a finger can pull a new object: upwards out of a row, to the right out of
// a column. The object follows that finger from then on.
class DragableScrollView : public Container {
  public:
    using Options = DragableScrollViewOptions;
    // The children of the content group are the cells. Its start is put to the
    // start of the view; across, it stays where it is.
    DragableScrollView(DragableScrollViewOptions options, Ref<Group> content);

    Group& content() { return *content_; }
    const std::vector<Ref<DisplayObject>>& cells() const { return cells_; }

    void setListScrollable(bool isScrollable);
    // Shows how long the list is: after a delay it slides from one end to the other.
    // Until then it does not scroll.
    void roll(double delay, double time, RollDirection direction, Callback<> done = {});
    // Brings the list back when it lies beyond an end.
    void scrollToProperPosition() { strip_->scrollToProperPosition(); }

  protected:
    void build() override;

  private:
    void alignContent();
    void makeGroundTouchable();
    void makePullable(DisplayObject& cell);
    void pull(DisplayObject& cell, const TouchEvent& event);

    DragableScrollViewOptions options_;
    Ref<Group> content_;
    std::vector<Ref<DisplayObject>> cells_;
    Ref<component::Scrollable> strip_;
    bool isScrollable_, isRolling_ = false;
    TransitionManager transMgr_;
};

}  // namespace ruxi
