#pragma once

#include <filesystem>
#include <vector>

#include "job.h"

namespace content {

// One job for every sound in content/sounds/sounds.json. Each renders its
// recipe, writes the file below assets/audios/ and checks what it wrote.
std::vector<Job> soundJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir);

}  // namespace content
