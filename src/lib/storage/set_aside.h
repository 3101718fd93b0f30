#pragma once

#include <string>

#include "engine/files/file.h"

namespace ruxi {

// A free name under which to keep a damaged file: its own and ".bad", ".bad2", …
inline std::string asideName(const std::string& name, Folder folder = Folder::documents) {
    std::string aside = name + ".bad";
    for (int i = 2; fileExists(aside, folder); ++i) aside = name + ".bad" + std::to_string(i);
    return aside;
}

}  // namespace ruxi
