#pragma once

#include <filesystem>
#include <vector>

#include "job.h"
#include "picture.h"

namespace content {

// Papers, grids and brush tips: pictures made of noise and simple maths, from content/images/generated.json.
std::vector<Job> generatedJobs(const std::filesystem::path& contentDir,
                               const std::filesystem::path& resourceDir);

// A trial page: the finished tips drawn along curves as the program stamps them.
Picture strokesPage(const std::filesystem::path& brushFolder);

}  // namespace content
