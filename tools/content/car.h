#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// What content/car/ holds for the car page: wheels with their icons and masks, components, courses and
// animated stickers. Each is drawn once; all its pictures are derived from that drawing.
std::vector<Job> carJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir,
                         const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
