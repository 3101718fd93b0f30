#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/draw/sheet.h"
#include "skeleton/data/texture_atlas.h"

namespace ruxi {

// A region of an atlas, and its part of the page's texture.
struct AtlasFrame {
    AtlasRegion region;
    Picture picture;

    // From shares of the upright picture to shares of `picture`.
    Vec2 turned(Vec2 uv) const { return region.rotate ? Vec2{uv.y, 1 - uv.x} : uv; }
};
using AtlasFrames = std::map<std::string, AtlasFrame>;  // by the region's name

// Nothing when there is no such resource. Throws for a damaged one, or one whose page is missing.
std::optional<AtlasFrames> loadAtlasFrames(const std::string& path);

}  // namespace ruxi
