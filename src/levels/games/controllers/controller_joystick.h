#pragma once

#include "levels/games/controllers/controller_base.h"
#include "lib/ui/component/joystick.h"

namespace ruxi::levels {

// A crank. Its knob names the base it turns about (`joystick_base`) and the arm that turns with it
// (`joystick_body`). The longer the game's `stickRadius`, or else the knob's `joystick_radius`, the faster
// things move.
class ControllerJoystick : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    // The crank works again, and its next move fires the player trigger anew.
    void reset();

  protected:
    void build() override;
    void initControl(const Ref<DisplayObject>& knob, const Ref<DisplayObject>& target) override;
    Vec2 shownPosition() const override;

  private:
    double radiusOf(const Ref<DisplayObject>& knob) const;
    ControlUpdate speedsOf(const component::JoystickEvent& turn, double radius) const;
    void creak();

    Ref<Timer> waitingSound_;
};

// The same in the middle of the screen.
class ControllerJoystickThree : public ControllerJoystick {
  public:
    using ControllerJoystick::ControllerJoystick;

  private:
    Vec2 shownPosition() const override;
};

}  // namespace ruxi::levels
