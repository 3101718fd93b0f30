#pragma once

#include <memory>

#include "engine/display/object.h"

namespace ruxi {

// Makes an object swallow every touch that reaches it: shields of popups, masks
// over a page. An object that already holds such a touch gets a cancel.
ListenerId blockTouches(DisplayObject& object);

// While the result is held, no touch reaches anything on the stage; those that something
// holds there are cancelled. Let a callback hold it, and the cover goes with the callback, whether that was
// called or cancelled.
std::shared_ptr<void> coverScreen();

}  // namespace ruxi
