#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// An area of any number of parts, each of which may have holes.
class Region {
  public:
    using Ring = std::vector<Vec2>;  // the first point is not repeated
    using Part = std::vector<Ring>;  // the outer border, then the holes
    using Triangle = std::array<Vec2, 3>;

    Region() = default;
    // What lies inside any of these closed figures. They may overlap and cross themselves; those without
    // area, or with a number that is not finite, add nothing.
    static Region of(std::span<const Ring> figures);
    static Region of(const Ring& figure) { return of(std::span(&figure, 1)); }

    const std::vector<Part>& parts() const { return parts_; }
    bool isEmpty() const { return parts_.empty(); }
    bool contains(Vec2 point) const;
    Region minus(const Region& other) const;
    // They cover the area exactly once.
    std::vector<Triangle> triangles() const;

  private:
    explicit Region(std::vector<Part> parts) : parts_(std::move(parts)) {}

    std::vector<Part> parts_;
};

}  // namespace ruxi
