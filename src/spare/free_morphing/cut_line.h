#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::spare {

// How much of an outline a finger has cut so far, in any order and any number of goes.
class CutLine {
  public:
    static constexpr double reach = 40;  // how far the finger may stray

    explicit CutLine(std::vector<Vec2> points) : uncut_(std::move(points)), total_(uncut_.size()) {}

    // The finger went straight between two places. Returns the points that this has cut.
    std::vector<Vec2> pass(Vec2 from, Vec2 to);
    // Four fifths are enough.
    bool isCutThrough() const { return uncut_.size() * 5 <= total_; }

  private:
    std::vector<Vec2> uncut_;
    std::size_t total_;
};

}  // namespace ruxi::spare
