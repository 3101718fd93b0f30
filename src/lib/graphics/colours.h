#pragma once

#include <string>

#include "engine/base/colour.h"

namespace ruxi {

// Opaque, from channels of 0 to 255. Throws for any other value.
Colour fromRGB(double red, double green, double blue);
// Eight lower-case digits, as Colour::fromHex() reads them.
std::string toHex(const Colour& colour);
// Opaque.
Colour randomColour();

}  // namespace ruxi
