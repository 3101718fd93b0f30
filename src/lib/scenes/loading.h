#pragma once

#include "engine/display/group.h"
#include "lib/system/callback.h"

namespace ruxi {

// The overlay that hides a change of screens: the old screen starts it, the new
// one ends it.
namespace loading {

// Covers everything, and goes on with `onReady` half a second later. While the
// overlay is shown, until the end of its fading, nothing happens.
void start(Callback<> onReady = {});
// Lets the screen appear, and goes on with `done`: at once without an overlay.
void destroy(Callback<> done = {});
bool isShown();

}  // namespace loading

// A spinner over a screen that works on something for a moment.
namespace loading_sprite {

void show(Group& parent = stage());
void hide();

}  // namespace loading_sprite

}  // namespace ruxi
