#pragma once

#include <array>
#include <optional>
#include <span>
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

    // From resource files: see outlines.h.
    static Poly createByImage(const std::string& path, double coarseness, Ref<DisplayObject> target,
                              double scale = 1);
    static Poly createBySprite(const std::string& name, double coarseness, Ref<DisplayObject> target,
                               double scale = 1);
    static Poly createByPSD(const std::string& path, Ref<DisplayObject> target, double scale = 1);
    static std::vector<Poly> createOffset(const std::string& path, const Ref<DisplayObject>& target,
                                          double scale = 1);
    // Boxes: about the target's origin, as large as a picture or as given, or anywhere.
    static Poly createByBox(const std::string& path, Ref<DisplayObject> target, double scale = 1);
    static Poly createByWH(double width, double height, Ref<DisplayObject> target, double scale = 1);
    static Poly createByRect(Vec2 centre, double width, double height, Ref<DisplayObject> target);
    static Poly createByBounds(const Bounds& bounds, Vec2 shift, Ref<DisplayObject> target);

    void attachTo(Ref<DisplayObject> target) { target_ = std::move(target); }
    const Ref<DisplayObject>& target() const { return target_; }
    // In the target's own frame.
    const SimplePolygon& polygon() const { return polygon_; }
    Bounds getBounds() const;

    bool contains(Vec2 point) const;
    // Whether all corners of the other lie in here; whether more than nine in ten of this one's
    // lie in any of the others. The corners are scaled first.
    bool containsPolygon(const Poly& other, double scale = 1) const;
    bool containsByPolygons(std::span<const Poly> others, double scale = 1) const;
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
