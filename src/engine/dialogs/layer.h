#pragma once

#include "engine/display/group.h"

namespace ruxi {

// Lies above the stage and everything on it: the engine's own dialogs and
// toasts, which nothing can cover.
Group& dialogLayer();

}  // namespace ruxi
