/*
 * Drives hinged parts by the motor of their joint and watches their angle to learn when a swing is
 * done. MotorArm sets the motor going; LaneGate and WatchPointer each add a small state machine,
 * whose update() has to run every tick to end a swing. The gate is fixed in place when it arrives,
 * while the pointer goes straight from its upward swing into the way back.
 */
#include "app/ui/scene_mini_game/pinball/motor_arm.h"

#include "engine/physics/body.h"

namespace ruxi::mini_game {

namespace {

// Speeds are degrees a second. A tolerance is about one tick's turn.
constexpr double gateTorque = 99999, gateSpeed = 200;
constexpr double closedAngle = -10, closedTolerance = 220.0 / 60, openAngle = 90;

constexpr double pointerTorque = 999999, upSpeed = 1000, backSpeed = -300;
// The pointer turns round above 170 - 16.7 = 153.3 degrees and comes to rest below 5.5.
constexpr double topAngle = 170, topTolerance = 1000.0 / 60, restTolerance = 330.0 / 60;

}  // namespace

double MotorArm::angle() const {
    // remainder() folds the sum into -180 to 180. A rotation of 0 gives 90, the gate's open angle;
    // -100 gives -10, its closed angle; 200 gives 290 and so -70.
    return std::remainder(arm->rotation + 90, 360);
}

void MotorArm::turn(double speed, double torque) const {
    // A resting gate is a fixed body, which no motor can turn, so it is made dynamic first.
    physics::bodyOf(*arm)->setType(physics::BodyType::dynamic);
    pivot->isMotorEnabled = true;
    pivot->maxMotorTorque = torque;
    pivot->motorSpeed = speed;
}

void LaneGate::close() {
    state_ = State::closing;
    gate_.turn(-gateSpeed, gateTorque);
}

void LaneGate::open() {
    state_ = State::opening;
    gate_.turn(gateSpeed, gateTorque);
}

void LaneGate::update() {
    // Closing ends below -10 + 3.7, at about -6.3 degrees.
    const bool hasClosed = state_ == State::closing && gate_.angle() < closedAngle + closedTolerance;
    const bool hasOpened = state_ == State::opening && gate_.angle() > openAngle - openTolerance_;
    if (!hasClosed && !hasOpened) return;
    state_ = State::resting;
    gate_.pivot->isMotorEnabled = false;
    gate_.pivot->motorSpeed = 0;
    // As a fixed body the gate can't be pushed by the ball, even with its motor off.
    physics::bodyOf(*gate_.arm)->setType(physics::BodyType::fixed);
}

// A hit during the way back sends the pointer up again from where it is.
void WatchPointer::speedUp() {
    state_ = State::swingingUp;
    pointer_.turn(upSpeed, pointerTorque);
}

void WatchPointer::update() {
    if (state_ == State::swingingUp && pointer_.angle() > topAngle - topTolerance) {
        state_ = State::swingingBack;
        pointer_.pivot->motorSpeed = backSpeed;
    } else if (state_ == State::swingingBack && pointer_.angle() < restTolerance) {
        state_ = State::resting;
        // The motor stays enabled, so at speed 0 it acts as a brake on the pointer.
        pointer_.pivot->motorSpeed = 0;
    }
}

}  // namespace ruxi::mini_game
