#pragma once

#include "engine/base/signal.h"

namespace ruxi {

struct FrameEvent {
    double time;  // engine clock, ms
};

// Sent once a tick, after the transitions. `enterFrame().add([this](auto&) { … }, this)`.
Signal<const FrameEvent&>& enterFrame();
// Sent between the frame listeners and the late ones, for simulations:
// bodies, liquid.
Signal<>& physicsStep();
// Sent last in a tick, for followers that must see the places after physics.
Signal<const FrameEvent&>& lateFrame();

}  // namespace ruxi
