#pragma once

#include <functional>
#include <vector>

#include "engine/time/timers.h"

namespace ruxi {

// The timers of one owner (a screen, a popup, a level), the `timerMgr` that all
// of its timers are started through: they are paused, resumed and cancelled
// together, and go with the owner. So their callbacks may capture the owner's
// `this`.
class TimerManager {
  public:
    TimerManager() = default;
    TimerManager(const TimerManager&) = delete;
    ~TimerManager() { cancelAll(); }

    Ref<Timer> add(double delay, TimerCallback callback, int iterations = 1);
    Ref<Timer> setTimeout(double delay, TimerCallback callback) { return add(delay, std::move(callback)); }
    Ref<Timer> setInterval(double delay, TimerCallback callback, int iterations = endless) {
        return add(delay, std::move(callback), iterations);
    }
    // Polls every `delay` ms, and calls `done` once the condition holds.
    Ref<Timer> peroidCheck(double delay, std::function<bool()> condition, std::function<void()> done);

    void pauseAll();
    void resumeAll();
    void clearTimer(const Ref<Timer>& timer);  // nothing happens without one
    void cancelAll();

  private:
    std::vector<Ref<Timer>> timers_;  // in the order they were started
};

}  // namespace ruxi
