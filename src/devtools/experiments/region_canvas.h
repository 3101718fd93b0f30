#pragma once

#include "devtools/test_base.h"
#include "strokes/canvas/base_canvas.h"
#include "strokes/shapes/poly.h"

namespace ruxi::devtools {

// Keeps only the dabs whose centres lie in a region, given in the canvas's own units.
class RegionCanvas : public BaseCanvas {
  public:
    RegionCanvas(CanvasOptions options, Poly region)
        : BaseCanvas(std::move(options)), region_(std::move(region)) {}

  private:
    void build() override;
    void pressFinger(Finger& finger, const BaseBrush& brush) override;
    void moveFinger(Finger& finger, Vec2 place) override;
    void stamp(StampBatch batch);

    Poly region_;
    SmoothLine line_;
    std::vector<Vec2> inside_;  // a lone place waits here for a second one
    bool hasStamped_ = false;
};

class TestRegionCanvas : public TestBase {
  public:
    TestRegionCanvas() : TestBase("TestCanvas") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
