/*
 * Moves a strip along one axis with the fingers held in fingers_, then lets it glide or return.
 * touch() sorts each event into adopt(), drag() or lift(); drag() leaves the last speed behind,
 * and lift() starts fling() once no finger is left. A timer drives glide() and a transition drives
 * the return, and endPassed() decides at each stage whether the strip is beyond an end.
 */
#include "lib/ui/component/scrollable.h"

#include <algorithm>
#include <cmath>

#include "engine/display/touches.h"
#include "lib/ui/button/press.h"
#include "lib/ui/component/tap.h"

namespace ruxi::component {

namespace {

constexpr double slowest = 10, fastest = 180;
constexpr double resistance = 0.4, glideResistance = 0.05;
// A strip at rest may lie a hair beside its place.
constexpr double hair = 0.01;

// Steps of 5, 100 and 300 give 10, 80 and 180, with the sign kept. Zero is handled apart, because
// the clamp would raise it to the slowest speed.
double flingSpeed(double way) {
    return way == 0 ? 0 : std::copysign(std::clamp(0.8 * std::abs(way), slowest, fastest), way);
}

}  // namespace

Scrollable::Scrollable(DisplayObject& target, ScrollableOptions options)
    : Behaviour(target), options_(std::move(options)), initPlace_(placeAlong(target, options_.direction)) {}

bool Scrollable::touch(TouchEvent& event) {
    if (!options_.isScrollable) return false;
    // Runs before the check below, which so also catches a strip that the callback took off the
    // display.
    options_.touchCallBack(event);
    if (!target().isOnDisplay()) return false;
    fingers_.keepThoseOf(target());
    // A finger in motion that nobody holds began on something that gave it up.
    const bool isNew =
        event.phase == TouchPhase::began || (event.phase == TouchPhase::moved && !event.isFocused);
    if (isNew)
        adopt(event);
    else if (!fingers_.has(event.id))
        return false;
    else if (event.phase == TouchPhase::moved)
        drag(event);
    else
        lift(event);
    return true;
}

void Scrollable::adopt(const TouchEvent& event) {
    touches().setFocus(target(), event.id, FocusStrength::yielding);
    if (fingers_.isEmpty()) isSwipe_ = false;
    fingers_.put(event.id, {event.x, event.y});
    speed_ = 0;
    timerMgr_.cancelAll();
}

void Scrollable::drag(const TouchEvent& event) {
    const Vec2 way = wayInParent(target(), fingers_.move(event.id, {event.x, event.y}));
    const double step = along(way, options_.direction);
    speed_ = flingSpeed(step);
    isSwipe_ |= !isNear({event.xStart, event.yStart}, tapRegion, {event.x, event.y});
    // Beyond an end, a step of 10 moves the strip by 4. The padding is left out here, unlike in
    // fling() and glide().
    place() += endPassed({}) == End::none ? step : step * resistance;
}

void Scrollable::lift(const TouchEvent& event) {
    touches().unsetFocus(event.id);
    fingers_.drop(event.id);
    if (fingers_.isEmpty()) fling();
    completeTaps(event.id);
    // The listeners take an event they may change, so they get a copy of this constant one.
    TouchEvent copy = event;
    options_.onAfter(copy);
}

void Scrollable::fling() {
    if (endPassed(options_.padding) != End::none) return scrollToProperPosition();
    if (speed_ == 0 || !isSwipe_) return;
    // A fixed loss per tick makes the glide slow down evenly: from 100 it moves 100, 97 and so on
    // to 1, which is 34 ticks and 1717 in all.
    const double step = 0.03 * speed_;
    timerMgr_.setInterval(10, [this, step] { glide(step); });
}

void Scrollable::glide(double step) {
    if (!target().isOnDisplay()) return timerMgr_.cancelAll();
    place() += endPassed(options_.padding) == End::none ? speed_ : speed_ * glideResistance;
    const double before = speed_;
    speed_ -= step;
    // The glide goes on until the speed reaches zero or changes its sign, as the last step seldom
    // hits zero exactly.
    if (speed_ != 0 && std::signbit(speed_) == std::signbit(before)) return;
    timerMgr_.cancelAll();
    scrollToProperPosition();
}

void Scrollable::stop() {
    timerMgr_.cancelAll();
    transMgr_.cancelAll();
}

void Scrollable::scrollToProperPosition() {
    const End end = endPassed(options_.padding);
    if (end == End::none) return;
    // A glide or an earlier return would otherwise go on moving the strip against the new one.
    stop();
    TransitionOptions back{.time = 200, .transition = Easing::outQuad};
    (options_.direction == Direction::horizontal ? back.x : back.y) =
        end == End::start ? startPlace() : endPlace();
    transMgr_.add(&target(), back);
}

Scrollable::End Scrollable::endPassed(const Padding& padding) const {
    const Group* parent = target().parent();
    if (!parent) return End::none;
    const Span strip = along(boundsInParent(target()), options_.direction);
    const Span window = along(parent->localBounds().value_or(Bounds{}), options_.direction);
    // In a window from 0 to 400 with a leading padding of 20, a strip that begins at 20 is in
    // place, and one that begins at 25 has passed its start.
    if (strip.low - padding.leading > window.low + hair) return End::start;
    if (strip.high + padding.trailing < window.high - hair) return End::end;
    return End::none;
}

}  // namespace ruxi::component
