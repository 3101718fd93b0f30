#pragma once

#include <optional>

#include "engine/base/geometry.h"
#include "skeleton/variants/combination.h"

namespace ruxi::morphing {

// The largest width and the largest height among a role's characters: from its "wh.json", else
// from their thumbnails. Nothing when it has neither.
std::optional<Vec2> largestRoleSize(const Combination& role);

}  // namespace ruxi::morphing
