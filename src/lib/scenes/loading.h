#pragma once

#include "engine/display/group.h"
#include "lib/system/callback.h"

namespace ruxi {

// The overlay that hides a change of screens: the old screen starts it, the new
// one ends it.
namespace loading {

// Covers the whole stage, and always calls `onReady` half a second later. An overlay
// that is there already stays, even if it was fading.
void start(Callback<> onReady = {});
// Fades the overlay out, but not before every `onReady` was called, and then calls
// `done`: at once without an overlay.
void destroy(Callback<> done = {});
bool isShown();
// Whether an `onReady` is still to be called.
bool isWaiting();

}  // namespace loading

// A spinner over a screen that works on something for a moment.
namespace loading_sprite {

void show(Group& parent = stage());
void hide();

}  // namespace loading_sprite

}  // namespace ruxi
