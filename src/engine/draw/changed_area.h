#pragma once

#include <optional>

#include "engine/draw/draw_list.h"

namespace ruxi {

// Where two pictures may differ, in pixels. Nothing when they are the same.
std::optional<Bounds> changedArea(const DrawList& before, const DrawList& now);

}  // namespace ruxi
