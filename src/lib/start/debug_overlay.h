#pragma once

#include <string>

#include "engine/display/shape.h"

namespace ruxi {

// Aids for developers, shown on top of everything.

// A line at the top with the memory in use, the objects on stage and the ticks a
// second. Stays until the program ends.
void showMemoryUsageOnScreenTop();

// How many fingers are down, in the upper right corner.
void showTouches();

// Shows a text below all others until the next one comes, while `Log` is in debug mode.
void debugOnScreen(const std::string& text);
// Shows a text for four seconds, while the configuration says `debug`.
void logOnScreen(const std::string& text);
// Hears each such text, whatever the configuration says.
Signal<const std::string&>& screenLog();

// A red frame around a box of the screen, for so many ms.
Ref<Rect> rangeDisplay(const Bounds& box, double duration = 1500);
// A red dot at a point of the screen, for three seconds.
Ref<Circle> pointDisplay(Vec2 point);

}  // namespace ruxi
