#pragma once

#include "engine/draw/texture.h"

namespace ruxi {

// A grey picture that lets its object (or group) show where it is white. It is
// centred on the object's origin at its own size; the fields shift and scale it
// in the object's units and may change at any time.
struct Mask {
    Ref<Texture> texture;
    double width = 0, height = 0;  // its recorded size
    double x = 0, y = 0;
    double xScale = 1, yScale = 1;
};

}  // namespace ruxi
