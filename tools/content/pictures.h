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

std::string pictureName(const Group& group);  // "back.png"; an id may bring its own ".jpg"

// "eye-left", and "eye-left@2" for character 2.
std::string attachmentName(const std::string& bone, int number);

struct Sides {
    bool left = false, top = false, right = false, bottom = false;
};
// Faults of a group that only show when it is drawn: it sticks out of its frame on a side where it
// may not, a tile has a seam, or a traced picture is not one solid shape.
std::vector<std::string> edgeFaults(const Drawing& drawing, const Group& group, const HouseStyle& style,
                                    Sides free = {});

}  // namespace content
