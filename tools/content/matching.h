#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// The motifs of content/matching.svg, numbered in its order: each as it is drawn and cut in stone, and both
// with a silhouette.
std::vector<Job> matchingJobs(const std::filesystem::path& contentDir,
                              const std::filesystem::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
