/*
 * Watches a finger from its start until it counts as a tap or not. begin() starts a timer that
 * calls watch(), since the finger's end may go to another object. completeTaps() reaches all taps
 * through one shared signal, and each compares the id with its own.
 */
#include "lib/ui/component/tap.h"

#include "engine/display/touches.h"

namespace ruxi::component {

namespace {
Signal<const TouchId&> completed;
}

void completeTaps(const TouchId& id) {
    completed.emit(id);
}

Tap::Tap(DisplayObject& target, TapOptions options) : Behaviour(target), region_(options.region) {
    options.onTapBegan.listenTo(onTapBegan);
    options.onTapEnded.listenTo(onTapEnded);
    options.onTapCancelled.listenTo(onTapCancelled);
}

void Tap::disable() {
    Behaviour::disable();
    if (watched_) finish(onTapCancelled);
}

// Never takes the touch: it belongs to what lies below.
bool Tap::touch(TouchEvent& event) {
    if (event.phase == TouchPhase::began)
        begin(event.id);
    else if (event.phase != TouchPhase::moved)
        completeTaps(event.id);
    return false;
}

void Tap::begin(const TouchId& id) {
    watched_ = Watched{id, target().localToContent({})};
    // Only marks the tap as complete; the next watch() ends it, and a target that has moved too
    // far by then still cancels it.
    completions_ =
        completed.subscribe([this](const TouchId& done) { watched_->isComplete |= done == watched_->id; });
    timerMgr_.cancelAll();
    timerMgr_.setInterval(10, [self = Ref(this)] { self->watch(); });
    onTapBegan.emit(*this);
}

void Tap::watch() {
    if (!isNear(watched_->place, region_, target().localToContent({})))
        finish(onTapCancelled);
    else if (watched_->isComplete)
        finish(onTapEnded);
    else if (!touches().isDown(watched_->id))
        finish(onTapCancelled);  // it was lifted elsewhere
}

// The state is cleared before the signal, so a listener that calls disable() doesn't cause a
// second report.
void Tap::finish(Signal<Tap&>& how) {
    watched_.reset();
    completions_.reset();
    timerMgr_.cancelAll();
    how.emit(*this);
}

}  // namespace ruxi::component
