#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// One picture on a page, in pixels.
struct AtlasRegion {
    std::string name;
    bool rotate = false;  // it lies on the page turned a quarter counter-clockwise
    Vec2 xy;
    Vec2 size;                     // upright
    std::vector<int> splits, pad;  // four numbers each, or none
    Vec2 orig, offset;             // the size before empty borders were cut off; what went left and below
    int index = -1;
};

struct AtlasPage {
    std::string name;  // of its picture file, which lies beside the atlas
    std::optional<Vec2> size;
    std::string format, minFilter, magFilter, wrap;
    std::vector<AtlasRegion> regions;
};

// Reads the text of a texture atlas. Throws a ProgramError that names the damaged line.
std::vector<AtlasPage> readAtlas(std::string_view text);

}  // namespace ruxi
