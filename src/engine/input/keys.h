#pragma once

#include "engine/device/events.h"

namespace ruxi {

// Delivers a key to an open alert, else to the key listeners. Returns whether it was handled.
bool sendKey(const KeyEvent& event);

}  // namespace ruxi
