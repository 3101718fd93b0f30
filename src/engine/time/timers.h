#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <set>
#include <type_traits>
#include <utility>

#include "engine/base/ref.h"

namespace ruxi {

class Timer;

struct TimerEvent {
    int count;  // 1, 2, 3 …
    Ref<Timer> source;
    double time;  // the moment the call was due
};

// Takes `[] { … }` as well as `[](const TimerEvent& event) { … }`.
class TimerCallback {
  public:
    template <class F>
    requires(!std::same_as<std::remove_cvref_t<F>, TimerCallback>) TimerCallback(F function) {
        if constexpr (std::invocable<F, const TimerEvent&>)
            function_ = std::move(function);
        else
            function_ = [function = std::move(function)](const TimerEvent&) mutable { function(); };
    }
    void operator()(const TimerEvent& event) const { function_(event); }

  private:
    std::function<void(const TimerEvent&)> function_;
};

inline constexpr int endless = -1;

// One started timer. All calls are allowed at any time, also from its own
// callback and when it is over.
class Timer : public RefCounted {
  public:
    void cancel();
    void pause();
    void resume();  // waits only for what was left
    bool isOver() const { return isOver_; }
    bool isPaused() const { return isPaused_; }

  private:
    friend class Timers;
    explicit Timer(TimerCallback callback)
        : callback_(std::make_shared<TimerCallback>(std::move(callback))) {}

    std::shared_ptr<TimerCallback> callback_;  // shared with the call that runs
    double period_ = 0;
    double due_ = 0;  // engine time of the next call; while paused, what is left to it
    long order_ = 0;  // of starting, among calls due at the same moment
    int rounds_ = 1;  // in all, or endless
    int count_ = 0;
    double lastTick_ = -1;  // when it was last called …
    int callsInTick_ = 0;   // … and how often then
    bool isOver_ = false;
    bool isPaused_ = false;
};

// Calls functions later. A timer never fires in the tick that started it;
// periods shorter than a tick catch up, at most 5 calls in one tick.
class Timers {
  public:
    Ref<Timer> start(double delay, TimerCallback callback, int iterations = 1);

    // For the engine's loop: makes the calls that are due.
    void tick(double now);
    void clear();

  private:
    friend class Timer;
    void call(const Ref<Timer>& timer, double now);
    struct Earlier {
        bool operator()(const Ref<Timer>& a, const Ref<Timer>& b) const {
            return std::pair(a->due_, a->order_) < std::pair(b->due_, b->order_);
        }
    };
    std::set<Ref<Timer>, Earlier> waiting_;
    long started_ = 0;
};

Timers& timers();

}  // namespace ruxi
