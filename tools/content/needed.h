#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content {

// What the list in `needed` asks for in its finished stages and the resource folder does not hold: of roles,
// or of everything else.
std::vector<std::string> missingFiles(const std::filesystem::path& needed,
                                      const std::filesystem::path& resourceDir, bool ofRoles);

}  // namespace content
