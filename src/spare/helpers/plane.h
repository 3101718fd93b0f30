#pragma once

#include <optional>
#include <span>
#include <vector>

#include "lib/math/segments.h"

// Geometry beyond `lib/math`. Angles are in degrees.
namespace ruxi::spare {

// The same direction within -180 to 180. Half a turn keeps its sign.
double angleTranslate(double angle);
// Between the ways from a to b and from c to d, 0 to 180.
double angleAtVectors(Vec2 a, Vec2 b, Vec2 c, Vec2 d);

struct Clamped {
    double value;
    bool isAtBound;
    bool operator==(const Clamped&) const = default;
};
// A value that equals a bound counts as held by it.
Clamped clamp2(double value, double low, double high);

// The mean; the origin for none.
Vec2 midPoint(std::span<const Vec2> points);
// Above 0 left of the way from a to b, as seen on the screen, and below 0 right of it. Rounded down, so 0
// also just left of it.
double judgePointSide(Vec2 a, Vec2 b, Vec2 point);
// By the even-odd rule, so the edges may cross.
bool isPointInPolygon(Vec2 point, std::span<const Vec2> polygon);
// By the sum over neighbouring points, with y pointing up. Repeat the first point to close the figure.
bool isClockwise(std::span<const Vec2> points);

// Where two segments cross. Unlike findIntersection(), never for parallel ones.
std::optional<Vec2> segmentsIntersection(const PathLine& first, const PathLine& second);

// The corners of a turned rectangle, clockwise on the screen from its top left.
std::vector<Vec2> applyRectangleShape(Vec2 size, Vec2 centre, double angle);
// The nearest centre at which a box no longer overlaps another. Nothing when they do not meet.
std::optional<Vec2> rejectBB(const Bounds& box, const Bounds& other);

// `count` points of a Bézier curve at even steps of its parameter, without the end point.
std::vector<Vec2> sampleBezier(std::vector<Vec2> controlPoints, int count = 150);

// The nearest point that lies on whole pixels of the window.
Vec2 pixelPerfectClamp(Vec2 point);

}  // namespace ruxi::spare
