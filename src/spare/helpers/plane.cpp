/*
 * Free functions over points, angles and boxes, built on the vector, line and transform types of
 * the maths library. They work on their arguments alone, except for the snapping to pixels, which
 * reads the current scale of the viewport. Cases without an answer come back as an empty optional.
 */
#include "spare/helpers/plane.h"

#include "engine/device/viewport.h"
#include "lib/math/geometry.h"
#include "spare/graphics/bezier.h"

namespace ruxi::spare {

double angleTranslate(double angle) {
    const double rest = std::fmod(angle, 360);
    // The remainder has the sign of the angle, so the full turn is taken off towards zero: 270
    // gives -90, and -540 leaves -180, which stays.
    return std::abs(rest) > 180 ? rest - std::copysign(360, rest) : rest;
}

double angleAtVectors(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return angleAt({}, b - a, d - c);
}

Clamped clamp2(double value, double low, double high) {
    if (value <= low) return {low, true};
    return {std::min(value, high), value >= high};
}

double judgePointSide(Vec2 a, Vec2 b, Vec2 point) {
    // Rounding down forgives one side only: a product of 0.4 becomes 0, but -0.4 becomes -1.
    return std::floor(cross(point - a, b - a));
}

Vec2 midPoint(std::span<const Vec2> points) {
    Vec2 sum;
    for (const Vec2 point : points) sum = sum + point;
    return points.empty() ? sum : sum * (1.0 / static_cast<double>(points.size()));
}

bool isPointInPolygon(Vec2 point, std::span<const Vec2> polygon) {
    bool isInside = false;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vec2 from = polygon[i], to = polygon[(i + 1) % polygon.size()];
        // An end at exactly the point's height counts as not above it, so a corner shared by two
        // edges is not counted twice. Level edges are skipped too, which keeps the division below
        // from dividing by zero.
        if ((from.y > point.y) == (to.y > point.y)) continue;
        const Vec2 crossing = PathLine{from, to}.point((point.y - from.y) / (to.y - from.y));
        // Counts the crossings to the right of the point; an odd number means inside.
        if (point.x < crossing.x) isInside = !isInside;
    }
    return isInside;
}

bool isClockwise(std::span<const Vec2> points) {
    double sum = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        sum += (points[i].x - points[i - 1].x) * (points[i].y + points[i - 1].y);
    return sum > 0;
}

std::optional<Vec2> segmentsIntersection(const PathLine& first, const PathLine& second) {
    const std::optional<Vec2> shares = twoLinesIntersection(first, second);
    // The two shares are the fractions along the first and second line; outside 0 to 1 the lines
    // cross beyond a segment's end.
    if (!shares || !Bounds{0, 0, 1, 1}.contains(*shares)) return std::nullopt;
    return first.point(shares->x);
}

std::vector<Vec2> applyRectangleShape(Vec2 size, Vec2 centre, double angle) {
    // The corners below span 2 units, hence half the size as scale.
    const Transform place = Transform::place(centre.x, centre.y, angle, size.x / 2, size.y / 2);
    std::vector<Vec2> corners = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    for (Vec2& corner : corners) corner = place.apply(corner);
    return corners;
}

std::optional<Vec2> rejectBB(const Bounds& box, const Bounds& other) {
    if (!box.meets(other)) return std::nullopt;
    // The four moves that just bring the boxes edge to edge. With box x from 0 to 10 and other
    // from 8 to 20, they are -2 and 20 along x; the shortest wins.
    const Vec2 ways[] = {{other.xMin - box.xMax, 0},
                         {other.xMax - box.xMin, 0},
                         {0, other.yMin - box.yMax},
                         {0, other.yMax - box.yMin}};
    return box.centre() + std::ranges::min(ways, {}, &Vec2::length);
}

std::vector<Vec2> sampleBezier(std::vector<Vec2> controlPoints, int count) {
    Bezier curve(std::vector<double>{});
    curve.controlPoints = std::move(controlPoints);
    std::vector<Vec2> samples;
    // A count of 4 samples at 0, 0.25, 0.5 and 0.75; a count of 0 or less gives an empty list.
    for (int i = 0; i < count; ++i) samples.push_back(curve.eval(static_cast<double>(i) / count));
    return samples;
}

Vec2 pixelPerfectClamp(Vec2 point) {
    const double perUnit = viewport().scale;
    // At a scale of 2, 1.3 becomes 2.6 pixels, rounds to 3 and returns as 1.5.
    return {roundHalfUp(point.x * perUnit) / perUnit, roundHalfUp(point.y * perUnit) / perUnit};
}

}  // namespace ruxi::spare
