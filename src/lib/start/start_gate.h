#pragma once

#include <functional>

namespace ruxi {

// Calls `pass` once, when the program has started and its window has its final
// size. On phones and tablets the system first moves its own bars: there the
// first resize tells it, or half a second without one. A program that is sent to
// rest in between begins to wait anew when it is back.
void openStartGate(bool isMobile, std::function<void()> pass);

}  // namespace ruxi
