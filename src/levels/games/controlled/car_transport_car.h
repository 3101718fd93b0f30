#pragma once

#include "levels/games/controlled/control.h"

namespace ruxi::levels {

// A lorry that carries the car, driven with a lever. Its ramp ("stick") folds up when the game starts, and
// down when it stops. Without ramp, "truck_body" or driven object ("1") it only shows and hides its panel.
class CarTransportCar : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) override;
    void start() override;
    void stop() override;

  private:
    std::vector<Ref<Action>> drivenActions(const Ref<DisplayObject>& object) const override;
    void onRemove() override;
    bool isComplete() const { return ramp_ && truckBody_ && driven_; }
    // Turns the ramp until it has reached the angle, in place of a turn under way.
    void swingRamp(double speed, double angle, std::function<void()> done);
    void setOff();
    void setEngine(double value);

    Ref<DisplayObject> ramp_, truckBody_, driven_;
    std::vector<Ref<DisplayObject>> wheels_;
    Ref<Action> wheelMotors_;  // what the lever drives, once the ramp is up
    Ref<Timer> nextStep_;
    double maxSpeed_ = 0, rampOffset_ = 0;
    bool isEngineOn_ = false;
};

}  // namespace ruxi::levels
