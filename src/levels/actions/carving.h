#pragma once

#include "levels/destruction/terrain.h"
#include "levels/runtime/level_context.h"

namespace ruxi::levels {

// Carves every prepared terrain of a context that has ground at the cutter's centre, and shows the holes.
// Returns whether there was one.
bool carveTerrain(const LevelContext& ctx, const Cutter& cutter);

}  // namespace ruxi::levels
