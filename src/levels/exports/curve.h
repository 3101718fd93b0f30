#pragma once

#include <span>

#include "levels/exports/records.h"

namespace ruxi::levels {

// The Bézier curve between two neighbouring points.
struct CurveSegment {
    CurveSegment(const CurvePoint& from, const CurvePoint& to)
        : start(from.place), control1(from.place + from.out), control2(to.place + to.in), end(to.place) {}

    Vec2 at(double share) const;
    double estimatedLength() const;

    Vec2 start, control1, control2, end;
};

// A point every `spacing` units along each segment, and the ends of all segments.
std::vector<Vec2> sampleCurve(std::span<const CurvePoint> curve, double spacing);

// A curve baked into points a fixed distance apart, to be travelled at an even speed.
class Curve {
  public:
    Curve(std::span<const CurvePoint> points, double bakeInterval);

    const std::vector<Vec2>& bakedPoints() const { return baked_; }
    double getBakedLength() const { return length_; }
    bool isClosed() const;  // its last point lies on its first
    // The point at a distance from the start, held at both ends. Nothing without points.
    std::optional<Vec2> interpolateBaked(double offset, bool isCubic) const;

  private:
    void bake(const CurveSegment& segment);

    double interval_;
    std::vector<Vec2> baked_;
    double length_ = 0;
};

}  // namespace ruxi::levels
