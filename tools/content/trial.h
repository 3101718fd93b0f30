#pragma once

#include <filesystem>

#include "picture.h"

namespace content {

// A page drawn with the finished brush tips, stamped as the program does: lines of every width, and a small
// picture that is outlined and coloured in.
Picture trialPage(const std::filesystem::path& imageFolder);

}  // namespace content
