#pragma once

#include <vector>

#include "engine/display/object.h"

namespace ruxi::physic_helper {

// Whether a point of the screen lies on an object's body: rays from all four sides
// of the object meet the body on their way to it.
bool isOnBody(Vec2 point, const DisplayObject& object);
// The objects whose bodies lie under a point, given in the frame of the bodies.
std::vector<Ref<DisplayObject>> queryRegion(Vec2 point);

}  // namespace ruxi::physic_helper
