#pragma once

#include <array>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::physics::liquid {

inline Bounds widened(const Bounds& box, double margin) {
    return {box.xMin - margin, box.yMin - margin, box.xMax + margin, box.yMax + margin};
}

// How a point lies to the surface of a shape.
struct Gap {
    double distance;  // negative inside
    Vec2 normal;      // outwards
};

// A convex shape: a circle has one corner, an edge two. Corners run clockwise on the screen.
class Convex {
  public:
    static constexpr int mostCorners = 8;

    Convex(const Vec2* corners, int count, double radius = 0);
    static Convex box(const Bounds& box);

    Gap gapTo(Vec2 point) const;
    const Bounds& bounds() const { return bounds_; }

  private:
    Gap gapToSide(int side, Vec2 point) const;

    std::array<Vec2, mostCorners> corners_, normals_;
    int count_;
    double radius_;
    Bounds bounds_;
};

// A rigid body as the solver sees it for one step. The solver changes its velocity and spin.
struct Solid {
    std::vector<Convex> shapes;  // where they are when the step begins
    Vec2 centre;                 // of mass
    Vec2 velocity;
    double spin = 0;    // radians a second
    Vec2 acceleration;  // from all but the liquid
    // Masses count in drops. With 0 the liquid can't move or turn it.
    double inverseMass = 0, inverseInertia = 0;
    // Holds back only a low head of water; the rest passes beside it. In a flat world a car would otherwise
    // seal the pool like a piston and push all of it out.
    bool isNarrow = false;
    bool isWet = false;  // a drop was within reach
};

}  // namespace ruxi::physics::liquid
