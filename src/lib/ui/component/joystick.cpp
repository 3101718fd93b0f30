#include "lib/ui/component/joystick.h"

#include <cmath>

#include "engine/base/error.h"
#include "lib/math/geometry.h"

namespace ruxi::component {

namespace {
constexpr double smallestTurn = 5;
}

Joystick::Joystick(DisplayObject& target, JoystickOptions options)
    : Held(target, options.touchRegion), base_(options.base), radius_(options.radius) {
    if (!base_) throw ProgramError("a joystick needs a base to turn about");
    options.onControl.listenTo(onControl);
}

void Joystick::begin(TouchEvent& event) {
    angle_ = angleOf(base_->localToContent({}), {event.x, event.y});
    time_ = event.time;
}

void Joystick::move(TouchEvent& event) {
    const double angle = angleOf(base_->localToContent({}), {event.x, event.y});
    const double turn = std::remainder(angle - angle_, 360);
    if (std::abs(turn) < smallestTurn) return;
    target().rotate(turn);
    const double time = event.time - time_;
    angle_ = angle;
    time_ = event.time;
    JoystickEvent control{event, turn, radians(turn) * radius_, time == 0 ? 17 : time};
    onControl.emit(control);
}

}  // namespace ruxi::component
