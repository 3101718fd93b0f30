#pragma once

#include <memory>

#include "engine/display/object.h"

namespace ruxi {

// Makes an object swallow every touch that reaches it: shields of popups, masks
// over a page. Who already holds such a touch hears that it is cancelled.
ListenerId blockTouches(DisplayObject& object);

// While somebody holds the answer no touch reaches anything on the stage. Let a
// callback hold it, and the cover goes with the callback, whether that was called
// or cancelled.
std::shared_ptr<void> coverScreen();

}  // namespace ruxi
