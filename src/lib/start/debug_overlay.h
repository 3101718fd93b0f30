#pragma once

#include <string>

namespace ruxi {

// Aids for developers, shown on top of everything.

// A line at the top with the memory in use, the living objects and the ticks a
// second. Stays until the program ends.
void showMemoryUsageOnScreenTop();

// Shows a text for four seconds, while the configuration says `debug`.
void logOnScreen(const std::string& text);

}  // namespace ruxi
