#pragma once

#include <string>
#include <vector>

#include "engine/display/object.h"
#include "engine/physics/fixture.h"

namespace ruxi::mini_game {

// Triangles of one material that fill the outline of a picture, centred on an object.
std::vector<physics::Fixture> traceFixtures(const std::string& picture, const Ref<DisplayObject>& object,
                                            const physics::Fixture& material);

}  // namespace ruxi::mini_game
