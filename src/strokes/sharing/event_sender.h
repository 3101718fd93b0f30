#pragma once

#include <deque>
#include <functional>

#include "engine/base/signal.h"

namespace ruxi {

// Spreads calls over time: once started, it makes one in each tick, the oldest first.
class EventSender {
  public:
    EventSender() = default;
    EventSender(const EventSender&) = delete;

    void start();
    void addEvent(std::function<void()> call) { queue_.push_back(std::move(call)); }
    // Ends it. What waits is not called.
    void clearSelf();

  private:
    std::deque<std::function<void()>> queue_;
    Subscription everyTick_;
};

}  // namespace ruxi
