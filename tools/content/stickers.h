#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// The sticker sets of the drawing tray: each sticker at full size, and the row of small ones it is pulled
// from.
std::vector<Job> stickerJobs(const std::filesystem::path& contentDir,
                             const std::filesystem::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
