/*
 * Turns quadratic and cubic Bézier curves into lists of points by evaluating their polynomials at
 * even steps of the parameter.
 */
#include "engine/geometry/curve.h"

namespace ruxi {

namespace {

template <class PointAt>
std::vector<Vec2> sample(int steps, PointAt pointAt) {
    // Avoids a division by zero: 0 or less gives just the two ends.
    if (steps < 1) steps = 1;
    std::vector<Vec2> points;
    points.reserve(steps + 1);
    // Four steps give five points, at t = 0, 0.25, 0.5, 0.75 and 1.
    for (int i = 0; i <= steps; ++i) {
        const double t = static_cast<double>(i) / steps;
        points.push_back(pointAt(t, 1 - t));
    }
    return points;
}

}  // namespace

std::vector<Vec2> quadraticCurve(Vec2 start, Vec2 control, Vec2 end, int steps) {
    return sample(
        steps, [&](double t, double s) { return start * (s * s) + control * (2 * s * t) + end * (t * t); });
}

Vec2 cubicPoint(Vec2 start, Vec2 control1, Vec2 control2, Vec2 end, double t) {
    const double s = 1 - t;
    return start * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) + end * (t * t * t);
}

std::vector<Vec2> cubicCurve(Vec2 start, Vec2 control1, Vec2 control2, Vec2 end, int steps) {
    return sample(steps, [&](double t, double) { return cubicPoint(start, control1, control2, end, t); });
}

}  // namespace ruxi
