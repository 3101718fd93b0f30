#pragma once

#include <functional>

namespace ruxi {

// Does `work` beside the main thread, one piece after the other, and then calls
// `done` on the main thread in a later tick. `work` touches nothing but what it was
// given; `done` comes even when it threw (which is reported as an error).
void doFileWork(std::function<void()> work, std::function<void()> done);

// Waits until all work is done and has been answered: for those who read next what it
// writes, or who go away.
void finishFileWork();

// Called by the engine once a tick: hands over the answers that are ready.
void pollFileWork();

}  // namespace ruxi
