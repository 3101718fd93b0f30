#pragma once

#include "engine/display/shape.h"

namespace ruxi {

// The layers that are there for the whole run, back to front. Whatever is made
// on the bare stage lies above them.

// Behind everything.
Rect& defaultBackground();
// Holds the screens; what must outlive or cover a screen is put in here.
Group& globalContainer();

}  // namespace ruxi
