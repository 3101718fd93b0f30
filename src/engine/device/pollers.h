#pragma once

#include <functional>

#include "engine/base/signal.h"

namespace ruxi {

enum class Poll {
    tick,       // first thing in a tick: move bytes, then deliver what has arrived
    minimised,  // no ticks run: move bytes, and keep the events for the next tick
};

// For what talks to the outside (sockets, transfers): subscribe while there is work.
// Being polled does not keep the screen from resting, so a poller runs the callbacks
// that it delivers through guarded() or a Signal.
using Poller = std::function<void(Poll)>;
ListenerList<Poller>& pollers();

// Called by the engine.
void runPollers(Poll when);

}  // namespace ruxi
