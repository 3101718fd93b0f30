/*
 * Turns a list of points into one tag by measuring how far the stroke swings around its first
 * point. A small swing is judged by its two end points alone, a larger one by the sense in which
 * its steps turn. The y axis points down, so a negative y is up and a positive cross product is
 * clockwise.
 */
#include "spare/touch/gesture_shape.h"

#include "lib/math/geometry.h"

namespace ruxi::spare {

namespace {

constexpr double nearStart = 5;  // points this close to the first have no direction to speak of
constexpr double rollingAngle = 40, angleDeviate = 15;
constexpr double rounding = 1e-9;

GestureTag directionOf(Vec2 way) {
    using enum GestureTag;
    const bool isLeft = way.x < 0, isUp = way.y < 0;
    // Measured from the nearer half of the x axis, the angle stays within 0 to 90. For (3, -10) it
    // is about 73.3, so fromAxis is 16.7 and the result rightUp; (2, -10) gives 11.3 and up.
    const double fromHorizontal = angleAt({}, {isLeft ? -1.0 : 1.0, 0}, way);
    const double fromAxis = std::min(fromHorizontal, 90 - fromHorizontal);
    if (std::abs(fromAxis - angleDeviate) < rounding) return stay;
    if (fromHorizontal < angleDeviate) return isLeft ? left : right;
    if (fromAxis < angleDeviate) return isUp ? up : down;
    if (isLeft) return isUp ? leftUp : leftDown;
    return isUp ? rightUp : rightDown;
}

}  // namespace

std::string_view nameOf(GestureTag tag) {
    // The order must match GestureTag, whose value is the index.
    constexpr std::string_view names[] = {"left",    "right",     "up", "down", "leftUp", "leftDown",
                                          "rightUp", "rightDown", "CW", "CCW",  "stay"};
    return names[static_cast<int>(tag)];
}

Radiation checkRadiate(std::span<const Vec2> points) {
    double largest = 0;
    int clockwiseLead = 0;
    // With fewer than three points the loop is skipped and the angle stays 0, so the stroke counts
    // as straight.
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
        const Vec2 here = points[i] - points.front(), next = points[i + 1] - points.front();
        if (here.length() <= nearStart || next.length() <= nearStart) continue;
        largest = std::max(largest, angleAt(points.front(), points[i], points.back()));
        clockwiseLead += cross(here, next) > 0 ? 1 : -1;
    }
    return {largest, clockwiseLead >= 0};
}

GestureTag classifyGesture(std::span<const Vec2> points) {
    if (points.empty() || points.front() == points.back()) return GestureTag::stay;
    const Radiation bend = checkRadiate(points);
    if (bend.largestAngle <= rollingAngle) return directionOf(points.back() - points.front());
    return bend.isClockwise ? GestureTag::cwRolling : GestureTag::ccwRolling;
}

}  // namespace ruxi::spare
