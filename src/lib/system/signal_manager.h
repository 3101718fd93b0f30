#pragma once

#include <functional>
#include <vector>

#include "engine/base/signal.h"

namespace ruxi {

// The signals of one owner (a screen, a level), its `signals`: all their listeners
// are dropped together. The owner adds each of its signals once, when it is made.
class SignalManager {
  public:
    template <class... Args>
    void add(Signal<Args...>& signal) {
        clears_.push_back([&signal] { signal.clear(); });
    }
    void clearAll() {
        for (const std::function<void()>& clear : clears_) clear();
    }

  private:
    std::vector<std::function<void()>> clears_;
};

}  // namespace ruxi
