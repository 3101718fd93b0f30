#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/geometry/polygon.h"  // findIntersection()

namespace ruxi {

// A line segment. Places on it are given by t: 0 at its start, 1 at its end.
struct PathLine {
    Vec2 from, to;

    double length() const { return distance(from, to); }
    Vec2 point(double t) const { return from + (to - from) * t; }
    // Moved sideways: to the right on the screen, looking from its start to its end. One
    // of length 0 stays.
    PathLine offset(double distance) const;

    struct Hit {
        double squaredDistance;
        Vec2 point;
        double t;
    };
    // The point of the segment that is nearest to another.
    Hit hit(Vec2 other) const;
};

// Where the endless lines through two segments cross, as t on the first (x) and on the
// second (y). Nothing for parallel ones.
std::optional<Vec2> twoLinesIntersection(const PathLine& first, const PathLine& second);

struct Projection {
    Vec2 foot;
    bool isBetween;  // a and b
};
// The foot of the perpendicular from a point to the endless line through a and b.
Projection projectPointLine(Vec2 point, Vec2 a, Vec2 b);

// Moves every edge of a closed figure sideways by a distance: inwards for one that runs
// clockwise on the screen.
std::vector<Vec2> zoomPolygon(std::span<const Vec2> points, double distance);

// A line with more points: from each of its own on, one every `spacing`.
std::vector<Vec2> linearInterpolation(std::span<const Vec2> points, double spacing);

}  // namespace ruxi
