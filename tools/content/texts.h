#pragma once

#include "job.h"

namespace content {

// Everything below texts/ goes into the resource folder as it is, under the same path.
std::vector<Job> textJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir);

}  // namespace content
