#pragma once

#include <optional>

namespace ruxi::levels {

// What a control of a mini game asks of a running action. Each action reads what it knows.
struct ControlUpdate {
    std::optional<double> value;        // of a slider, 0 to 1; of a steering wheel, -1 to 1
    std::optional<double> rotateSpeed;  // degrees a second
    std::optional<double> moveSpeed;    // units a second
    std::optional<double> speedScale;   // of a vehicle
    // For joints.
    std::optional<bool> isMotorEnabled;
    std::optional<double> maxMotorTorque, motorSpeed;

    bool isReleased = false;  // the finger has left the control
};

}  // namespace ruxi::levels
