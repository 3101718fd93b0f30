/*
 * Plays animations on numbered tracks, each with a queue and a chain of fading entries. Setting or
 * queueing an animation only changes these lists; update() moves time on and starts a queued entry
 * that is due, then apply() poses the skeleton, lower tracks first, and lets finished entries go.
 * What listeners should hear is collected as notices on the way and told at the end of apply(). In
 * each frame, call update() before apply().
 */
#include "skeleton/animation/animation_state.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/error.h"
#include "skeleton/pose/skeleton.h"

namespace ruxi {

namespace {

// The number of values in TimelineType. isFirst() uses it as a stride; with a smaller one, two
// properties would share a place.
constexpr int timelineTypes = 14;

}  // namespace

// --- TrackEntry

TrackEntry::TrackEntry(int track, std::shared_ptr<const Animation> animation, bool loop)
    : track(track),
      animation(std::move(animation)),
      events(this->animation->events),
      loop(loop),
      end(loop ? std::numeric_limits<double>::infinity() : this->animation->duration) {}

// Moves lastTime_ too, so events skipped by the jump don't fire, and lets onComplete be told
// again.
void TrackEntry::seek(double seconds) {
    time = lastTime_ = seconds;
    isComplete_ = false;
}

double TrackEntry::mixShare() const {
    // No mix means an immediate switch; 0.1 s into a mix of 0.4 s gives 0.25.
    return mix > 0 ? std::min(mixTime_ / mix, 1.0) : 1;
}

// --- Tracks

void AnimationState::setMix(const Animation& from, const Animation& to, double seconds) {
    mixes_[{&from, &to}] = seconds;
}

double AnimationState::mixOf(const TrackEntry& from, const Animation& to) const {
    const auto found = mixes_.find({from.animation.get(), &to});
    return found == mixes_.end() ? 0 : found->second;
}

Ref<TrackEntry> AnimationState::getCurrent(int track) const {
    const auto found = tracks_.find(track);
    return found == tracks_.end() ? nullptr : found->second;
}

// Makes an entry the current one of its track. What played there fades below it.
void AnimationState::start(const Ref<TrackEntry>& entry) {
    Ref<TrackEntry>& current = tracks_[entry->track];
    if (Ref<TrackEntry> old = std::exchange(current, entry)) {
        notify(&TrackListeners::onInterrupt, old);
        if (old->isApplied_) {
            // An entry cut off during its own fade-in keeps that share as its strength: at 0.25 it
            // fades out from there instead of jumping to full.
            if (old->mixingFrom_) old->strength_ = old->mixShare();
            entry->mixingFrom_ = old;
        } else {  // nobody saw it
            entry->mixingFrom_ = std::exchange(old->mixingFrom_, nullptr);
            end(old);
        }
        if (entry->mixingFrom_) entry->mix = mixOf(*entry->mixingFrom_, *entry->animation);
    }
    notify(&TrackListeners::onStart, entry);
}

Ref<TrackEntry> AnimationState::setAnimation(int track, std::shared_ptr<const Animation> animation,
                                             bool loop) {
    if (!animation) throw ProgramError("animation cannot be null.");
    const Ref<TrackEntry> entry(new TrackEntry(track, std::move(animation), loop));
    if (const Ref<TrackEntry> current = getCurrent(track)) dropQueue(*current);
    start(entry);
    return entry;
}

Ref<TrackEntry> AnimationState::setAnimation2(int track, std::shared_ptr<const Animation> animation,
                                              bool loop) {
    // A count and not an iterator, since new notices may move the vector. Interrupts noted before
    // this call stand.
    const std::ptrdiff_t earlier = std::ssize(notices_);
    const Ref<TrackEntry> entry = setAnimation(track, std::move(animation), loop);
    const auto interrupt = std::ranges::find(notices_.begin() + earlier, notices_.end(),
                                             &TrackListeners::onInterrupt, &Notice::listener);
    if (interrupt != notices_.end()) notices_.erase(interrupt);
    return entry;
}

Ref<TrackEntry> AnimationState::addAnimation(int track, std::shared_ptr<const Animation> animation, bool loop,
                                             double delay) {
    Ref<TrackEntry> last = getCurrent(track);
    if (!last) {
        const Ref<TrackEntry> entry = setAnimation(track, std::move(animation), loop);
        entry->delay = std::max(delay, 0.0);
        return entry;
    }
    if (!animation) throw ProgramError("animation cannot be null.");
    while (last->next_) last = last->next_;
    const Ref<TrackEntry> entry(new TrackEntry(track, std::move(animation), loop));
    const double length = last->animation->duration;
    // A loop is followed at the end of its present round: length 2 and time 3 give 4. With a delay
    // of 0 and a mix of 0.5 the new entry is due at 3.5, so its fade ends with the round. A
    // positive delay is taken as it is, on the clock of the entry before.
    const double roundEnd = !last->loop  ? last->end
                            : length > 0 ? (std::floor(last->time / length) + 1) * length
                                         : 0;
    entry->delay = delay > 0 ? delay : delay + roundEnd - mixOf(*last, *entry->animation);
    last->next_ = entry;
    return entry;
}

Ref<TrackEntry> AnimationState::insertAnimation(int track, std::shared_ptr<const Animation> animation,
                                                bool loop, double delay) {
    const Ref<TrackEntry> current = getCurrent(track);
    // Taken off first, as setAnimation() would dispose of the queue. It is hung on the new entry
    // below, with all that follows it.
    const Ref<TrackEntry> follower = current ? std::exchange(current->next_, nullptr) : nullptr;
    const Ref<TrackEntry> entry = setAnimation(track, std::move(animation), loop);
    if (follower) follower->delay = entry->animation->duration - mixOf(*entry, *follower->animation);
    entry->next_ = follower;
    entry->delay = delay;
    return entry;
}

void AnimationState::setEmptyAnimation(int track, double seconds) {
    static const auto nothing = std::make_shared<const Animation>();
    if (!getCurrent(track)) return;
    const Ref<TrackEntry> entry = setAnimation(track, nothing, false);
    // Set after start(), which looks up a mix of its own. With both alike the entry lasts as long
    // as the fade, and apply() then empties the track.
    entry->mix = entry->end = std::max(seconds, 0.0);
}

void AnimationState::setEmptyAnimations(double seconds) {
    const std::map<int, Ref<TrackEntry>> tracks = tracks_;
    for (const auto& [track, entry] : tracks) setEmptyAnimation(track, seconds);
}

void AnimationState::clearTrack(int track) {
    const Ref<TrackEntry> entry = getCurrent(track);
    if (!entry) return;
    tracks_.erase(track);
    dropQueue(*entry);
    dropFading(*entry);
    end(entry);
}

void AnimationState::clearTracks() {
    while (!tracks_.empty()) clearTrack(tracks_.begin()->first);
}

void AnimationState::release() {
    // Silent: waiting notices go too, so no onEnd or onDispose is told.
    tracks_.clear();
    notices_.clear();
    static_cast<TrackListeners&>(*this) = {};
}

void AnimationState::dropFading(TrackEntry& entry) {
    const Ref<TrackEntry> from = std::exchange(entry.mixingFrom_, nullptr);
    if (!from) return;
    dropFading(*from);
    end(from);
}

void AnimationState::dropQueue(TrackEntry& entry) {
    // These never started, so they get onDispose without onEnd.
    for (Ref<TrackEntry> next = std::exchange(entry.next_, nullptr); next;
         next = std::exchange(next->next_, nullptr))
        notify(&TrackListeners::onDispose, next);
}

void AnimationState::end(const Ref<TrackEntry>& entry) {
    notify(&TrackListeners::onEnd, entry);
    notify(&TrackListeners::onDispose, entry);
}

// --- Time

void AnimationState::update(double seconds) {
    const std::map<int, Ref<TrackEntry>> tracks = tracks_;
    for (const auto& [track, entry] : tracks) {
        double step = seconds;
        if (entry->delay > 0) {
            entry->delay -= seconds;
            if (entry->delay > 0) continue;
            // The delay uses up only its part of the step: 0.3 left and 0.5 passed gives a step of
            // 0.2.
            step = -std::exchange(entry->delay, 0.0);
        }
        advance(*entry, step);
        const Ref<TrackEntry> next = entry->next_;
        if (!next || entry->time < next->delay) continue;
        // Real seconds past the due time: 0.5 over at a timeScale of 0.5 is 1 s. The next entry
        // and its fade begin that far in, so no time is lost.
        const double over = entry->timeScale > 0 ? (entry->time - next->delay) / entry->timeScale : 0;
        // Fading entries fire no more events, so the last ones go out here, before the onInterrupt
        // from start().
        fireEvents(entry);
        complete(entry);
        entry->next_ = nullptr;
        next->delay = 0;
        start(next);
        next->time = over * next->timeScale;
        next->mixTime_ = over;
    }
}

void AnimationState::advance(TrackEntry& entry, double seconds) {
    entry.time += seconds * entry.timeScale;
    if (!entry.mixingFrom_) return;
    // Counts plain seconds, so timeScale doesn't stretch a fade.
    entry.mixTime_ += seconds;
    advance(*entry.mixingFrom_, seconds);
}

// Returns whether there were any since the last time.
bool AnimationState::fireEvents(const Ref<TrackEntry>& entry) {
    const std::size_t before = notices_.size();
    const double last = std::exchange(entry->lastTime_, entry->time);
    const auto rounds = entry->animation->eventsBetween(last, entry->time, entry->loop);
    for (const std::vector<int>& round : rounds) {
        // A new round means that the one before was completed, so onComplete goes between their
        // events.
        if (&round != &rounds.front()) notify(&TrackListeners::onComplete, entry);
        for (const int event : round) notices_.push_back({nullptr, entry, event});
    }
    return notices_.size() > before;
}

// Says once that a one-shot has reached its end.
void AnimationState::complete(const Ref<TrackEntry>& entry) {
    if (entry->isOver() && !std::exchange(entry->isComplete_, true))
        notify(&TrackListeners::onComplete, entry);
}

// --- Pose

void AnimationState::apply(Skeleton& skeleton) {
    // A new number makes all stamps of isFirst() stale without clearing them.
    ++calls_;
    // A copy, because applyTrack() takes finished entries out of tracks_.
    const std::map<int, Ref<TrackEntry>> tracks = tracks_;
    for (const auto& [track, entry] : tracks)
        if (entry->delay <= 0) applyTrack(skeleton, entry);
    callListeners();
}

void AnimationState::applyTrack(Skeleton& skeleton, const Ref<TrackEntry>& entry) {
    double weight = entry->alpha;
    if (entry->mixingFrom_) {
        const double share = entry->mixShare();
        // What fades is posed first, then the entry on top. At a share of 0.25 and setup 0, an old
        // rotation of 40 comes to 30, and a new one of 80 gives 30 + 50 * 0.25 = 42.5. At a share
        // of 1 the old one is applied a last time at weight 0, which restores the setup pose.
        applyFading(skeleton, *entry->mixingFrom_, 1 - share);
        if (share >= 1) dropFading(*entry);
        weight *= share;
    }
    // An event at the very end may send it back: then it is not over yet.
    const bool hasFired = fireEvents(entry);
    const bool isOver = entry->isOver() && !hasFired;
    applyTimelines(skeleton, *entry, isOver ? 0 : weight, isOver);
    entry->isApplied_ = true;
    if (!isOver) return;
    complete(entry);
    // Keeps its track, so that update() can still start the one that waits.
    if (entry->next_) return;
    tracks_.erase(entry->track);
    dropFading(*entry);
    end(entry);
}

// The oldest first. At weight 0 all that they drove is back in the setup pose.
void AnimationState::applyFading(Skeleton& skeleton, TrackEntry& entry, double weight) {
    if (entry.mixingFrom_) {
        const double share = entry.mixShare();
        // Shares multiply down the chain: at weight 0.5 and a share of 0.25 the older one gets
        // 0.375.
        applyFading(skeleton, *entry.mixingFrom_, weight * (1 - share));
        if (share >= 1) dropFading(entry);
    }
    applyTimelines(skeleton, entry, weight * entry.alpha * entry.strength_, true);
    complete(&entry);
}

void AnimationState::applyTimelines(Skeleton& skeleton, TrackEntry& entry, double weight, bool mixingOut) {
    const auto& timelines = entry.animation->timelines;
    const double time = entry.animation->timeAt(entry.time, entry.loop);
    // NaN tells steadyTurn() that no way round is known yet. Each timeline has a place of its own.
    if (weight < 1) entry.turns_.resize(timelines.size(), std::numeric_limits<double>::quiet_NaN());
    for (std::size_t i = 0; i < timelines.size(); ++i) {
        const Timeline& timeline = *timelines[i];
        // Comes before isFirst(): an inactive timeline must not claim a property, or the next one
        // to drive it wouldn't begin from the setup pose.
        if (!timeline.isActive(skeleton)) continue;
        timeline.apply(skeleton, time,
                       {weight, isFirst(timeline), mixingOut, weight < 1 ? &entry.turns_[i] : nullptr});
    }
}

// Whether nothing drove the same property in this call of apply().
bool AnimationState::isFirst(const Timeline& timeline) {
    const std::size_t property =
        static_cast<std::size_t>(timeline.target) * timelineTypes + static_cast<std::size_t>(timeline.type);
    if (property >= drivenIn_.size()) drivenIn_.resize(property + 1);
    // Reads and stamps at once, so a second question in the same call gets false. Target 2 with
    // color has the place 2 * 14 + 5 = 33.
    return std::exchange(drivenIn_[property], calls_) != calls_;
}

// --- Listeners

void AnimationState::notify(Listener TrackListeners::*listener, const Ref<TrackEntry>& entry) {
    notices_.push_back({listener, entry});
}

void AnimationState::callListeners() {
    if (isCalling_) return;  // a listener applies the state: the round that runs goes on
    isCalling_ = true;
    // By index and with a copy of the notice: a listener may add notices, which can move the
    // vector, and those are told in this same round. The entry's own listeners come before the
    // state's.
    for (std::size_t i = 0; i < notices_.size(); ++i) {
        const Notice notice = notices_[i];
        for (TrackListeners* each :
             {static_cast<TrackListeners*>(notice.entry.get()), static_cast<TrackListeners*>(this)}) {
            // Copied: a listener may put another in its own place.
            if (notice.listener) {
                if (const Listener listener = each->*notice.listener)
                    guarded([&] { listener(*notice.entry); });
            } else if (const auto listener = each->onEvent) {
                guarded([&] { listener(*notice.entry, notice.entry->events[notice.event]); });
            }
        }
    }
    notices_.clear();
    isCalling_ = false;
}

}  // namespace ruxi
