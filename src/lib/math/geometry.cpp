/*
 * Small helpers for angles, centres of mass and boxes. They keep no state and return new values,
 * so they can be called in any order.
 */
#include "lib/math/geometry.h"

#include <algorithm>
#include <cmath>

#include "engine/base/error.h"

namespace ruxi {

double angleOf(Vec2 from, Vec2 to) {
    return degrees(std::atan2(to.y - from.y, to.x - from.x));
}

double angleAt(Vec2 p, Vec2 q, Vec2 r) {
    if (p == q || p == r) return 0;  // atan2(0, -0) would be half a turn
    const Vec2 toQ = q - p, toR = r - p;
    // The absolute value drops the side on which r lies: with q to the right of p and r straight
    // above or below it, both give 90. The lengths need not be 1, as atan2 uses only their ratio.
    return degrees(std::atan2(std::abs(cross(toQ, toR)), dot(toQ, toR)));
}

Vec2 rotateAboutPoint(Vec2 point, Vec2 centre, double angle) {
    // The point is taken relative to the centre, turned, and moved back by the same transform.
    return Transform::place(centre.x, centre.y, angle, 1, 1).apply(point - centre);
}

Vec2 getMassCenter(const std::vector<PointMass>& members) {
    if (members.empty()) throw ProgramError("GetMassCenter Error! No members ");
    Vec2 moment, places;
    double mass = 0;
    for (const PointMass& member : members) {
        moment = moment + member.place * member.mass;
        places = places + member.place;
        mass += member.mass;
    }
    // Masses 1 and 3 at x = 0 and 4 give 12 / 4 = 3. Without any mass the plain average avoids a
    // division by 0.
    return mass > 0 ? moment * (1 / mass) : places * (1.0 / static_cast<double>(members.size()));
}

Bounds inset(const Bounds& box, double distance) {
    // A negative distance makes the box larger.
    return {box.xMin + distance, box.yMin + distance, box.xMax - distance, box.yMax - distance};
}

Bounds scaled(const Bounds& box, double factor) {
    const Vec2 centre = box.centre();
    const double halfWidth = box.width() / 2 * factor, halfHeight = box.height() / 2 * factor;
    return {centre.x - halfWidth, centre.y - halfHeight, centre.x + halfWidth, centre.y + halfHeight};
}

bool liesWithin(const Bounds& inner, const Bounds& outer) {
    // Touching edges still count as within.
    return inner.xMin >= outer.xMin && inner.xMax <= outer.xMax && inner.yMin >= outer.yMin &&
           inner.yMax <= outer.yMax;
}

Vec2 clampBoxInToBox(const Bounds& box, const Bounds& area) {
    const auto way = [](double low, double high, double areaLow, double areaHigh) {
        // In an area from 0 to 10, a box from 8 to 12 moves by -2. One from 2 to 14 is too large:
        // it would need -4, but the larger -2 wins and it ends at 0 to 12. A box that fits inside
        // gets 0.
        return low < areaLow ? areaLow - low : std::min(0.0, std::max(areaHigh - high, areaLow - low));
    };
    return {way(box.xMin, box.xMax, area.xMin, area.xMax), way(box.yMin, box.yMax, area.yMin, area.yMax)};
}

}  // namespace ruxi
