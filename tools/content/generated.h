#pragma once

#include <filesystem>
#include <vector>

#include "job.h"

namespace content {

// Papers, grids and brush tips: pictures made of noise and simple maths, from content/images/generated.json.
std::vector<Job> generatedJobs(const std::filesystem::path& contentDir,
                               const std::filesystem::path& resourceDir);

}  // namespace content
