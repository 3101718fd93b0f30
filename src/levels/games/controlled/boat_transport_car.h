#pragma once

#include "engine/sound/sounds.h"
#include "levels/games/controlled/control.h"

namespace ruxi::levels {

// A ferry ("1") that is steered across with the car on it, at up to `ext_speed`. When the game stops the
// ferry is moored, the barrier ("block") closes and the car is let go. `stop_npc_car` can name what the
// "MESSENGER" must touch for that.
class BoatTransportCar : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) override;
    void stop() override;

  private:
    void onRemove() override { engine_.stop(); }

    Ref<DisplayObject> boat_, block_;
    double maxSpeed_ = 0;
    SoundPlay engine_;
};

}  // namespace ruxi::levels
