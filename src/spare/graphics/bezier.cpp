/*
 * Keeps a curve as its control points and works everything out from them. splitAt is the core:
 * eval picks the split point from its result, subdivide takes the whole result as new control
 * points, and polygon does that on a copy, leaving the curve as it was.
 */
#include "spare/graphics/bezier.h"

#include "engine/base/error.h"

namespace ruxi::spare {

Bezier::Bezier(const std::vector<double>& flat) {
    for (std::size_t i = 0; i + 1 < flat.size(); i += 2) controlPoints.push_back({flat[i], flat[i + 1]});
}

std::vector<double> Bezier::controlPolygon(int first, std::optional<int> last) const {
    std::vector<double> flat;
    for (int i = first; i <= last.value_or(degree()); ++i)
        flat.insert(flat.end(), {controlPoints.at(i).x, controlPoints.at(i).y});
    return flat;
}

// De Casteljau's construction: the first and last point of every level, from the outside inwards.
std::vector<Vec2> Bezier::splitAt(double t) const {
    // Written as a negation so that NaN throws too.
    if (!(t >= 0 && t <= 1)) throw ProgramError("t must be in the range [0:1]");
    std::vector<Vec2> level = controlPoints, halves(2 * level.size());
    for (std::size_t depth = 0; !level.empty(); ++depth) {
        // With 0, 4, 8 on one axis and t = 0.5 the levels are 0 4 8, then 2 6, then 4, which gives
        // 0 2 4 4 6 8. An empty curve gives an empty list.
        halves[depth] = level.front();
        halves[halves.size() - 1 - depth] = level.back();
        for (std::size_t i = 0; i + 1 < level.size(); ++i) level[i] = level[i] * (1 - t) + level[i + 1] * t;
        level.pop_back();
    }
    return halves;
}

Vec2 Bezier::eval(double t) const {
    if (controlPoints.empty()) throw ProgramError("a curve without control points has no point");
    // The last point of the first half: index 2 for three control points.
    return splitAt(t)[degree()];
}

Bezier Bezier::derivation() const {
    Bezier derived(std::vector<double>{});
    // A single point has degree 0, so its derivation has no control points and eval on it throws.
    for (int i = 0; i < degree(); ++i)
        derived.controlPoints.push_back((controlPoints[i + 1] - controlPoints[i]) * degree());
    return derived;
}

std::vector<double> Bezier::polygon(int n) const {
    Bezier copy = *this;
    // Each round doubles the points: 4 become 32 after three.
    for (int i = 0; i < n; ++i) copy.subdivide();
    return copy.controlPolygon();
}

void Bezier::draw() const {
    throw ProgramError("not implemented");
}

void Bezier::translate(double dx, double dy) {
    for (Vec2& point : controlPoints) point = point + Vec2{dx, dy};
}

void Bezier::degreeUp() {
    if (controlPoints.empty()) return;
    controlPoints.push_back(controlPoints.back());
    // degree() already counts the added point. Going backwards keeps controlPoints[i - 1] at its
    // old value: 0, 6 becomes 0, 6, 6 and then 0, 3, 6.
    for (int i = degree() - 1; i > 0; --i) {
        const double share = static_cast<double>(i) / degree();
        controlPoints[i] = controlPoints[i - 1] * share + controlPoints[i] * (1 - share);
    }
}

Bezier& Bezier::subdivide(double t) {
    controlPoints = splitAt(t);
    return *this;
}

}  // namespace ruxi::spare
