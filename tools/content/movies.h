#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "drawing.h"
#include "job.h"

namespace content {

// Movies of content/movies/, as Motion JPEG in assets/movies/. <name>.svg draws the layers, back to
// front, each framed where it rests; the first gives the movie its size. <name>.json tells how they sway:
//
//     {"seconds": 2, "layers": {"arm": {"about": [420, 600], "turn": 20, "move": [0, 8], "rounds": 2}}}
//
// A layer swings that far to both sides, `rounds` times, so every movie loops without a jump.
std::vector<Job> movieJobs(const std::filesystem::path& contentDir, const std::filesystem::path& resourceDir,
                           const std::shared_ptr<const HouseStyle>& style);

}  // namespace content
