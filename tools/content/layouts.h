#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// Screens made of layers: content/layouts/<name>.svg is the screen, <name>.json the tree of its nodes.
std::vector<Job> layoutJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir,
                            const std::shared_ptr<const HouseStyle>& style);

// A finished layout as the program shows it; empty places are outlined.
Picture layoutScreen(const std::filesystem::path& layoutJson);

}  // namespace content
