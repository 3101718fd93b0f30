#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/display/object.h"

namespace ruxi::physics {

namespace detail {
struct JointState;
}

enum class JointKind { pivot, weld, wheel, piston, distance, rope, friction, pulley, gear, touch };

// Plain fields, like those of a display object: write them or let a transition
// drive them, and the next step obeys and wakes both bodies. Each kind of joint
// reads its own. A value that is not a number is put back.
struct JointProperties {
    // Pivot, wheel and piston. Positive speed turns B clockwise against A (degrees
    // a second), or moves B along the axis (units a second).
    bool isMotorEnabled = false;
    double motorSpeed = 0;
    double maxMotorTorque = 0;  // N·m
    double maxMotorForce = 0;   // N, of a piston

    // Pivot (degrees) and piston (units), counted from the pose at creation.
    bool isLimitEnabled = false;
    double lowerLimit = -std::numeric_limits<double>::infinity();
    double upperLimit = std::numeric_limits<double>::infinity();

    double frequency = 0, dampingRatio = 0;              // weld, distance, touch; 0 Hz is rigid
    double springFrequency = 0, springDampingRatio = 0;  // wheel; 0 Hz slides freely
    double length = 0;                                   // distance
    double maxLength = 0;                                // rope
    double maxForce = 0;                                 // friction, touch
    double maxTorque = 0;                                // friction
    double ratio = 1;                                    // pulley, gear; 0 counts as 1
    double targetX = 0, targetY = 0;                     // touch

    bool operator==(const JointProperties&) const = default;
};

// Connects two bodies, which then no longer collide with each other, or holds
// one. The joint goes with either body; its handle stays safe to use. Whoever
// lets a transition drive a field holds the handle meanwhile.
class Joint : public RefCounted, public JointProperties {
  public:
    Joint(JointKind kind, std::unique_ptr<detail::JointState> state);  // see the functions below

    JointKind kind() const { return kind_; }
    bool isAlive() const { return state_ != nullptr; }
    // Takes the gears that use this joint along.
    void removeSelf();

    void setTarget(Vec2 target);
    void setLimits(double lower, double upper);
    double angle() const;        // of B against A, since creation
    double translation() const;  // of a piston or wheel along its axis

    // The fields by their names, with 0 and 1 for the flags; "angle" and
    // "translation" can be read. Unknown names are ignored.
    void set(std::string_view name, double value);
    std::optional<double> get(std::string_view name) const;

    // For the engine's physics only. Null when the joint is gone.
    detail::JointState* state() const { return state_.get(); }

  private:
    ~Joint() override;

    JointKind kind_;
    std::unique_ptr<detail::JointState> state_;
};

// Anchors are points in the frame of the bodies. Axes have any length; none
// counts as (0, 1). Where an object or its body is missing, or both are the same,
// there is a log line and the answer is empty.
using Joined = const Ref<DisplayObject>&;

Ref<Joint> pivotJoint(Joined a, Joined b, Vec2 anchor);
Ref<Joint> weldJoint(Joined a, Joined b, Vec2 anchor);
Ref<Joint> wheelJoint(Joined carrier, Joined wheel, Vec2 anchor, Vec2 axis);
Ref<Joint> pistonJoint(Joined a, Joined b, Vec2 anchor, Vec2 axis);
Ref<Joint> distanceJoint(Joined a, Joined b, Vec2 anchorA, Vec2 anchorB);
// Tied at offsets from the two origins, and at first as long as they are apart.
Ref<Joint> ropeJoint(Joined a, Joined b, Vec2 offsetA = {}, Vec2 offsetB = {});
Ref<Joint> frictionJoint(Joined a, Joined b, Vec2 anchor);
Ref<Joint> pulleyJoint(Joined a, Joined b, Vec2 fixedA, Vec2 fixedB, Vec2 anchorA, Vec2 anchorB,
                       double ratio = 1);
// Couples the B bodies of two pivots or pistons, as long as both are dynamic.
Ref<Joint> gearJoint(const Ref<Joint>& first, const Ref<Joint>& second, double ratio = 1);
// Pulls a point of a body towards the target: 1000 N for each kg, 30 Hz, damping 0.7.
Ref<Joint> touchJoint(Joined object, Vec2 point);

}  // namespace ruxi::physics
