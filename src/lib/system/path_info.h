#pragma once

#include <string>
#include <string_view>

namespace ruxi {

// The parts of a path: "assets/images/logo.png" has the folder "assets/images/",
// the file name "logo.png", the base name "logo" and the extension ".png". A file
// name is cut at its first dot.
struct PathInfo {
    std::string dirname, filename, basename, extname;
};
PathInfo pathinfo(std::string_view path);

// Whether a name from outside stays in the folder that it is joined to.
bool isBareName(std::string_view name);

}  // namespace ruxi
