#pragma once

#include <string>

#include "engine/device/viewport.h"
#include "lib/scenes/scene_info.h"

namespace ruxi::connect {

// After a yes: takes this device from whatever it shows to the screen of a mode, behind the
// loading overlay and by way of the old screen's onConnect(). What the other device sends is
// held until the new screen releases it. The device is disconnected if that takes more than two and a half
// minutes, or the old screen cannot keep what the child made there: then it stays.
// The new screen gets the layout whose size the other device was told, whatever the window's shape is by
// then.
void handOver(const std::string& deviceId, SceneDescription screen, const Viewport& layout);

}  // namespace ruxi::connect
