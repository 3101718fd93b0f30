#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

namespace content {

struct ContactPicture {
    std::filesystem::path file;
    std::string name;
    std::set<std::string> marks;  // tint, tile, tile-x
};

// One sheet: every picture at natural size (at most 240 units), named, on house paper.
void writeContactSheet(const std::vector<ContactPicture>& pictures, const std::string& title,
                       const std::filesystem::path& file);

}  // namespace content
