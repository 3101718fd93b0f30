#include "lib/ui/views/dragable_scroll_view.h"

#include "engine/display/touches.h"
#include "lib/ui/component/draggable.h"
#include "lib/ui/component/horizontal_drag.h"

namespace ruxi {

namespace {

// How long a pull out of a column is, and by how many degrees one may miss the right, or out of a row the
// top.
constexpr double columnPullDistance = 25, columnPullAngle = 75, rowPullAngle = 60;

}  // namespace

DragableScrollView::DragableScrollView(DragableScrollViewOptions options, Ref<Group> content)
    : Container(0, 0, options.width, options.height),
      options_(std::move(options)),
      content_(std::move(content)),
      cells_(content_->children()),
      isScrollable_(!options_.scrollDisabled) {}

void DragableScrollView::build() {
    insert(content_);
    if (const double spare = spareRoom(); !isColumn() && spare > 0) {
        options_.padding.leading += spare / 2;
        options_.padding.trailing += spare / 2;
    }
    placeAlong(*content_, options_.direction) = startPlace();
    if (options_.newItem)
        for (const Ref<DisplayObject>& cell : cells_) makePullable(*cell);
    makeGroundTouchable();
    strip_ = component::add<component::Scrollable>(*content_, {.direction = options_.direction,
                                                               .padding = options_.padding,
                                                               .initW = overhang(),
                                                               .isScrollable = isScrollable_,
                                                               .touchCallBack = options_.onTouch,
                                                               .onAfter = options_.onAfter});
    aimPulls();
}

// Where the content begins at the view's edge.
double DragableScrollView::startPlace() const {
    const Direction direction = options_.direction;
    return placeAlong(*content_, direction) + along(*localBounds(), direction).low -
           along(boundsInParent(*content_), direction).low;
}

// After a change to the cells.
void DragableScrollView::measure() {
    makeGroundTouchable();
    strip_->measure(startPlace(), overhang());
    aimPulls();
    scrollToProperPosition();
}

// Fingers between the cells scroll too.
void DragableScrollView::makeGroundTouchable() {
    if (ground_) ground_->removeSelf();
    const std::optional<Bounds> box = content_->localBounds();
    if (!box) return;
    ground_ = createIn<Rect>(*content_, box->centre().x, box->centre().y, box->width(), box->height());
    ground_->isVisible = false;
    ground_->isHitTestable = true;
    content_->sendToBack(ground_);
}

// By how much the content is longer than the view.
double DragableScrollView::overhang() const {
    return along(boundsInParent(*content_), options_.direction).length() -
           along(*localBounds(), options_.direction).length();
}

// How much of the view the content and its padding leave free; less than nothing when it is too long.
double DragableScrollView::spareRoom() const {
    return -overhang() - options_.padding.leading - options_.padding.trailing;
}

void DragableScrollView::removeOneObject(int index) {
    if (index < 0 || index >= std::ssize(cells_)) return;
    cells_[index]->removeSelf();
    cells_.erase(cells_.begin() + index);
    measure();
}

void DragableScrollView::destroy() {
    for (const Ref<DisplayObject>& cell : std::exchange(cells_, {})) cell->removeSelf();
}

void DragableScrollView::setSeparate(double separation) {
    const double growth = separation - std::exchange(separation_, separation);
    double shift = 0;
    for (const Ref<DisplayObject>& cell : cells_) {
        placeAlong(*cell, options_.direction) += shift;
        shift += growth;
    }
    measure();
}

void DragableScrollView::addListBkg(const Ref<DisplayObject>& background, bool fits) {
    if (fits) background->setSize(width(), height());
    insert(background);
    sendToBack(background);
}

void DragableScrollView::destroyDragObject(const Ref<DisplayObject>& object, Vec2 originPos) {
    // Not in the view's registry: the object must go, whatever the list does meanwhile.
    transitions().add(
        object, {.time = 200, .x = originPos.x, .y = originPos.y, .onComplete = [](DisplayObject& back) {
                     back.removeSelf();
                 }});
}

void DragableScrollView::addPlainDrag(DisplayObject& object) const {
    Callback<component::DragEvent&> release;
    if (options_.dragRelease) release = [&object] { component::remove<component::Draggable>(object); };
    component::add<component::Draggable>(object, {.onEnded = release, .onCancelled = release});
}

void DragableScrollView::makePullable(DisplayObject& cell) {
    component::HorizontalDragOptions pulling{.onDragUp = [this, &cell](TouchEvent& event) {
        pull(cell, event);
        return true;
    }};
    if (isColumn()) pulling.distance = columnPullDistance;
    component::add<component::HorizontalDrag>(cell, pulling);
}

void DragableScrollView::aimPulls() {
    constexpr double hair = 0.01;
    const bool isStill = !isScrollable_ || (!isColumn() && spareRoom() > -hair);
    const double middle = isColumn() ? 0 : -90, widest = isColumn() ? columnPullAngle : rowPullAngle;
    for (const Ref<DisplayObject>& cell : cells_)
        if (const auto drag = component::get<component::HorizontalDrag>(*cell))
            isStill ? drag->setAngles(-180, 180) : drag->setAngles(middle - widest, middle + widest);
}

void DragableScrollView::pull(DisplayObject& cell, const TouchEvent& event) {
    const bool isAllowed = isDragable_ && !(isRolling_ && isColumn());
    if (isAllowed && createNewItem(cell, event)) return;
    // The finger may be outside the list already, which would not hear of it.
    if (strip_->isScrollable()) strip_->adopt(event);
}

// The new object begins where the cell shows its picture; with the finger's next
// move it comes under the finger.
Ref<DisplayObject> DragableScrollView::createNewItem(DisplayObject& cell, const TouchEvent& event) {
    const Ref<DisplayObject> object = options_.newItem ? options_.newItem(cell) : nullptr;
    if (!object || !object->parent()) return nullptr;
    const Vec2 start = cell.localToContent({}), place = object->parent()->contentToLocal(start);
    object->translate(place.x, place.y);
    TouchEvent begin = event;
    begin.phase = TouchPhase::began;
    begin.x = start.x;
    begin.y = start.y;
    begin.isFocused = false;
    begin.isFake = true;
    begin.target = object.get();
    if (options_.specialDrag) {
        options_.specialDrag(*object, begin);
        return object;
    }
    if (!object->hasTouchListener()) addPlainDrag(*object);
    touches().send(*object, begin);
    return object;
}

void DragableScrollView::scrollToProperPosition() {
    if (strip_->isScrollable()) strip_->scrollToProperPosition();
}

void DragableScrollView::setListScrollable(bool isScrollable) {
    isScrollable_ = isScrollable;
    strip_->setScrollable(isScrollable_ && !isRolling_);
    aimPulls();
}

void DragableScrollView::roll(double delay, double time, RollDirection direction, Callback<> done) {
    strip_->stop();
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
