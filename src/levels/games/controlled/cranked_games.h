#pragma once

#include "levels/games/controlled/control.h"

// The games that are made for a crank.

namespace ruxi::levels {

// Joints turn three times as fast as the crank. Each action in turn moves twice as fast as the one before.
class ControlCableCar : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) override;
};

// Its signal puts the panel away.
class ControlElevator : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
};

// Lifts the car in the "elevator", under a red light, until the level sets "$elevator_stop" to "true". Then
// the light turns green and the child has the car again; the camera is left to the level.
class ControlJoystickElevator : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void start() override;

  private:
    void onRemove() override { carControl_.reset(); }
    void tick();
    void awaitDriving(Game& race);

    Ref<DisplayObject> cabin_, redLight_, greenLight_;
    bool hasArrived_ = false;
    Subscription carControl_;
};

// The crank acts only in the way of `ext_direction`, unless "$start_move" is "true".
class ControlStone : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void stop() override;
};

}  // namespace ruxi::levels
