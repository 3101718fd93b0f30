#pragma once

#include <string>

namespace ruxi {

// Shows a short text near the lower edge for a moment, above everything. It takes
// no touches; a new one replaces the old. 0 ms: as long as usual.
void showToast(const std::string& text, double milliseconds = 0);
void hideToast();

}  // namespace ruxi
