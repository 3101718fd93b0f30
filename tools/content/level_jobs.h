#pragma once

#include <memory>

#include "drawing.h"
#include "job.h"

namespace content {

// content/levels/: each SVG is a kit and becomes a sheet of the road, each JSON file a section of it, and
// those of trials/ become documents for developers.
std::vector<Job> levelJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir,
                           const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
