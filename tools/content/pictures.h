#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// Pictures of content/images/ and content/other/: each boxed group of an SVG becomes one file.
std::vector<Job> pictureJobs(const std::filesystem::path& contentDir,
                             const std::filesystem::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style);

// Faults of a group that only show when it is drawn: it sticks out of its frame, or a tile does not join.
// `free` names the sides on which it may stick out.
struct Sides {
    bool left = false, top = false, right = false, bottom = false;
};
std::vector<std::string> edgeFaults(const Drawing& drawing, const Group& group, const HouseStyle& style,
                                    const std::string& where, Sides free = {});

}  // namespace content
