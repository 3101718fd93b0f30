/*
 * Holds the tick's three signals, each made at its first use, so static initializers can add
 * listeners too.
 */
#include "engine/time/frames.h"

namespace ruxi {

Signal<const FrameEvent&>& enterFrame() {
    static Signal<const FrameEvent&> signal;
    return signal;
}

Signal<>& physicsStep() {
    static Signal<> signal;
    return signal;
}

Signal<const FrameEvent&>& lateFrame() {
    static Signal<const FrameEvent&> signal;
    return signal;
}

}  // namespace ruxi
