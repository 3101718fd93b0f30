#pragma once

#include "lib/media/sound_manager.h"
#include "lib/system/timer_manager.h"
#include "lib/system/transition_manager.h"

namespace ruxi {

// What an owner lends to its widgets and popups, so that their sounds, timers and transitions end with it.
// Every screen is one; a popup that may lie over anything brings its own.
struct Context {
    SoundManager sndMgr;
    TimerManager timerMgr;
    TransitionManager transMgr;
};

}  // namespace ruxi
