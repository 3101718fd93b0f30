/*
 * Turns the finger's way into a knob's place on a line, and that place into a value from 0 to 1.
 * begin() stores where and when the finger was last, and move() shifts the knob by the difference,
 * keeps it on the track and passes the result to tell(). Slider emits every such event, while
 * SliderStick overrides tell() to let through only changes of level.
 */
#include "lib/ui/component/slider.h"

#include <algorithm>

#include "engine/base/error.h"

namespace ruxi::component {

Slider::Slider(DisplayObject& target, SliderOptions options)
    : Held(target, nullptr),
      region_(options.region),
      direction_(region_.xMin == region_.xMax ? Direction::vertical : Direction::horizontal) {
    // A region that is a single point counts as vertical with length 0. It is refused because
    // value() divides by the length.
    if (along(region_, direction_).length() <= 0)
        throw ProgramError("Component slider-> Param region is missing!");
    options.onControl.listenTo(onControl);
}

double Slider::value() const {
    const Span track = along(region_, direction_);
    return (placeAlong(target(), direction_) - track.low) / track.length();
}

void Slider::begin(TouchEvent& event) {
    place_ = {event.x, event.y};
    time_ = event.time;
}

void Slider::move(TouchEvent& event) {
    DisplayObject& knob = target();
    const Vec2 way = wayInParent(knob, Vec2{event.x, event.y} - place_);
    const double before = placeAlong(knob, direction_);
    knob.x = std::clamp(knob.x + way.x, region_.xMin, region_.xMax);
    knob.y = std::clamp(knob.y + way.y, region_.yMin, region_.yMax);
    SliderEvent control{.touch = event,
                        .value = value(),
                        .deltaDistance = placeAlong(knob, direction_) - before,
                        .deltaTime = event.time - time_};
    // Follows the finger even where the knob was stopped: 30 beyond the end and 30 back takes the
    // knob 30 off the end.
    place_ = {event.x, event.y};
    time_ = event.time;
    tell(control);
}

// --- In steps

SliderStick::SliderStick(DisplayObject& target, SliderOptions options)
    : Slider(target, options), levels_(std::max(1, options.level)) {}

void SliderStick::disable() {
    Slider::disable();
    transMgr_.cancelAll();
}

// With 4 levels, a value of 0.6 gives 2.4 and so level 2. Both ends count, so levels run from 0 to
// levels_.
int SliderStick::nearestLevel() const {
    return static_cast<int>(roundHalfUp(value() * levels_));
}

void SliderStick::tell(SliderEvent& event) {
    if (nearestLevel() == level_) return;
    level_ = nearestLevel();
    event.level = level_;
    event.value = static_cast<double>(level_) / levels_;
    onControl.emit(event);
}

// On a track from 100 to 300 with 4 levels, level 3 lies at 250.
void SliderStick::end(TouchEvent&) {
    const Span track = along(region_, direction_);
    TransitionOptions spring{.time = 300, .transition = Easing::outElastic};
    (direction_ == Direction::horizontal ? spring.x : spring.y) =
        track.low + track.length() * nearestLevel() / levels_;
    transMgr_.cancelAll();
    transMgr_.add(&target(), spring);
}

}  // namespace ruxi::component
