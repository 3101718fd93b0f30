/*
 * Measures how far a point lies from a convex shape, and which way leads out. The constructor
 * prepares a normal for each side, gapTo() picks the side that the point is farthest outside of,
 * and gapToSide() measures to that side or one of its ends. The radius comes off last, so circles,
 * edges and polygons share one path.
 */
#include "engine/physics/liquid/solid.h"

#include <limits>

namespace ruxi::physics::liquid {

namespace {

Gap gapBetween(Vec2 surface, Vec2 point, Vec2 fallbackNormal) {
    const Vec2 way = point - surface;
    const double length = std::sqrt(dot(way, way));
    // A point on the corner itself gives no direction, and dividing by its length would spoil the
    // normal.
    return {length, length > 1e-9 ? way * (1 / length) : fallbackNormal};
}

}  // namespace

Convex::Convex(const Vec2* corners, int count, double radius)
    : count_(count), radius_(radius), bounds_{corners[0].x, corners[0].y, corners[0].x, corners[0].y} {
    for (int i = 0; i < count; ++i) {
        const Vec2 along = gapBetween(corners[i], corners[(i + 1) % count], {1, 0}).normal;
        corners_[i] = corners[i];
        // With y pointing down, a top side that runs along {1, 0} gets {0, -1}, which is up and
        // outwards.
        normals_[i] = {along.y, -along.x};
        bounds_ = bounds_.united(corners[i]);
    }
    bounds_ = widened(bounds_, radius);
}

Convex Convex::box(const Bounds& box) {
    const Vec2 corners[] = {
        {box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMax, box.yMax}, {box.xMin, box.yMax}};
    return {corners, 4};
}

Gap Convex::gapTo(Vec2 point) const {
    int side = 0;
    double outside = std::numeric_limits<double>::lowest();
    for (int i = 0; i < count_; ++i) {
        const double distance = dot(point - corners_[i], normals_[i]);
        if (distance > outside) outside = distance, side = i;
    }
    // Inside a polygon the greatest negative distance belongs to the nearest side. A circle has a
    // single normal, so a point can be behind it and still outside: hence the check of the count.
    Gap gap = outside < 0 && count_ > 2 ? Gap{outside, normals_[side]} : gapToSide(side, point);
    gap.distance -= radius_;
    return gap;
}

Gap Convex::gapToSide(int side, Vec2 point) const {
    const Vec2 from = corners_[side], to = corners_[side + 1 == count_ ? 0 : side + 1];
    // With one corner both ends are the same, the product is 0, and this measures from the centre.
    if (dot(point - from, to - from) <= 0) return gapBetween(from, point, normals_[side]);
    if (dot(point - to, from - to) <= 0) return gapBetween(to, point, normals_[side]);
    return {dot(point - from, normals_[side]), normals_[side]};
}

}  // namespace ruxi::physics::liquid
