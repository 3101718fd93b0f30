#pragma once

#include <functional>

#include "../compile.h"
#include "figure.h"

namespace content {

// A character or mixture as the program shows it, from the pictures of its attachments.
Picture assemble(const std::vector<Placement>& placements,
                 const std::function<const Picture&(const std::string& attachment)>& picture);

std::vector<Figure> allFigures(const Role& role, const HouseStyle& style);

// One sheet for each role that has a job: all its characters with their lessons, and twelve random mixtures.
void writeRoleSheets(const Options& options, const std::vector<Job>& jobs);

}  // namespace content
