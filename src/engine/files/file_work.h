#pragma once

#include <functional>

namespace ruxi {

// Does `work` on a worker thread, one piece after the other, and then calls
// `done` on the main thread in a later tick. `work` touches nothing but what it was
// given; `done` comes even when it threw (which is reported as an error).
void doFileWork(std::function<void()> work, std::function<void()> done);

// Waits until all work is done and its callbacks have run: before reading what it writes, or
// before its owner is destroyed.
void finishFileWork();

// Called by the engine once a tick: runs the callbacks of finished work.
void pollFileWork();

}  // namespace ruxi
