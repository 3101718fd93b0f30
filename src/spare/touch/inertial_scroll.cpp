/*
 * Moves a view along one axis with the finger, lets it glide after the release and pulls it back
 * inside its limits. A touch passes through grab(), drag() and letGo(), which starts either a
 * spring-back or a timed glide that may itself end in one. All of them change the same coordinate
 * through place(), so a new grab stops the transition and the timer.
 */
#include "spare/touch/inertial_scroll.h"

#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {

constexpr double glidePeriod = 20;   // ms
constexpr int glideSteps = 20;       // each is slower by the same amount
constexpr double stepPerSpeed = 15;  // units for 1 unit a millisecond
constexpr double dragBeyond = 0.5;   // the share of its way that a list follows beyond a limit
constexpr double glideBeyond = 0.1;
constexpr double mostOvershoot = 0.2;  // of the screen
constexpr double springTime = 200;

}  // namespace

InertialScroll::InertialScroll(DisplayObject& view, Options options)
    : Behaviour(view), options_(std::move(options)) {
    if (!view.parent()) throw ProgramError("a list needs a parent to scroll in");
    const Span window = along(view.parent()->contentBounds(), options_.direction);
    const Span list = along(view.contentBounds(), options_.direction);
    // In a window from 0 to 400, a list from 0 to 1000 may lie between -600 and 0. One of 300
    // would get 100 as its lower limit, which the minimum brings down to 0.
    limits_.high = window.low - list.low;
    limits_.low = std::min(window.high - list.high, limits_.high);  // a short list stays at the start
}

void InertialScroll::disable() {
    timerMgr.cancelAll();
    focusChild.reset();
    Behaviour::disable();
}

bool InertialScroll::touch(TouchEvent& event) {
    const bool isOurs = finger_ == event.id;
    // A second finger is turned away only while the first owns the view; otherwise it takes over.
    if (!isOurs && finger_ && touches().owner(*finger_) == &target()) return false;
    if (event.phase == TouchPhase::ended || event.phase == TouchPhase::cancelled) {
        if (isOurs) letGo();
        return false;
    }
    const double fingerPlace = along(Vec2{event.x, event.y}, options_.direction);
    if (!isOurs) grab(event.id, fingerPlace);
    if (event.phase == TouchPhase::moved) {
        options_.onMoved();
        releaseChild();
        touches().setFocus(target(), event.id);
        drag(fingerPlace);
    }
    moveDots_.push_back({fingerPlace, event.time});
    return false;
}

void InertialScroll::grab(const TouchId& finger, double fingerPlace) {
    finger_ = finger;
    grabOffset_ = fingerPlace - place();
    moveDots_.clear();
    transitions().cancel(&target());
    timerMgr.cancelAll();
}

void InertialScroll::drag(double fingerPlace) {
    const double wanted = fingerPlace - grabOffset_;
    place() = isBeyond(wanted) ? std::lerp(place(), wanted, dragBeyond) : wanted;
    // Past a limit the list lags, so the grip is measured anew. Gripped at 100 with list and upper
    // limit at 0, a finger at 120 moves the list to 10; at 130 it wants 20 and gets 15.
    grabOffset_ = fingerPlace - place();
}

void InertialScroll::releaseChild() {
    if (!focusChild) return;
    if (focusChild->tapDelay) focusChild->tapDelay->cancel();
    // Taken out first, the callback outlives the entry that is cleared below.
    const Callback<> reset = std::exchange(focusChild->reset, nullptr);
    if (options_.direction == Direction::vertical) focusChild.reset();
    reset();
}

void InertialScroll::letGo() {
    finger_.reset();
    if (isBeyond(place())) return springBack(Easing::linear);
    if (moveDots_.size() < 2) return;
    const Dot last = moveDots_.back(), before = moveDots_[moveDots_.size() - 2];
    // Two places with the same time would divide by zero, so they start no glide.
    if (last.time > before.time) glide((last.place - before.place) / (last.time - before.time));
}

void InertialScroll::glide(double speed) {
    const double overshoot = mostOvershoot * along(screen().bounds(), options_.direction).length();
    const auto step = [this, speed, overshoot](const TimerEvent& event) {
        // At 0.75 units a millisecond the first step is 11.25 units and the twentieth 0.5625,
        // about 118 in all over 400 ms.
        const double wanted = place() + stepPerSpeed * speed * (glideSteps + 1 - event.count) / glideSteps;
        place() = isBeyond(wanted) ? std::clamp(std::lerp(place(), wanted, glideBeyond),
                                                limits_.low - overshoot, limits_.high + overshoot)
                                   : wanted;
        if (event.count == glideSteps && isBeyond(place())) springBack(Easing::outQuad);
    };
    timerMgr.setInterval(glidePeriod, step, glideSteps);
}

void InertialScroll::springBack(Easing easing) {
    transitions().cancel(&target());
    const double limit = std::clamp(place(), limits_.low, limits_.high);
    transitions().add(&target(), {.time = springTime, .transition = easing, .values = {{&place(), limit}}});
}

}  // namespace ruxi::spare
