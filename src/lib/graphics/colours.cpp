#include "lib/graphics/colours.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/random.h"

namespace ruxi {

Colour fromRGB(double red, double green, double blue) {
    for (const double value : {red, green, blue})
        if (!(value >= 0 && value <= 255))
            throw ProgramError("value " + std::to_string(value) + " is not in the range 0 - 255");
    return {red / 255, green / 255, blue / 255};
}

std::string toHex(const Colour& colour) {
    // A hair more, so that a channel which was read from digits gives the same ones.
    const auto byte = [](double channel) {
        return static_cast<unsigned char>(std::clamp(channel, 0.0, 1.0) * 255 + 1e-9);
    };
    char digits[9];
    std::snprintf(digits, sizeof digits, "%02x%02x%02x%02x", byte(colour.r), byte(colour.g), byte(colour.b),
                  byte(colour.a));
    return digits;
}

Colour randomColour() {
    return {random().share(), random().share(), random().share()};
}

}  // namespace ruxi
