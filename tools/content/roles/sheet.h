#pragma once

#include <functional>

#include "../compile.h"
#include "figure.h"

namespace content {

// A character or mixture as the program shows it, from the pictures of its attachments.
Picture assemble(const std::vector<Placement>& placements,
                 const std::function<const Picture&(const std::string& attachment)>& picture);

std::vector<Figure> allFigures(const Role& role, const HouseStyle& style);

// One sheet for each role: the characters that have a job with their lessons, large when they are few, and
// twelve random mixtures with them.
void writeRoleSheets(const Options& options, const std::vector<Job>& jobs);

}  // namespace content
