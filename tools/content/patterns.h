#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// Patterned papers to fill parts with: each tile of content/patterns.svg in all colourings of patterns.json,
// as a large picture and as a thumbnail that shows one tile.
std::vector<Job> patternJobs(const std::filesystem::path& contentDir,
                             const std::filesystem::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
