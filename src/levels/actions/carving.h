#pragma once

#include "levels/destruction/terrain.h"
#include "levels/runtime/level_context.h"

namespace ruxi::levels {

// Where there is ground at the cutter's centre, carves every prepared terrain that the cutter meets, those
// of sub-levels too, and shows the hole. Returns whether there was ground.
bool carveTerrain(const LevelContext& ctx, const Cutter& cutter);

}  // namespace ruxi::levels
