#pragma once

#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/component/held.h"

namespace ruxi::component {

struct SteerEvent {
    TouchEvent& touch;
    int direction = 0;  // 1 right, -1 left, 0 middle
    double value = 0;   // about -1 to 1
};

struct SteerOptions {
    Ref<DisplayObject> touchRegion;  // what the finger takes hold of, in place of the target
    Ref<DisplayObject> base;         // its origin is the centre, in place of the target's
    double initAngle = 0;            // the middle between its two limits, in degrees
    Callback<SteerEvent&> onControl;
};

// A steering wheel: turns with the finger to about 70 degrees either way, and
// springs back to the middle.
class Steer : public Held {
  public:
    using Options = SteerOptions;
    Steer(DisplayObject& target, SteerOptions options);

    Signal<SteerEvent&> onControl;

    void disable() override;

  private:
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;
    void end(TouchEvent& event) override;
    double angleOfFinger(const TouchEvent& event) const;

    Ref<DisplayObject> base_;
    double initAngle_;
    double angle_ = 0;  // of the finger, last
    TransitionManager transMgr_;
};

}  // namespace ruxi::component
