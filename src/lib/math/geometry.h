#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// --- Angles, in degrees

// The direction from one point to another, -180 to 180.
double angleOf(Vec2 from, Vec2 to);
// The angle at p between the directions to q and to r, 0 to 180. 0 where two of
// the points are one.
double angleAt(Vec2 p, Vec2 q, Vec2 r);
// Clockwise on the screen.
Vec2 rotateAboutPoint(Vec2 point, Vec2 centre, double angle);

// --- Masses

struct PointMass {
    Vec2 place;
    double mass = 1;
};
// The centre of mass of all together; of weightless ones, their middle. Throws for none.
Vec2 getMassCenter(const std::vector<PointMass>& members);

// --- Boxes

// The box with every side moved inwards.
Bounds inset(const Bounds& box, double distance);
// The box scaled about its centre.
Bounds scaled(const Bounds& box, double factor);
bool liesWithin(const Bounds& inner, const Bounds& outer);
// The offset that moves a box into an area. One that is too large keeps to the
// left and upper edges.
Vec2 clampBoxInToBox(const Bounds& box, const Bounds& area);

}  // namespace ruxi
