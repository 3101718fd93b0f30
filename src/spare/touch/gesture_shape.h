#pragma once

#include <span>
#include <string_view>

#include "engine/base/geometry.h"

namespace ruxi::spare {

enum class GestureTag {
    left,
    right,
    up,
    down,
    leftUp,
    leftDown,
    rightUp,
    rightDown,
    cwRolling,
    ccwRolling,
    stay
};

// "left", "rightUp", "CW", "CCW", "stay" …
std::string_view nameOf(GestureTag tag);

// How a stroke bends, seen from its first point.
struct Radiation {
    double largestAngle = 0;  // between one of its points and its last, in degrees
    bool isClockwise = true;  // by most of its steps
};
Radiation checkRadiate(std::span<const Vec2> points);

// A stroke that bends by more than 40 degrees is a rotation. Any other has the direction from its
// first point to its last; within 15 degrees of an axis, that of the axis. One that ends where it
// began, or lies exactly between two directions, is "stay".
GestureTag classifyGesture(std::span<const Vec2> points);

}  // namespace ruxi::spare
