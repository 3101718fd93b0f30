#pragma once

#include "engine/display/object.h"
#include "engine/time/timers.h"
#include "lib/system/transition_manager.h"

// Motions that repeat. They go on until the object's transitions are cancelled in
// the registry, or the object is removed.

namespace ruxi {

// Two transitions by turns. What they do on completion is not called.
void cycle(const Ref<DisplayObject>& object, TransitionManager& transMgr, TransitionOptions first,
           TransitionOptions second, int count = endless);

// Larger and smaller than now by `amount`, each way in so many ms: a button that
// wants to be pressed.
void breath(const Ref<DisplayObject>& object, double time, double amount, TransitionManager& transMgr);

struct HintOptions {
    double time = 200;  // of each way
    double amount = 0.1;
    double delay = 0;  // while it is small
    int count = endless;
};
// Shrinks for a moment, so many times: a button that has changed.
void hint(const Ref<DisplayObject>& object, HintOptions options, TransitionManager& transMgr);

}  // namespace ruxi
