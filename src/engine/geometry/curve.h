#pragma once

#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// The point of a cubic Bézier curve at a parameter from 0 to 1.
Vec2 cubicPoint(Vec2 start, Vec2 control1, Vec2 control2, Vec2 end, double t);

// Points on a Bézier curve in even steps of its parameter, both ends included:
// steps + 1 of them.
std::vector<Vec2> quadraticCurve(Vec2 start, Vec2 control, Vec2 end, int steps);
std::vector<Vec2> cubicCurve(Vec2 start, Vec2 control1, Vec2 control2, Vec2 end, int steps);

}  // namespace ruxi
