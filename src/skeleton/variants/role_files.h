#pragma once

#include <optional>
#include <string>

#include "engine/files/json.h"

namespace ruxi {

// "assets/spine/shape/animal" for "animal".
std::string roleFolder(const std::string& typeName);
// The skeleton of a role by its name; a path that ends in "json" is one already.
std::string jsonFileOf(const std::string& nameOrJsonPath);
// The folder above that of a skeleton file, with its "/": "assets/spine/shape/animal/".
std::string roleFolderOf(const std::string& jsonFile);

// The export of the drawing that a skeleton was made from: "psd-2.json" beside
// "skeleton-2.json", "psd.json" for mixed ones. Nothing when there is none.
std::optional<Json> loadPsd(const std::string& jsonFile);

}  // namespace ruxi
