#pragma once

#include <map>

#include "lib/game/values.h"
#include "lib/system/timer_manager.h"
#include "lib/system/transition_manager.h"

namespace ruxi {

// Signals that are looked up by name, since level data names them.
class SignalHub {
  public:
    Signal<const Values&>& operator[](const std::string& name) { return signals_[name]; }
    void emit(const std::string& name, const Values& argument = {}) const;
    void clear();
    std::vector<std::string> names() const;  // all that were used so far

  private:
    std::map<std::string, Signal<const Values&>> signals_;
};

// What all pieces of a running game share, so that they pause and end together. Each step emits its
// signal first: "game_create", "game_start" and so on.
class GameContext : public RefCounted {
  public:
    bool paused = false;
    bool debug = false;
    TimerManager timerMgr;
    TransitionManager transMgr;
    SignalHub signals;

    void onCreate() { signals.emit("game_create"); }
    void onStart() { signals.emit("game_start"); }
    void onSuspend() { signals.emit("game_suspend"); }
    void onPause();
    void onResume();
    void onExit();  // drops all listeners, timers and transitions

  protected:
    virtual void setPaused(bool isPaused);
};

}  // namespace ruxi
