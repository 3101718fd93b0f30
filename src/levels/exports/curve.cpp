/*
 * Turns Bézier curves into points along them. sampleCurve walks each segment in small steps and
 * measures its spacing along the way. Curve instead bakes points a fixed straight-line distance
 * apart when it is constructed, so interpolateBaked can find the right stretch from a travelled
 * distance by a division, without a search.
 */
#include "levels/exports/curve.h"

#include "engine/geometry/curve.h"

namespace ruxi::levels {

namespace {

constexpr double bakeStep = 0.1;
constexpr int halvings = 10;
constexpr double samePlace = 1e-3;

Vec2 catmullRom(Vec2 before, Vec2 from, Vec2 to, Vec2 after, double share) {
    return cubicPoint(from, from + (to - before) * (1.0 / 6), to - (after - from) * (1.0 / 6), to, share);
}

}  // namespace

Vec2 CurveSegment::at(double share) const {
    return cubicPoint(start, control1, control2, end, share);
}

double CurveSegment::estimatedLength() const {
    return distance(start, end) +
           (distance(start, control1) + distance(control1, control2) + distance(control2, end)) / 2;
}

std::vector<Vec2> sampleCurve(std::span<const CurvePoint> curve, double spacing) {
    if (curve.empty()) return {};
    std::vector<Vec2> samples{curve[0].place};
    for (std::size_t i = 1; i < curve.size(); ++i) {
        const CurveSegment segment(curve[i - 1], curve[i]);
        const int steps = static_cast<int>(std::ceil(segment.estimatedLength()));
        Vec2 previous = segment.start;
        double walked = 0;
        // The last step is left out because the exact end is added below. A segment without length
        // has 0 steps and adds just its end.
        for (int step = 1; step < steps; ++step) {
            const Vec2 point = segment.at(static_cast<double>(step) / steps);
            const double stride = distance(previous, point);
            // Needs a `spacing` above 0, or the loop never ends. With a spacing of 10, a walk of
            // 10.4 puts the sample 0.4 back from `point`.
            for (walked += stride; walked >= spacing;) {
                walked -= spacing;
                samples.push_back(point + (previous - point) * (walked / stride));
            }
            previous = point;
        }
        samples.push_back(segment.end);
    }
    return samples;
}

Curve::Curve(std::span<const CurvePoint> points, double bakeInterval) : interval_(bakeInterval) {
    if (points.empty()) return;
    baked_.push_back(points[0].place);
    if (points.size() == 1) return;
    for (std::size_t i = 1; i < points.size(); ++i) bake({points[i - 1], points[i]});
    // Each stretch counts as one interval, and just the last is measured. At interval 5, a
    // straight 12 bakes 0, 5 and 10, so the length is 2 * 5 + 2.
    length_ = (baked_.size() - 1) * interval_ + distance(baked_.back(), points.back().place);
    baked_.push_back(points.back().place);
}

// Measures from the last baked point, which may lie on an earlier segment, so the even distance
// carries on across the joints.
void Curve::bake(const CurveSegment& segment) {
    const auto isBeyond = [&](Vec2 point) { return distance(baked_.back(), point) > interval_; };
    for (double share = 0; share < 1;) {
        double low = share, high = std::min(share + bakeStep, 1.0);
        if (!isBeyond(segment.at(high))) {
            share = high;
            continue;
        }
        Vec2 point;
        // Ten halvings narrow a step of 0.1 to about 0.0001 of the segment.
        for (int i = 0; i < halvings; ++i) {
            const double middle = (low + high) / 2;
            point = segment.at(middle);
            (isBeyond(point) ? high : low) = middle;
        }
        baked_.push_back(point);
        // Just before the segment's end, rounding leaves no middle to go on from.
        share = (low + high) / 2 > share ? (low + high) / 2 : 1;
    }
}

bool Curve::isClosed() const {
    return baked_.size() > 1 && distance(baked_.front(), baked_.back()) < samePlace;
}

std::optional<Vec2> Curve::interpolateBaked(double offset, bool isCubic) const {
    if (baked_.empty()) return {};
    if (offset >= length_) return baked_.back();
    // Written this way round, the test sends NaN to the first point too.
    if (!(offset > 0)) return baked_.front();
    const std::size_t last = baked_.size() - 1, stretch = static_cast<std::size_t>(offset / interval_);
    if (stretch >= last) return baked_.back();
    const double start = stretch * interval_;
    // The last stretch may be shorter than the interval. At interval 5 and length 12, an offset of
    // 11 gives (11 - 10) / (12 - 10) = 0.5.
    const double share = (offset - start) / (stretch + 1 == last ? length_ - start : interval_);
    const Vec2 from = baked_[stretch], to = baked_[stretch + 1];
    if (!isCubic) return from + (to - from) * share;
    return catmullRom(baked_[stretch > 0 ? stretch - 1 : 0], from, to, baked_[std::min(stretch + 2, last)],
                      share);
}

}  // namespace ruxi::levels
