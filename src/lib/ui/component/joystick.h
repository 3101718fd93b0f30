#pragma once

#include "lib/system/callback.h"
#include "lib/ui/component/held.h"

namespace ruxi::component {

struct JoystickEvent {
    TouchEvent& touch;
    double deltaAngle = 0;      // degrees since the last event
    double deltaArcLength = 0;  // the same as an arc length
    double deltaTime = 0;       // ms
};

struct JoystickOptions {
    Ref<DisplayObject> base;         // its origin is the centre; required
    Ref<DisplayObject> touchRegion;  // what the finger takes hold of, in place of the target
    double radius = 20;
    Callback<JoystickEvent&> onControl;
};

// A crank: turns about the centre of its base with the finger, and reports every
// 5 degrees.
class Joystick : public Held {
  public:
    using Options = JoystickOptions;
    Joystick(DisplayObject& target, JoystickOptions options);

    Signal<JoystickEvent&> onControl;

  private:
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;

    Ref<DisplayObject> base_;
    double radius_;
    double angle_ = 0, time_ = 0;  // at the last report
};

}  // namespace ruxi::component
