/*
 * Moves a tall group behind a window and keeps a bar in step with it. Derived classes fill
 * content(), then call setContentHeight(), which sizes the bar and clamps the position. The
 * position is stored nowhere but in the content's y, as its negative. scrollTo() ends in
 * onScroll(), where a derived class can redraw.
 */
#include "engine/widgets/scroll_view.h"

#include <algorithm>

#include "engine/dialogs/house_look.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "engine/input/keys.h"

namespace ruxi {

namespace {

constexpr double notchLength = 150, barWidth = 10, shortestBar = 60, glideTime = 600;

}  // namespace

void ScrollView::build() {
    createIn<Rect>(*this, 0, 0, width(), height())->fill = Fill::none();  // takes the touches
    content_ = createIn<Group>(*this, -width() / 2, 0);
    // Puts y = 0 at the window's top edge, so that content and bar can count from there.
    const Ref<Group> top = createIn<Group>(*this, 0, -height() / 2);
    top->insert(content_);
    bar_ = createIn<Rect>(*top, (width() - barWidth) / 2, 0, barWidth, height(), barWidth / 2);
    bar_->anchorY = 0;
    bar_->setFillColor(house::shadow);
    bar_->isVisible = false;
    addTouchListener([this](TouchEvent& event) { return touch(event); });
    wheel_ = wheelListeners().subscribe([this](Vec2 place, double notches) { return wheel(place, notches); });
}

void ScrollView::setContentHeight(double height) {
    contentHeight_ = height;
    bar_->isVisible = mostScroll() > 0;
    // A window of 1000 over 4000 gets a bar of 250. This comes before scrollTo(), since barTop()
    // needs the new height.
    if (bar_->isVisible) bar_->setHeight(std::max(shortestBar, this->height() * this->height() / height));
    scrollTo(scrollTop());
}

double ScrollView::barTop(double top) const {
    return mostScroll() > 0 ? top / mostScroll() * (height() - bar_->height()) : 0;
}

void ScrollView::scrollTo(double top) {
    // A running glide would otherwise overwrite the new position.
    transitions().cancel(content_.get());
    top = std::clamp(top, 0.0, mostScroll());
    content_->y = -top;
    bar_->y = barTop(top);
    onScroll();
}

void ScrollView::glideTo(double top) {
    top = std::clamp(top, 0.0, mostScroll());
    // The bar travels in the same transition, so both arrive together.
    transitions().add(content_, {.time = glideTime,
                                 .transition = Easing::outCubic,
                                 .y = -top,
                                 .values = {{&bar_->y, barTop(top), bar_}}});
}

// The wheel reaches what a finger would.
bool ScrollView::wheel(Vec2 place, double notches) {
    for (const Ref<DisplayObject>& under : touches().objectsUnder(place)) {
        // A blocker found before this view keeps the wheel from it.
        if (touches().isBlocker(*under)) return false;
        if (under != this) continue;
        scrollTo(scrollTop() + notches * notchLength);
        return true;
    }
    return false;
}

}  // namespace ruxi
