#pragma once

#include "engine/display/object.h"
#include "engine/time/timers.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

// Motions that repeat. They go on until the object's transitions are cancelled in
// the registry, or the object is removed.

namespace ruxi {

// Runs two transitions by turns, `count` times, and then calls `done`. The transitions' own completion
// callbacks are not called.
void cycle(const Ref<DisplayObject>& object, TransitionManager& transMgr, TransitionOptions first,
           TransitionOptions second, int count = endless, Callback<> done = {});

// Larger and smaller than now by `amount`, each way in so many ms: a button that
// wants to be pressed.
void breath(const Ref<DisplayObject>& object, double time, double amount, TransitionManager& transMgr);

// One step of a pulse between the scales 0.9 and 1.1, for a timer to repeat. All objects share
// one phase, which every call advances.
void createBreatheEffect(DisplayObject& object);

struct HintOptions {
    double time = 200;  // of each way
    double amount = 0.1;
    double delay = 0;  // how long it stays small
    int count = endless;
};
// Shrinks for a moment, so many times: a button that has changed.
void hint(const Ref<DisplayObject>& object, HintOptions options, TransitionManager& transMgr);

struct BlinkOptions {
    double time = 200;  // of each fade
    double delay = 0;   // how long it stays away
    int count = endless;
};
// Fades out and in again, so many times.
void blink(const Ref<DisplayObject>& object, BlinkOptions options, TransitionManager& transMgr);

struct SwingOptions {
    double time = 200;  // of each move
    double first = 0, second = 0;
    int count = endless;
    Callback<> onComplete;
};
// To the first and then to the second y, or x, so many times.
void animationUpAndDown(const Ref<DisplayObject>& object, SwingOptions options, TransitionManager& transMgr);
void animationLeftAndRight(const Ref<DisplayObject>& object, SwingOptions options,
                           TransitionManager& transMgr);

// Moves to a place, jumps to `restart`, and moves there again.
void animationRepeatTo(const Ref<DisplayObject>& object, double time, Vec2 to, Vec2 restart,
                       TransitionManager& transMgr);

}  // namespace ruxi
