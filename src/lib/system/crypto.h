#pragma once

#include <optional>
#include <string>

#include "engine/files/folders.h"

namespace ruxi {

// The digest that signs a drawing's file: MD5 of the settings' digest prefix and
// all bytes of the file. Nothing when it cannot be read.
std::optional<std::string> calculateMD5(const std::string& name, Folder folder = Folder::documents);

}  // namespace ruxi
