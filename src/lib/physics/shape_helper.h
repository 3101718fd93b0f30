#pragma once

#include <span>
#include <vector>

#include "engine/physics/fixture.h"

// Bodies of any outline, as fixtures that are all like `material` but for their shape.
namespace ruxi::shape_helper {

// The triangles of a closed figure whose edges do not cross.
std::vector<physics::Fixture> triangulate(std::span<const Vec2> points,
                                          const physics::Fixture& material = {});
// `intensity` is the angle from one corner to the next, in radians.
std::vector<physics::Fixture> newEllipse(Vec2 centre, double width, double height,
                                         const physics::Fixture& material = {}, double intensity = 0.5);

}  // namespace ruxi::shape_helper
