#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ref.h"
#include "skeleton/animation/animation.h"

namespace ruxi {

class TrackEntry;

// Animation callbacks: one entry's own, or those of all tracks.
struct TrackListeners {
    using Listener = std::function<void(TrackEntry&)>;
    Listener onStart;
    Listener onInterrupt;  // another one takes the track; this one may still fade
    Listener onEnd;        // it changes the pose no more
    Listener onDispose;
    Listener onComplete;  // the end of a round
    std::function<void(TrackEntry&, const Event&)> onEvent;
};

// One animation that plays on a track, or waits there. Times in seconds.
class TrackEntry : public RefCounted, public TrackListeners {
  public:
    TrackEntry(int track, std::shared_ptr<const Animation> animation, bool loop);

    const int track;
    const std::shared_ptr<const Animation> animation;
    std::vector<Event> events;  // the animation's; changes concern this entry only
    bool loop;
    double timeScale = 1;
    double alpha = 1;
    double delay = 0;  // before it moves. Of a queued one: it starts at this time of the one before
    double time = 0;
    double end;      // when it is over
    double mix = 0;  // how long the one before fades

    // Jumps to a time, skipping the events in between.
    void seek(double seconds);

  private:
    friend class AnimationState;
    double mixShare() const;  // how far the one before has faded
    bool isOver() const { return time >= end; }

    Ref<TrackEntry> next_;
    Ref<TrackEntry> mixingFrom_;
    double mixTime_ = 0;
    double strength_ = 1;   // that it had reached when it was interrupted
    double lastTime_ = -1;  // up to here its events have fired
    bool isApplied_ = false;
    bool isComplete_ = false;
    std::vector<double> turns_;  // which way round each rotation is mixed
};

// Plays animations on numbered tracks and poses a skeleton with them, lower tracks
// first. Listeners run at the end of apply() and may change tracks.
class AnimationState : public TrackListeners {
  public:
    // How long one animation fades into another; 0 unless set.
    void setMix(const Animation& from, const Animation& to, double seconds);

    // Interrupts what plays on the track.
    Ref<TrackEntry> setAnimation(int track, std::shared_ptr<const Animation> animation, bool loop);
    // The same without calling `onInterrupt`.
    Ref<TrackEntry> setAnimation2(int track, std::shared_ptr<const Animation> animation, bool loop);
    // Starts when the last in the queue has played for `delay`; 0 or less counts from
    // the end of its round, so that the mix ends there.
    Ref<TrackEntry> addAnimation(int track, std::shared_ptr<const Animation> animation, bool loop,
                                 double delay = 0);
    // Takes the track at once; what is queued follows after its first round.
    Ref<TrackEntry> insertAnimation(int track, std::shared_ptr<const Animation> animation, bool loop,
                                    double delay = 0);
    // Fades to the setup pose; then the track is empty.
    void setEmptyAnimation(int track, double seconds);
    void setEmptyAnimations(double seconds);
    // At once; the pose stays.
    void clearTrack(int track);
    void clearTracks();
    // Drops all tracks and listeners without callbacks.
    void release();

    Ref<TrackEntry> getCurrent(int track) const;
    const std::map<int, Ref<TrackEntry>>& tracks() const { return tracks_; }

    void update(double seconds);
    void apply(Skeleton& skeleton);

  private:
    struct Notice {
        TrackListeners::Listener TrackListeners::*listener;  // or an event, when there is none
        Ref<TrackEntry> entry;
        int event = 0;
    };
    double mixOf(const TrackEntry& from, const Animation& to) const;
    void start(const Ref<TrackEntry>& entry);
    void advance(TrackEntry& entry, double seconds);
    bool fireEvents(const Ref<TrackEntry>& entry);
    void complete(const Ref<TrackEntry>& entry);
    void applyTrack(Skeleton& skeleton, const Ref<TrackEntry>& entry);
    void applyFading(Skeleton& skeleton, TrackEntry& entry, double weight);
    void applyTimelines(Skeleton& skeleton, TrackEntry& entry, double weight, bool mixingOut);
    bool isFirst(const Timeline& timeline);
    void dropFading(TrackEntry& entry);
    void dropQueue(TrackEntry& entry);
    void end(const Ref<TrackEntry>& entry);
    void notify(Listener TrackListeners::*listener, const Ref<TrackEntry>& entry);
    void callListeners();

    std::map<std::pair<const Animation*, const Animation*>, double> mixes_;
    std::map<int, Ref<TrackEntry>> tracks_;
    std::vector<Notice> notices_;
    bool isCalling_ = false;
    std::vector<unsigned> drivenIn_;  // by property: the last call of apply() that drove it
    unsigned calls_ = 0;
};

}  // namespace ruxi
