#pragma once

#include "engine/display/group.h"

namespace ruxi {

// Lies above the stage and everything on it: dialogs, toasts and overlays that
// nothing may cover.
Group& dialogLayer();

}  // namespace ruxi
