#pragma once

#include "engine/physics/joint.h"

namespace ruxi::mini_game {

// A body that the motor of its pivot turns.
struct MotorArm {
    Ref<DisplayObject> arm;
    Ref<physics::Joint> pivot;

    // Its rotation and a quarter turn, from -180 to 180.
    double angle() const;
    void turn(double speed, double torque) const;
};

// Closes the launch lane behind the ball. It is drawn open, and is a fixed body unless it turns.
class LaneGate {
  public:
    // It counts as open that many degrees early.
    LaneGate(MotorArm gate, double openTolerance) : gate_(std::move(gate)), openTolerance_(openTolerance) {}

    void close();
    void open();
    void update();  // every tick

  private:
    enum class State { resting, closing, opening };

    MotorArm gate_;
    double openTolerance_;
    State state_ = State::resting;
};

// The pointer of a watch: a hit swings it up fast, and it sinks back.
class WatchPointer {
  public:
    explicit WatchPointer(MotorArm pointer) : pointer_(std::move(pointer)) {}

    void speedUp();
    void update();  // every tick

  private:
    enum class State { resting, swingingUp, swingingBack };

    MotorArm pointer_;
    State state_ = State::resting;
};

}  // namespace ruxi::mini_game
