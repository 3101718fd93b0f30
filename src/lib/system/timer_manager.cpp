/*
 * Keeps the timers it starts in one list, so that the owner can act on them together.
 */
#include "lib/system/timer_manager.h"

#include <utility>

namespace ruxi {

Ref<Timer> TimerManager::add(double delay, TimerCallback callback, int iterations) {
    // Finished timers are swept out here, or the list would grow with every short timer.
    std::erase_if(timers_, [](const Ref<Timer>& timer) { return timer->isOver(); });
    timers_.push_back(timers().start(delay, std::move(callback), iterations));
    return timers_.back();
}

Ref<Timer> TimerManager::peroidCheck(double delay, std::function<bool()> condition,
                                     std::function<void()> done) {
    return setInterval(delay,
                       [condition = std::move(condition), done = std::move(done)](const TimerEvent& event) {
                           if (!condition()) return;
                           // Cancelled before done() runs, so that no further poll is due whatever
                           // done() does.
                           event.source->cancel();
                           done();
                       });
}

void TimerManager::pauseAll() {
    for (const Ref<Timer>& timer : timers_) timer->pause();
}

void TimerManager::resumeAll() {
    for (const Ref<Timer>& timer : timers_) timer->resume();
}

void TimerManager::clearTimer(const Ref<Timer>& timer) {
    if (!timer) return;
    // Off the list first, for the same reason as in cancelAll(): cancelling may release what the
    // callback held and lead back here. A timer that is not on the list is cancelled all the same.
    std::erase(timers_, timer);
    timer->cancel();
}

void TimerManager::cancelAll() {
    // What a cancelled callback held may go with it and come back here.
    for (const Ref<Timer>& timer : std::exchange(timers_, {})) timer->cancel();
}

}  // namespace ruxi
