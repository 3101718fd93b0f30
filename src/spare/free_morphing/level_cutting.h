#pragma once

#include "levels/runtime/interfaces.h"

namespace ruxi::spare {

// For hosts of levels: the cut scene over the whole screen, with a button to give up and one that hands on a
// picture of what was cut out. Nothing for a role that can't be cut out.
Ref<levels::CuttingScene> newCuttingScene(levels::LevelContext& ctx, const levels::CuttingOptions& options);

}  // namespace ruxi::spare
