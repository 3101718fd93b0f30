/*
 * Works on line segments and on figures made of points. Most of it rests on two helpers:
 * normalOf() gives the sideways direction for moving edges, footOf() the place of a
 * perpendicular's foot as t. Segments of length 0 are caught before each division by a length.
 */
#include "lib/math/segments.h"

#include <algorithm>

#include "engine/base/error.h"

namespace ruxi {

namespace {

// Slack for t and for the sharpness of a corner, not for distances, so it does not depend on the
// size of a figure.
constexpr double tolerance = 1e-8;

// Of length 1, or 0 for a segment without a direction.
Vec2 normalOf(const PathLine& line) {
    const double length = line.length();
    // A line to the right, (1, 0), gives (0, 1), which is down on the screen.
    return length == 0 ? Vec2() : Vec2{line.from.y - line.to.y, line.to.x - line.from.x} * (1 / length);
}

// The t of the foot on the endless line, so it may lie outside 0 to 1; callers clamp or test it.
// Without a direction it is 0, the start.
double footOf(Vec2 point, const PathLine& line) {
    const Vec2 along = line.to - line.from;
    return along == Vec2() ? 0 : dot(point - line.from, along) / dot(along, along);
}

}  // namespace

PathLine PathLine::offset(double distance) const {
    const Vec2 shift = normalOf(*this) * distance;
    return {from + shift, to + shift};
}

PathLine::Hit PathLine::hit(Vec2 other) const {
    // Clamping makes an end the nearest point when the foot lies beyond it. For (0, 0) to (10, 0)
    // and the point (13, 4), t goes from 1.3 to 1 and the squared distance is 9 + 16 = 25.
    const double t = std::clamp(footOf(other, *this), 0.0, 1.0);
    const Vec2 nearest = point(t);
    return {dot(other - nearest, other - nearest), nearest, t};
}

std::optional<Vec2> twoLinesIntersection(const PathLine& first, const PathLine& second) {
    const Vec2 one = first.to - first.from, other = second.to - second.from, gap = second.from - first.from;
    const double across = cross(one, other);
    if (across == 0) return std::nullopt;
    // For (0, 0) to (4, 0) and (1, -1) to (1, 1), across is 8 and the result is 2 / 8 = 0.25 and 4
    // / 8 = 0.5, both meaning the point (1, 0).
    return Vec2{cross(gap, other) / across, cross(gap, one) / across};
}

Projection projectPointLine(Vec2 point, Vec2 a, Vec2 b) {
    const PathLine line{a, b};
    const double t = footOf(point, line);
    return {line.point(t), t >= -tolerance && t <= 1 + tolerance};
}

std::vector<Vec2> zoomPolygon(std::span<const Vec2> points, double distance) {
    std::vector<Vec2> moved;
    const std::size_t count = points.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Adding count first keeps the unsigned index from going below 0 at the first vertex.
        const Vec2 before = normalOf({points[(i + count - 1) % count], points[i]});
        const Vec2 after = normalOf({points[i], points[(i + 1) % count]});
        // Along the bisector, which also serves a vertex in line with its neighbours. The
        // tip of a spike without a width stays.
        const double sharpness = 1 + dot(before, after);
        moved.push_back(sharpness < tolerance ? points[i]
                                              : points[i] + (before + after) * (distance / sharpness));
    }
    return moved;
}

std::vector<Vec2> linearInterpolation(std::span<const Vec2> points, double spacing) {
    // Written this way round, it also refuses NaN.
    if (!(spacing > 0)) throw ProgramError("the spacing of points must be above 0");
    std::vector<Vec2> all;
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const PathLine line{points[i], points[i + 1]};
        const double length = line.length();
        // The end is left out because the next segment starts with it. Length 10 with spacing 4
        // gives points at 0, 4 and 8. Two equal points in a row add nothing here, so there is no
        // division by 0.
        for (int step = 0; step * spacing < length; ++step)
            all.push_back(line.point(step * spacing / length));
    }
    // No segment adds the last point; a single point comes back as it is.
    if (!points.empty()) all.push_back(points.back());
    return all;
}

}  // namespace ruxi
