#pragma once

#include <array>
#include <string>
#include <vector>

namespace ruxi {

// One colour that a child can pick.
struct PaletteEntry {
    std::string color;                      // of the brush, and of the cell
    std::string selectedColor = "#ffffff";  // of the marker around the cell while it is picked
    bool selected = false;                  // picked when the picker opens
};

struct Palette {
    std::string filename;  // the picture of a cell, in the picker's folder "color/"
    std::vector<PaletteEntry> entries;
};

// The small palette and the large one.
const std::array<Palette, 2>& colors();

}  // namespace ruxi
