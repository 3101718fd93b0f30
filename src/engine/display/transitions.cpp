/*
 * Drives numbers from one value to another as the engine clock advances. A transition turns its
 * options into tracks when it is made, waits in the running list until its delay is over, takes
 * its values from others in begin(), and then writes them on ticks until finish() or cancel() ends
 * it. Callbacks may cancel, pause or add transitions in the middle of this, so the code moves what
 * it still needs into locals before calling them and checks the flags again afterwards. An ended
 * transition stays in the list until a tick or clear() drops it.
 */
#include "engine/display/transitions.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/error.h"
#include "engine/display/object.h"
#include "engine/time/clock.h"

namespace ruxi {

// --- One value

double Transition::Track::read(DisplayObject& object) const {
    switch (kind) {
        case Kind::width:
            return object.width();
        case Kind::height:
            return object.height();
        default:
            return *number;
    }
}

void Transition::Track::write(DisplayObject& object, double value) const {
    switch (kind) {
        case Kind::width:
            object.setWidth(value);
            break;
        case Kind::height:
            object.setHeight(value);
            break;
        default:
            *number = value;
    }
}

// --- One transition

Transition::Transition(Ref<DisplayObject> object, TransitionOptions options)
    : object_(std::move(object)), options_(std::move(options)), startTime_(engineTime()) {
    DisplayObject& moved = *object_;
    if (!std::isfinite(options_.time)) options_.time = 0;
    // An absent target, or one that is not finite, makes no track, so that value is left alone.
    const auto track = [&](Track track, const std::optional<double>& target) {
        if (!target || !std::isfinite(*target)) return;
        track.to = *target;
        if (options_.kind == TransitionKind::from) {
            const double now = track.read(moved);
            // With x at 100 and a target of 20, it starts from 20, or from 120 with delta, and
            // ends at 100.
            track.from = options_.delta ? now + *target : *target;
            track.to = now;
        }
        tracks_.push_back(track);
    };
    // A blink ignores all other targets. The `from` of its track stays 0 until begin() reads the
    // alpha.
    if (options_.kind == TransitionKind::blink) {
        track({Track::Kind::number, &moved.alpha}, 0);
        return;
    }
    track({Track::Kind::number, &moved.x}, options_.x);
    track({Track::Kind::number, &moved.y}, options_.y);
    track({Track::Kind::number, &moved.rotation}, options_.rotation);
    track({Track::Kind::number, &moved.xScale}, options_.xScale);
    track({Track::Kind::number, &moved.yScale}, options_.yScale);
    track({Track::Kind::number, &moved.alpha}, options_.alpha);
    track({Track::Kind::width}, options_.width);
    track({Track::Kind::height}, options_.height);
    for (const Drive& drive : options_.values) track({Track::Kind::number, drive.value}, drive.target);
}

void Transition::step(double now) {
    if (isOver_ || isPaused_ || now <= startTime_) return;
    // Started at 1000 with a delay of 200, a tick at 1450 gives 250 played; with a time of 500
    // that is half way. A negative delay counts as none.
    const double played = now - startTime_ - std::max(0.0, options_.delay);
    if (played < 0) return;
    const Ref<DisplayObject> alive = object_;  // a callback may remove it
    if (!hasBegun_) begin();
    // onStart may have ended or paused this transition; after end() there is no object left to
    // move.
    if (isOver_ || isPaused_) return;
    if (options_.kind == TransitionKind::blink) return blink(played);
    // Times are sums of fractions: a millionth short of the end is the end.
    if (played + 1e-6 >= options_.time) return finish();
    // A time of 0 or less has gone to finish() by now, so nothing is divided by 0 here.
    move(ease(options_.transition, played / options_.time));
}

void Transition::begin() {
    hasBegun_ = true;
    // The later one wins: others let go of the values that this one moves.
    const auto isOurs = [&](const Track& theirs) {
        return std::ranges::any_of(tracks_, [&](const Track& ours) { return ours.isSame(theirs); });
    };
    // Those still in their delay keep their tracks and take the value over when they begin. One
    // that loses all its tracks here runs on and still completes. A blink is cancelled instead, as
    // blink() relies on its track being there.
    for (const Ref<Transition>& other : transitions().of(object_.get())) {
        if (other == this || !other->hasBegun_) continue;
        if (other->options_.kind == TransitionKind::blink && std::ranges::any_of(other->tracks_, isOurs))
            other->cancel();  // gives the alpha back first
        else
            std::erase_if(other->tracks_, isOurs);
    }
    if (options_.kind != TransitionKind::from) {
        // Must follow the loop above, so that a cancelled blink has restored the alpha before it
        // is read. With delta, x at 100 and a target of 20 end at 120.
        for (Track& track : tracks_) {
            track.from = track.read(*object_);
            if (options_.delta) track.to += track.from;
        }
    }
    move(0);
    // Moved out of the options first: if onStart cancels this transition, end() would otherwise
    // destroy the function while it runs.
    const TransitionCallback onStart = std::exchange(options_.onStart, nullptr);
    if (onStart) guarded([&] { onStart(*object_); });
}

void Transition::move(double share) {
    for (const Track& track : tracks_) track.write(*object_, track.from + (track.to - track.from) * share);
}

void Transition::blink(double played) {
    const double round = options_.time > 0 ? played / options_.time : 1;
    const double share = round - std::floor(round);
    // With a time of 500, 625 played is round 1.25 and share 0.25, which gives half the alpha.
    // Share 0.5 gives 0, and a new round starts at the full alpha again.
    object_->alpha = tracks_[0].from * std::abs(1 - 2 * share);
    // A slow tick that skips several rounds calls onRepeat once.
    if (static_cast<int>(round) <= rounds_) return;
    rounds_ = static_cast<int>(round);
    const TransitionCallback onRepeat = options_.onRepeat;  // a copy: it may cancel this transition
    if (onRepeat) guarded([&] { onRepeat(*object_); });
}

void Transition::finish() {
    for (const Track& track : tracks_) track.write(*object_, track.to);
    const TransitionCallback onComplete = std::exchange(options_.onComplete, nullptr);
    const Ref<DisplayObject> object = object_;
    // Ends before the callback runs, so that of() no longer finds this transition when onComplete
    // handles the object. Both locals above are needed because end() empties the members.
    end();
    if (onComplete) guarded([&] { onComplete(*object); });
}

void Transition::end() {
    // A handle that is kept must not keep what it moved.
    isOver_ = true;
    // The locals release the old contents on return, when this transition is already over and
    // empty. Dropping the callbacks also breaks the cycle if one of them holds a reference to this
    // transition.
    const TransitionOptions options = std::exchange(options_, {});
    const Ref<DisplayObject> object = std::exchange(object_, nullptr);
    tracks_.clear();
}

void Transition::cancel() {
    if (isOver_) return;
    // Gives back the alpha from before the blink. Without the check for hasBegun_ it would write
    // the unread `from`, which is 0. Other kinds leave their values where they are.
    if (options_.kind == TransitionKind::blink && hasBegun_) move(0);
    end();
}

void Transition::pause() {
    if (isOver_ || isPaused_) return;
    // Started at 1000 and paused at 1300, this holds 300. Resumed at 5000 it becomes 4700, so the
    // same 300 have passed again.
    startTime_ = engineTime() - startTime_;
    isPaused_ = true;
}

void Transition::resume() {
    if (isOver_ || !isPaused_) return;
    startTime_ = engineTime() - startTime_;
    isPaused_ = false;
}

// --- All of them

Ref<Transition> Transitions::add(const Ref<DisplayObject>& object, TransitionOptions options) {
    if (!object) throw ProgramError("a transition needs an object");
    Ref<Transition> transition = new Transition(object, std::move(options));
    if (object->isRemoved()) {
        transition->end();
        return transition;
    }
    running_.push_back(transition);
    // Applies the start values at once, or one frame would show the end values.
    if (transition->options_.kind == TransitionKind::from && transition->options_.delay <= 0)
        transition->move(0);
    return transition;
}

// The result is a copy with references of its own, so callers can end or add transitions while
// they go through it.
std::vector<Ref<Transition>> Transitions::of(const DisplayObject* object) const {
    std::vector<Ref<Transition>> found;
    for (const Ref<Transition>& transition : running_)
        if (transition->object_ == object && !transition->isOver_) found.push_back(transition);
    return found;
}

void Transitions::cancel(const DisplayObject* object) {
    for (const Ref<Transition>& transition : of(object)) transition->cancel();
}

void Transitions::pause(const DisplayObject* object) {
    for (const Ref<Transition>& transition : of(object)) transition->pause();
}

void Transitions::resume(const DisplayObject* object) {
    for (const Ref<Transition>& transition : of(object)) transition->resume();
}

void Transitions::tick(double now) {
    // What callbacks add stands behind and begins with the next tick.
    for (std::size_t i = 0; i < running_.size(); ++i) {
        // An index and a separate reference, because a callback may add to running_ and move its
        // storage, or clear it.
        const Ref<Transition> transition = running_[i];
        if (transition->isPaused_) continue;  // a still screen stays at rest
        guarded([&] { transition->step(now); });
    }
    std::erase_if(running_, [](const Ref<Transition>& transition) { return transition->isOver_; });
}

void Transitions::clear() {
    // The list is emptied first, so that whatever a cancel releases can change running_ without
    // disturbing this loop.
    const std::vector<Ref<Transition>> all = std::exchange(running_, {});
    for (const Ref<Transition>& transition : all) transition->cancel();
}

Transitions& transitions() {
    static Transitions all;
    return all;
}

}  // namespace ruxi
