#pragma once

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/random.h"

namespace ruxi {

// Fires on every n-th run. With a `rangeMax` each n after the first is random, from
// `step` up to that.
class CircularCounter {
  public:
    explicit CircularCounter(int step, std::optional<int> rangeMax = {})
        : step_(step), rangeMin_(step), rangeMax_(rangeMax) {
        if (step < 1) throw ProgramError("a counter needs a step of at least 1");
    }

    // Returns whether it fired.
    bool run() {
        count_ = (count_ + 1) % step_;
        if (count_ != 0) return false;
        if (rangeMax_) step_ = random().whole(rangeMin_, std::max(rangeMin_, *rangeMax_));
        return true;
    }
    void reset() { count_ = 1; }            // as after the first run
    void trigger() { count_ = step_ - 1; }  // the next run fires
    void setStartingPoint(std::optional<int> count = {}) { count_ = count.value_or(step_ / 2); }
    // It fires more often: the longest wait gets shorter by so many runs. Some randomness always stays.
    void speedUp(int by = 1) {
        if (!rangeMax_) throw ProgramError("a counter without a range cannot speed up");
        rangeMax_ = std::clamp(*rangeMax_ - by, rangeMin_ + 2, rangeMin_ + 100);
    }

  private:
    int count_ = 0, step_, rangeMin_;
    std::optional<int> rangeMax_;
};

// Goes round and round through a list, from a random element on.
template <class T>
class RandomStartCounter {
  public:
    explicit RandomStartCounter(std::vector<T> list) : list_(std::move(list)) {
        if (list_.empty()) throw ProgramError("a counter needs a list with elements");
        next_ = random().whole(0, static_cast<int>(list_.size()) - 1);
    }

    // Returns an element and moves on.
    const T& getCurrent() { return list_[std::exchange(next_, (next_ + 1) % list_.size())]; }

  private:
    std::vector<T> list_;
    std::size_t next_ = 0;
};

}  // namespace ruxi
