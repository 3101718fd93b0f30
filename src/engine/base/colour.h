#pragma once

#include <string_view>

namespace ruxi {

// Red, green, blue and alpha from 0 to 1, not premultiplied.
struct Colour {
    double r = 1;
    double g = 1;
    double b = 1;
    double a = 1;

    // Up to eight hex digits RRGGBBAA; "#" and blanks are ignored, missing
    // digits read as F: "#abc" is (171, 207, 255, 255).
    static Colour fromHex(std::string_view text);

    bool operator==(const Colour&) const = default;
};

}  // namespace ruxi
