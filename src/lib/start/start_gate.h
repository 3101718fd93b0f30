#pragma once

#include <functional>

namespace ruxi {

// Calls `pass` once, when the program has started and its window has its final size. On phones and
// tablets the system first moves its own bars: there the first resize tells it, or half a second
// without one. A program that is suspended meanwhile waits again after it resumes.
void openStartGate(bool isMobile, std::function<void()> pass);

}  // namespace ruxi
