#include "lib/ui/views/dragable_scroll_view.h"

#include "engine/input/touches.h"
#include "lib/ui/component/horizontal_drag.h"

namespace ruxi {

DragableScrollView::DragableScrollView(DragableScrollViewOptions options, Ref<Group> content)
    : Container(0, 0, options.width, options.height),
      options_(std::move(options)),
      content_(std::move(content)),
      cells_(content_->children()),
      isScrollable_(!options_.scrollDisabled) {}

void DragableScrollView::build() {
    insert(content_);
    alignContent();
    if (options_.newItem)
        for (const Ref<DisplayObject>& cell : cells_) makePullable(*cell);
    makeGroundTouchable();
    const Direction direction = options_.direction;
    const double length = along(boundsInParent(*content_), direction).length();
    strip_ = component::add<component::Scrollable>(
        *content_, {.direction = direction,
                    .padding = options_.padding,
                    .initW = length - along(*localBounds(), direction).length(),
                    .isScrollable = isScrollable_,
                    .touchCallBack = options_.onTouch,
                    .onAfter = options_.onAfter});
}

void DragableScrollView::alignContent() {
    const Direction direction = options_.direction;
    placeAlong(*content_, direction) +=
        along(*localBounds(), direction).low - along(boundsInParent(*content_), direction).low;
}

// Fingers between the cells scroll too.
void DragableScrollView::makeGroundTouchable() {
    const std::optional<Bounds> box = content_->localBounds();
    if (!box) return;
    const Ref<Rect> ground =
        createIn<Rect>(*content_, box->centre().x, box->centre().y, box->width(), box->height());
    ground->isVisible = false;
    ground->isHitTestable = true;
    content_->sendToBack(ground);
}

void DragableScrollView::makePullable(DisplayObject& cell) {
    component::HorizontalDragOptions pulling{.onDragUp = [this, &cell](TouchEvent& event) {
        pull(cell, event);
        return true;
    }};
    if (options_.direction == Direction::vertical) {
        pulling.distance = 25;
        pulling.minAngle = -75;
        pulling.maxAngle = 75;
    }
    component::add<component::HorizontalDrag>(cell, pulling);
}

// The new object begins where the cell shows its picture; with the finger's next
// move it comes under the finger.
void DragableScrollView::pull(DisplayObject& cell, const TouchEvent& event) {
    const Ref<DisplayObject> object = options_.newItem(cell);
    if (!object || !object->parent()) {
        // The finger may be outside the list already, which would not hear of it.
        if (strip_->isScrollable()) strip_->adopt(event);
        return;
    }
    const Vec2 start = cell.localToContent({}), place = object->parent()->contentToLocal(start);
    object->translate(place.x, place.y);
    TouchEvent begin = event;
    begin.phase = TouchPhase::began;
    begin.x = start.x;
    begin.y = start.y;
    begin.isFocused = false;
    begin.isFake = true;
    touches().send(*object, begin);
}

void DragableScrollView::setListScrollable(bool isScrollable) {
    isScrollable_ = isScrollable;
    strip_->setScrollable(isScrollable_ && !isRolling_);
}

void DragableScrollView::roll(double delay, double time, RollDirection direction, Callback<> done) {
    isRolling_ = true;
    setListScrollable(isScrollable_);
    const bool isToStart = direction == RollDirection::right;
    placeAlong(*content_, options_.direction) = isToStart ? strip_->endPlace() : strip_->startPlace();
    TransitionOptions slide{.time = time, .delay = delay, .transition = Easing::outQuad};
    (options_.direction == Direction::horizontal ? slide.x : slide.y) =
        isToStart ? strip_->startPlace() : strip_->endPlace();
    slide.onComplete = [this, done = std::move(done)] {
        isRolling_ = false;
        setListScrollable(isScrollable_);
        done();
    };
    transMgr_.cancelAll();
    transMgr_.add(content_, std::move(slide));
}

}  // namespace ruxi
