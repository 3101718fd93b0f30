#pragma once

#include <string_view>

#include "engine/base/colour.h"
#include "engine/display/group.h"

namespace ruxi {

// A picture in place of an emoji on a button, so that it looks the same on every
// machine and matches the artwork.
struct Sign {
    Colour disc;           // what it lies on
    void (*draw)(Group&);  // within 50 units of the group's origin
};

// The sign for ❌ ✔️ 🧒 👨‍🏫 👍 👎; nothing for any other text.
const Sign* findSign(std::string_view label);

}  // namespace ruxi
