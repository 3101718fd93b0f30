/*
 * One flag pairs each onStop with an earlier onStart, and a list gathers the timers, so that
 * removal can stop the effect and cancel them.
 */
#include "app/animations/screen_effect.h"

#include <utility>

namespace ruxi::animations {

void ScreenEffect::startPlay() {
    if (!isRemoved() && !std::exchange(isStarted_, true)) onStart();
}

void ScreenEffect::stopPlay() {
    if (std::exchange(isStarted_, false)) onStop();
}

Ref<Timer> ScreenEffect::addTimer(double delay, TimerCallback callback, int iterations) {
    // Finished timers are dropped here, or the list would grow with every start.
    std::erase_if(timers_, [](const Ref<Timer>& timer) { return timer->isOver(); });
    return timers_.emplace_back(owner_.timerMgr.add(delay, std::move(callback), iterations));
}

void ScreenEffect::onRemove() {
    stopPlay();
    for (const Ref<Timer>& timer : std::exchange(timers_, {})) timer->cancel();
}

}  // namespace ruxi::animations
