#pragma once

#include "devtools/test_base.h"
#include "engine/display/mesh.h"

namespace ruxi::devtools {

// A line as one mesh with square caps. A vertex's texture coordinates are its offset from the nearer end in
// half widths, from which the effect makes round ends and a soft edge. Nothing for a line of length 0.
Ref<Mesh> drawLine(Group& group, Vec2 start, Vec2 end, double width);

class TestDrawSmoothLine : public TestBase {
  public:
    TestDrawSmoothLine() : TestBase("TestDrawSmoothLine") {}

  private:
    void init(const std::any&) override;
    // Labels vertices with their texture coordinates.
    void debugDraw(std::span<const MeshVertex> vertices);
    bool touch(TouchEvent& event);

    std::optional<Vec2> finger_;
};

}  // namespace ruxi::devtools
