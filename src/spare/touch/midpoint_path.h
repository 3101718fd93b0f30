#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::spare {

// Samples of a quadratic Bézier curve in `steps` even steps, without its start. There may be one
// more, a step past the end.
std::vector<Vec2> quadraticSamples(Vec2 start, Vec2 control, Vec2 end, int steps);

// Smooths the places of a finger into curves that run from midpoint to midpoint.
struct MidpointPath {
    Vec2 lastP;  // where the last curve ended
    Vec2 currP;  // where the finger was then

    explicit MidpointPath(Vec2 start = {}) : lastP(start), currP(start) {}

    // Whether the finger has moved far enough for another curve.
    bool hasMovedTo(Vec2 finger) const;
    // The samples of the next curve, about `spacing` apart but no closer than about 2.5 units.
    std::vector<Vec2> advance(Vec2 finger, double spacing);
};

}  // namespace ruxi::spare
