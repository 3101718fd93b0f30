/*
 * Turns the vertices of a path into cubic curves laid end to end, and finds the point and
 * direction at a distance along them. The constructor stores the running distance at which each
 * curve starts and ends. A lookup first picks the curve by those ends, then turns the distance
 * into a share of that curve from 0 to 1, by its measured chords or evenly when it has none.
 */
#include "skeleton/pose/path_ruler.h"

#include <algorithm>
#include <cmath>

namespace ruxi {

namespace {

constexpr int chordCount = 32;

}  // namespace

PathRuler::PathRuler(const PathAttachment& path, const std::vector<Vec2>& vertices) : isClosed_(path.closed) {
    // Three vertices make a point: the handle before it, the point, the handle after it. Twelve
    // vertices are four points, so four curves when closed and three when open.
    const int points = static_cast<int>(vertices.size()) / 3;
    const int count = isClosed_ ? points : points - 1;
    double reached = 0;
    for (int i = 0; i < count; ++i) {
        const int next = (i + 1) % points;
        Curve curve{vertices[i * 3 + 1], vertices[i * 3 + 2], vertices[next * 3], vertices[next * 3 + 1],
                    reached};
        if (path.constantSpeed) {
            curve.chords = {reached};
            for (int chord = 1; chord <= chordCount; ++chord) {
                reached +=
                    distance(curve.at((chord - 1.0) / chordCount), curve.at(double(chord) / chordCount));
                curve.chords.push_back(reached);
            }
        } else if (i < static_cast<int>(path.lengths.size())) {
            // Ends must not fall from curve to curve, since at() searches them as a sorted list.
            reached = std::max(reached, path.lengths[i]);
        }
        curve.end = reached;
        curves_.push_back(std::move(curve));
    }
}

PathRuler::Place PathRuler::at(double distance) const {
    // With a length of 100, -30 becomes 70 and 230 becomes 30. Callers ask isEmpty() first, as the
    // lines below need a curve.
    if (isClosed_ && length() > 0) distance -= std::floor(distance / length()) * length();
    if (distance < 0 || distance > length()) {
        Place edge = distance < 0 ? curves_.front().place(0) : curves_.back().place(1);
        const double beyond = distance < 0 ? distance : distance - length();
        if (const double size = edge.direction.length(); size > 0)
            edge.point = edge.point + edge.direction * (beyond / size);
        return edge;
    }
    const auto curve = std::ranges::lower_bound(curves_, distance, {}, &Curve::end);
    const Curve& found = curve == curves_.end() ? curves_.back() : *curve;
    return found.place(found.shareAt(distance));
}

Vec2 PathRuler::Curve::at(double share) const {
    const double rest = 1 - share;
    return from * (rest * rest * rest) + leave * (3 * rest * rest * share) +
           arrive * (3 * rest * share * share) + to * (share * share * share);
}

PathRuler::Place PathRuler::Curve::place(double share) const {
    // Measured, since a handle that lies on its point has no direction of its own.
    constexpr double step = 0.001;
    return {at(share), at(std::min(share + step, 1.0)) - at(std::max(share - step, 0.0))};
}

double PathRuler::Curve::shareAt(double distance) const {
    if (end <= start) return 0;
    if (chords.empty()) return (distance - start) / (end - start);
    const auto after =
        std::clamp(std::ranges::upper_bound(chords, distance), chords.begin() + 1, chords.end() - 1);
    const double chord = *after - *(after - 1);
    const double within = chord > 0 ? (distance - *(after - 1)) / chord : 0;
    // Halfway along the ninth chord this is 8.5 / 32, about 0.27.
    return (static_cast<double>(after - 1 - chords.begin()) + within) / chordCount;
}

}  // namespace ruxi
