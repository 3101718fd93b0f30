#pragma once

#include <optional>
#include <span>

#include "engine/display/mesh.h"

namespace ruxi {

// A flat band along the points of a line, with a soft edge on both sides. It is made piece by piece: each
// piece starts from the last edge of the one before, so joins are closed but not mitred.
class LineStrip {
  public:
    double overDraw = 3;  // the width of the soft edge, at most half that of the band

    // The piece along these points, placed at them, in no group. Nothing when they all lie at one place.
    Ref<Mesh> extend(std::span<const Vec2> points, double halfWidth, const Colour& colour);
    // The next piece begins a new line.
    void end() { lastEdge_.reset(); }

  private:
    // Across the band: its two sides, and the outsides of their soft edges.
    struct Edge {
        Vec2 left, right, outerLeft, outerRight;
    };
    std::optional<Edge> lastEdge_;
};

}  // namespace ruxi
