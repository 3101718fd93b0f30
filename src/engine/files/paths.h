#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/files/folders.h"

namespace ruxi {

// fullPath() and entryPath() for what is to be changed. The resource folder is
// read-only: naming it here throws a ProgramError.
std::optional<std::string> writablePath(std::string_view name, Folder folder);
std::optional<std::string> writableEntry(std::string_view name, Folder folder);

}  // namespace ruxi
