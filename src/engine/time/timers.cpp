#include "engine/time/timers.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {
constexpr int mostCallsInTick = 5;
// Times are sums of fractions: what is due within this is due now.
constexpr double dueTolerance = 1e-6;
}  // namespace

void Timer::cancel() {
    if (isOver_) return;
    const Ref<Timer> alive = this;  // the list may be the last to hold it
    if (!isPaused_) timers().waiting_.erase(alive);
    isOver_ = true;
    callback_.reset();
}

void Timer::pause() {
    if (isOver_ || isPaused_) return;
    const Ref<Timer> alive = this;
    timers().waiting_.erase(alive);
    due_ -= engineTime();
    isPaused_ = true;
}

void Timer::resume() {
    if (isOver_ || !isPaused_) return;
    due_ += engineTime();
    isPaused_ = false;
    timers().waiting_.insert(this);
}

Ref<Timer> Timers::start(double delay, TimerCallback callback, int iterations) {
    Ref<Timer> timer = new Timer(std::move(callback));
    // A whole millisecond at least: 0 means the next tick, never this one.
    timer->period_ = delay > 1 ? delay : 1;
    timer->due_ = engineTime() + timer->period_;
    timer->order_ = ++started_;
    timer->rounds_ = iterations == 0 ? 1 : iterations;
    waiting_.insert(timer);
    return timer;
}

void Timers::tick(double now) {
    while (!waiting_.empty()) {
        const Ref<Timer> next = *waiting_.begin();
        if (next->due_ > now + dueTolerance) return;
        call(next, now);
    }
}

void Timers::call(const Ref<Timer>& timer, double now) {
    const std::shared_ptr<TimerCallback> callback = timer->callback_;
    const TimerEvent event{++timer->count_, timer, timer->due_};
    if (timer->lastTick_ != now) timer->callsInTick_ = 0;
    timer->lastTick_ = now;
    ++timer->callsInTick_;

    waiting_.erase(timer);
    if (timer->count_ == timer->rounds_) {
        timer->isOver_ = true;
        timer->callback_.reset();
    } else {
        timer->due_ += timer->period_;
        // What is due beyond the limit is dropped, not owed.
        while (timer->callsInTick_ == mostCallsInTick && timer->due_ <= now + dueTolerance)
            timer->due_ += timer->period_;
        waiting_.insert(timer);
    }
    guarded([&] { (*callback)(event); });
}

void Timers::clear() {
    while (!waiting_.empty()) Ref<Timer>(*waiting_.begin())->cancel();
}

Timers& timers() {
    static Timers all;
    return all;
}

}  // namespace ruxi
