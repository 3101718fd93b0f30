#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// Turns the points of a finger into places for dabs: they lie on curves from the
// middle of two points to the next middle, about the same distance apart. The
// first lies between the first two points; nothing lies behind the last middle.
class SmoothLine {
  public:
    void add(Vec2 point) { points_.push_back(point); }

    // The places since the last call. A single one waits for its neighbour, so
    // that dabs always know their direction.
    std::vector<Vec2> takeSamples(double distance);
    const std::vector<Vec2>& waiting() const { return waiting_; }

    bool isEmpty() const { return points_.empty(); }
    Vec2 lastPoint() const { return points_.back(); }

  private:
    std::vector<Vec2> points_;   // not yet used up; the last two stay for the next curve
    std::vector<Vec2> waiting_;  // a lone sample
    Vec2 last_;                  // the latest sample
};

}  // namespace ruxi
