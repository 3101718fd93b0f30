#pragma once

#include "engine/physics/joint.h"
#include "lib/system/timer_manager.h"

namespace ruxi::mini_game {

// Lets a finger pull a table's plunger straight down, as far as its housing allows; the table's own
// spring sends it back. Until it is first touched it bobs, to be noticed.
class Plunger {
  public:
    Plunger(Ref<DisplayObject> stick, const DisplayObject& housing, TimerManager& timerMgr);
    Plunger(const Plunger&) = delete;

  private:
    void hold();
    void pull(double dy);
    void letGo();

    Ref<DisplayObject> stick_;
    TimerManager& timerMgr_;
    Vec2 rest_;
    double lowestY_;
    Ref<physics::Joint> grip_;
    Ref<Timer> bobbing_;
};

}  // namespace ruxi::mini_game
