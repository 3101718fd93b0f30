#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::physics {

// Shapes are given in units about the body's origin. The object's scale is not
// applied, and later changes of its size do not reach them.

// A box as large as the object is shown: its size times its scale.
struct ObjectShape {};

struct BoxShape {
    double halfWidth = 0, halfHeight = 0;
    Vec2 centre;
    double angle = 0;
};

struct CircleShape {
    double radius = 0;
    Vec2 centre;
};

// The convex hull of any number of points, in either winding.
struct PolygonShape {
    std::vector<Vec2> points;
};

// Edges from point to point, solid from both sides. Two points make one edge.
struct ChainShape {
    std::vector<Vec2> points;
    bool isClosed = false;
    // Smooth for wheels and solid only from above. The points run from left to right.
    bool isGround = false;
};

using FixtureShape = std::variant<ObjectShape, BoxShape, CircleShape, PolygonShape, ChainShape>;

// Two fixtures of one negative group never collide, of one positive group always.
// Otherwise the category of each must be in the mask of the other.
struct Filter {
    std::uint16_t category = 1;
    std::uint16_t mask = 0xFFFF;
    std::int16_t group = 0;
};

// One piece of a body. A shape that is invalid (no area, not a number) is
// skipped with a log line; the other fixtures keep their numbers.
struct Fixture {
    FixtureShape shape;
    double density = 1;     // kg per square metre
    double friction = 0.3;  // up to 5
    double bounce = 0;      // up to 1.5
    bool isSensor = false;  // reports what touches it, but stops nothing
    Filter filter;
};

}  // namespace ruxi::physics
