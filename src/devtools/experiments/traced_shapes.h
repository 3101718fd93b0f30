#pragma once

#include "devtools/test_base.h"
#include "strokes/canvas/grid_canvas.h"

namespace ruxi::devtools {

// Paint a shape: the button marks the cells of its rim, and tells how long finding them took.
class TestGridOutline : public TestBase {
  public:
    TestGridOutline() : TestBase("TestGridOutline") {}

  private:
    void init(const std::any& params) override;
    void forgetCells();
    void measure();

    Ref<GridCanvas> canvas_;
};

// The corners of the polygon that is traced from a picture. Prints whether a finger is inside.
class TestPolygon : public TestBase {
  public:
    TestPolygon() : TestBase("TestPolygon") {}

  private:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
