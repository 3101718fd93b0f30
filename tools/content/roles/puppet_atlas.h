#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "../picture.h"

namespace content {

struct AtlasPicture {
    std::string name;
    Picture picture;
    bool isTurned = false;  // on the page, a quarter counter-clockwise
};

// Writes a texture atlas, and beside it its one page as a PNG of the same name.
void writeAtlas(const std::vector<AtlasPicture>& pictures, const std::filesystem::path& file);

}  // namespace content
