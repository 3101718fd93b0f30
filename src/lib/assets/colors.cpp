/*
 * Holds both palettes in one array that is built on the first call and shared by reference
 * afterwards.
 */
#include "lib/assets/colors.h"

namespace ruxi {

const std::array<Palette, 2>& colors() {
    // Each palette has one entry picked at the start: "#181519" of 15 in the small one, "#8b8680"
    // of 24 in the large one. The near-white "#eee9ea" gets a grey marker in both, because the
    // default white one would hardly show around it.
    static const std::array<Palette, 2> palettes = {{
        {"1.png",
         {{"#e00031"},
          {"#ff7034"},
          {"#faae1e"},
          {"#ffd80b"},
          {"#037c47"},
          {"#6bbe61"},
          {"#0066cc"},
          {"#2ba3ec"},
          {"#6f2a83"},
          {"#feb2d9"},
          {"#8f5b2f"},
          {"#f5d2ba"},
          {.color = "#181519", .selected = true},
          {"#8b8680"},
          {.color = "#eee9ea", .selectedColor = "#9a9595"}}},
        {"2.png", {{"#e00031"}, {"#ee6a54"},
                   {"#ff7034"}, {"#f79349"},
                   {"#faae1e"}, {"#ffd80b"},
                   {"#fee58d"}, {"#037c47"},
                   {"#6bbe61"}, {"#0066cc"},
                   {"#2ba3ec"}, {"#a1c8e8"},
                   {"#6f2a83"}, {"#feb2d9"},
                   {"#f3c6ce"}, {"#8f5b2f"},
                   {"#cc996a"}, {"#e6c59f"},
                   {"#f5d2ba"}, {"#181519"},
                   {"#63616b"}, {.color = "#8b8680", .selected = true},
                   {"#b6b2c0"}, {.color = "#eee9ea", .selectedColor = "#9a9595"}}},
    }};
    return palettes;
}

}  // namespace ruxi
