#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/object.h"
#include "engine/geometry/polygon.h"

namespace ruxi {

// A closed figure that belongs to a display object: it moves, turns and grows
// with it. Points that are asked about are content coordinates.
class Poly {
  public:
    // Throws when the points make no figure: fewer than three corners, or edges
    // that cross.
    Poly(std::vector<Vec2> points, Ref<DisplayObject> target);

    // The outline of a resource picture's opaque area, centred, in the units of
    // its recorded size; details up to `coarseness` may be lost. A picture
    // without one gives its box. Throws when there is no such picture.
    static Poly createByImage(const std::string& path, double coarseness, Ref<DisplayObject> target,
                              double scale = 1);
    // A box about the target's origin.
    static Poly createByWH(double width, double height, Ref<DisplayObject> target, double scale = 1);
    static Poly createByBounds(const Bounds& bounds, Vec2 shift, Ref<DisplayObject> target);

    void attachTo(Ref<DisplayObject> target) { target_ = std::move(target); }
    // In the target's own frame.
    const SimplePolygon& polygon() const { return polygon_; }
    Bounds getBounds() const;

    bool contains(Vec2 point) const;
    // Where a line first meets an edge, in the order of the edges, in the
    // target's own frame.
    std::optional<Meeting> findIntersection(Vec2 from, Vec2 to) const;
    // Three corners each, in the frame of another object: a physics body is made
    // of them.
    std::vector<std::array<Vec2, 3>> toTriangles(const DisplayObject& space) const;

  private:
    SimplePolygon polygon_;
    Ref<DisplayObject> target_;
};

}  // namespace ruxi
