#pragma once

#include "engine/physics/inner/simulation.h"

namespace ruxi::physics::detail {

// Gives a body those fixtures that make sense, and returns their mass. The
// library's own sum is not used: it aborts on small shapes far from the origin.
b2MassData addFixtures(BodyState& state, const BodyOptions& options, Scale scale);

}  // namespace ruxi::physics::detail
