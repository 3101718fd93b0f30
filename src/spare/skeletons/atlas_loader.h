#pragma once

#include <optional>
#include <string>

#include "skeleton/view/skeleton_display.h"

namespace ruxi::spare {

// Shows each part as its region of an atlas, in place of a picture file of its own. A part that
// has no region is left unfilled. Nothing, and a line in the log, when the atlas is missing; a
// damaged one throws.
std::optional<PartFactory> loadAtlasParts(const std::string& atlasName, std::string folder = "");

}  // namespace ruxi::spare
