#pragma once

#include <filesystem>
#include <string>

namespace content {

// A sheet with the puppet at rest, and a strip of poses for each of its animations, posed by the program's
// own skeletons. `made` is its folder in the resources.
void writePuppetSheet(const std::string& title, const std::filesystem::path& made,
                      const std::filesystem::path& file);

}  // namespace content
