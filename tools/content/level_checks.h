#pragma once

#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace content {

// What the checks must know of a sprite, in the level's frame.
struct PlacedSprite {
    std::string name;
    int tag = 0;
    ruxi::Bounds bounds;  // where it is at the start, also on a path
    std::vector<std::vector<ruxi::Vec2>>
        ground;  // its solid outlines, if it is fixed and in the ground batch
};

// Throws unless a section joins any other: its ground is level at the common height near both ends, nothing
// sticks out beyond it, and the marks of start and goal stand where they belong.
void checkSection(const std::string& levelName, const std::vector<PlacedSprite>& sprites);

}  // namespace content
