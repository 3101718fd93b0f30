#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// Things to draw on. Each framed group of content/templates.svg becomes a layout of one layer, in the middle
// of the drawing area. They and the bodies of the role `photo` get the thumbnails that the picker shows.
std::vector<Job> templateJobs(const std::filesystem::path& contentDir,
                              const std::filesystem::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
