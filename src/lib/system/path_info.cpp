/*
 * Works on the text of paths alone: pathinfo() finds two cutting points, and isBareName() refuses
 * whatever has a slash.
 */
#include "lib/system/path_info.h"

#include <algorithm>

#include "engine/files/folders.h"

namespace ruxi {

PathInfo pathinfo(std::string_view path) {
    const std::size_t start = path.rfind('/') + 1;  // 0 without a slash
    // The search begins behind the last slash, so dots in folder names do not count:
    // "a.b/c.tar.gz" gives "a.b/", "c" and ".tar.gz".
    const std::size_t dot = std::min(path.find('.', start), path.size());
    return {std::string(path.substr(0, start)), std::string(path.substr(start)),
            std::string(path.substr(start, dot - start)), std::string(path.substr(dot))};
}

bool isBareName(std::string_view name) {
    return !name.empty() && name != "." && name.find('/') == std::string_view::npos && isSafeName(name);
}

}  // namespace ruxi
