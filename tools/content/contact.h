#pragma once

#include <filesystem>
#include <vector>

#include "job.h"

namespace content {

// One sheet for each job that makes pictures: every picture at natural size (at most 240 units), named, on
// house paper; buttons also at 80, tinted pictures in three colours, tiles repeated, layouts as a whole
// screen.
void writeContactSheets(const std::vector<Job>& jobs, const std::filesystem::path& folder);

}  // namespace content
