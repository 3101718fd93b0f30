#pragma once

#include "lib/game/camera.h"

namespace ruxi::spare {

// Lets fingers drag the world under a camera; the ways of several add up. An invisible handle of the target's
// size lies beside the target, at `position`; the camera follows it, and it moves against them. Its place
// stays within `bounds`. It is returned, and goes with the camera's view.
Ref<DisplayObject> makeDraggable(Camera& camera, const DisplayObject& target, std::optional<Bounds> bounds,
                                 Vec2 position);

}  // namespace ruxi::spare
