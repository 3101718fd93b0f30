/*
 * Turns a wheel by the change of the finger's angle around a centre and reports its position as a
 * direction and a value. begin() stores the first angle and stops a spring still running, move()
 * works from the angle stored last, and end() reports the middle before the spring back starts.
 */
#include "lib/ui/component/steer.h"

#include <cmath>

#include "engine/base/error.h"
#include "lib/math/geometry.h"

namespace ruxi::component {

namespace {
constexpr double widest = 70;
constexpr double deadValue = 0.11;
}  // namespace

Steer::Steer(DisplayObject& target, SteerOptions options)
    : Held(target, options.touchRegion), base_(options.base), initAngle_(options.initAngle) {
    if (initAngle_ == widest) throw ProgramError("a wheel whose left limit is 0 has no scale for its value");
    options.onControl.listenTo(onControl);
}

void Steer::disable() {
    Held::disable();
    transMgr_.cancelAll();
}

double Steer::angleOfFinger(const TouchEvent& event) const {
    return angleOf((base_ ? *base_ : target()).localToContent({}), {event.x, event.y});
}

void Steer::begin(TouchEvent& event) {
    angle_ = angleOfFinger(event);
    transMgr_.cancelAll();
}

void Steer::move(TouchEvent& event) {
    const double angle = angleOfFinger(event), turn = std::remainder(angle - angle_, 360);
    angle_ = angle;
    const double before = std::remainder(target().rotation, 360);
    // The limit is tested before the turn, so from 69 a turn of 5 still reaches 74. After that
    // only turns back are let through.
    const bool isTooFar =
        (before > initAngle_ + widest && turn > 0) || (before < initAngle_ - widest && turn < 0);
    if (!isTooFar) target().rotate(turn);
    // With the middle at 0, a rotation of 35 gives 0.5. One of 7 gives 0.1, which is reported as
    // 0, though the direction stays 1.
    const double value = before / std::abs(initAngle_ - widest);
    SteerEvent control{.touch = event,
                       .direction = (before > 0) - (before < 0),
                       .value = std::abs(value) < deadValue ? 0 : value};
    onControl.emit(control);
}

void Steer::end(TouchEvent& event) {
    SteerEvent control{event};
    onControl.emit(control);
    transMgr_.add(&target(), {.time = 300, .transition = Easing::outElastic, .rotation = 0});
}

}  // namespace ruxi::component
