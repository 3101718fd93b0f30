#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/files/folders.h"

namespace ruxi {

// The digest that signs some bytes, under the settings' digest prefix.
std::string digestOf(std::string_view bytes, std::string_view prefix);

// The digest that signs a drawing's file: MD5 of the settings' digest prefix and
// all bytes of the file. Nothing when it cannot be read.
std::optional<std::string> calculateMD5(const std::string& name, Folder folder = Folder::documents);

}  // namespace ruxi
