#pragma once

#include <optional>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::spare {

// A Bézier curve of any degree. Flat lists hold x1, y1, x2, y2 …; a parameter t outside 0 to 1 throws.
class Bezier {
  public:
    // An odd last number is ignored.
    explicit Bezier(const std::vector<double>& flat);

    std::vector<Vec2> controlPoints;

    int degree() const { return static_cast<int>(controlPoints.size()) - 1; }
    // The control points from `first` to `last`, both included, as a flat list.
    std::vector<double> controlPolygon(int first = 0, std::optional<int> last = {}) const;
    Vec2 eval(double t) const;
    Bezier derivation() const;
    // The control polygon after subdividing `n` times in the middle, as a flat list.
    std::vector<double> polygon(int n = 3) const;
    // Always throws: a curve is drawn by whoever takes its points.
    [[noreturn]] void draw() const;

    void translate(double dx, double dy);
    // One more control point for the same curve.
    void degreeUp();
    // Takes the control points of both halves, the split point twice. They make one curve of twice as
    // many points, not two curves.
    Bezier& subdivide(double t = 0.5);

  private:
    std::vector<Vec2> splitAt(double t) const;
};

}  // namespace ruxi::spare
