#pragma once

#include "devtools/test_base.h"
#include "strokes/canvas/base_canvas.h"
#include "strokes/line/line_strip.h"

namespace ruxi::devtools {

// Stamps upright squares of its brush densely along the curve under a finger, and draws lists of points in
// three further ways. Lists are in the canvas's own units.
class SplineCanvas : public BaseCanvas {
  public:
    using BaseCanvas::BaseCanvas;

    void drawMeshPoints(std::span<const Vec2> points);
    // A ribbon, twice as wide as the brush. It goes on from the last one until a finger is lifted.
    void drawMesh(std::span<const Vec2> points);
    // A soft disc at each point.
    void drawCurvePoints(std::span<const Vec2> points);
    // Discs along a closed curve through the points.
    void drawCurve(std::span<const Vec2> points, double tension = 1.0 / 3);
    // One disc, at a place in content coordinates.
    void drawDisc(Vec2 place) { drawCurvePoints(std::vector{toCanvas(place)}); }
    void clear() override;

  private:
    void build() override;
    void pressFinger(Finger& finger, const BaseBrush& brush) override;
    void moveFinger(Finger& finger, Vec2 place) override;
    std::vector<Vec2> calculateSmoothLinePoints();
    double step() { return 0.02 * brush().dabSize(); }

    std::vector<Vec2> points_;
    LineStrip ribbon_;
};

class TestSplineCanvas : public TestBase {
  public:
    TestSplineCanvas() : TestBase("SplineCanvas") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
