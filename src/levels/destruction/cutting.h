#pragma once

#include <optional>
#include <vector>

#include "engine/display/mesh.h"

namespace ruxi::levels {

// The most cells of a grid: one that would have more gets larger cells.
inline constexpr int mostCells = 1024;

// An object's picture under a grid, in the object's own, unscaled frame.
struct Cutting {
    struct Cell {
        Vec2 centre;
        Bounds part;  // of the texture, as shares
    };
    Fill fill;  // shows the whole texture
    Colour tint;
    Vec2 cellSize;
    // From the top. A cell beside the object's outline is empty; a row of such is left out.
    std::vector<std::vector<std::optional<Cell>>> rows;
};

// Sprites are cut from their own picture, tracks and roles from a capture. `gridW` is the least width of a
// cell in the parent's frame; what is smaller than that is one cell.
Cutting cut(const Ref<DisplayObject>& object, double gridW);

}  // namespace ruxi::levels
