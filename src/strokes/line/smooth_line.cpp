#include "strokes/line/smooth_line.h"

#include <algorithm>

namespace ruxi {

namespace {

// How finely a curve is searched for places, in units.
constexpr double searchStep = 1;
// No finger moves this far at once: a damaged recording may.
constexpr double mostSteps = 8192;

Vec2 middle(Vec2 a, Vec2 b) {
    return {(a.x + b.x) / 2, (a.y + b.y) / 2};
}

// Quicker than hypot, which minds numbers that no canvas has.
double length(Vec2 way) {
    return std::sqrt(dot(way, way));
}

}  // namespace

std::vector<Vec2> SmoothLine::takeSamples(double distance) {
    if (points_.size() < 3) return {};
    std::vector<Vec2> samples;
    const double farEnough = distance * distance;
    const double step = distance < searchStep ? 0.75 * distance : searchStep;
    for (std::size_t i = 2; i < points_.size(); ++i) {
        const Vec2 control = points_[i - 1];
        const Vec2 start = middle(points_[i - 2], control), end = middle(control, points_[i]);
        const double steps = std::clamp(std::floor(length(end - start) / step), 1.0, mostSteps);
        // start + t (first + t second) is the quadratic curve.
        const Vec2 first = (control - start) * 2, second = start - control * 2 + end;
        const double longest = 2 * std::max(length(control - start), length(end - control)) / steps;
        // After a sample no step nearer than this can be far enough.
        const double ahead = std::max(1.0, std::floor(distance / longest));
        for (double k = 0; k < steps;) {
            const double t = k / steps;
            const Vec2 place = start + (first + second * t) * t, way = place - last_;
            const bool isFirst = samples.empty() && waiting_.empty();
            if (!isFirst && dot(way, way) < farEnough) {
                ++k;
                continue;
            }
            if (samples.empty()) {
                samples.reserve(2 + static_cast<std::size_t>(steps * step / distance));
                samples.insert(samples.end(), waiting_.begin(), waiting_.end());
                waiting_.clear();
            }
            samples.push_back(place);
            last_ = place;
            k += ahead;
        }
    }
    points_.erase(points_.begin(), points_.end() - 2);
    if (samples.size() == 1) {
        waiting_ = std::move(samples);
        return {};
    }
    return samples;
}

}  // namespace ruxi
