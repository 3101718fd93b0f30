#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/display/object.h"
#include "engine/physics/fixture.h"

namespace ruxi::physics {

namespace detail {
struct BodyState;
}

enum class BodyType { fixed, kinematic, dynamic };  // "fixed" is the trade's "static"

struct BodyOptions {
    BodyType type = BodyType::dynamic;
    std::vector<Fixture> fixtures = {Fixture{}};  // numbered from 0 in collisions
    bool isSensor = false;                        // makes all fixtures sensors
    bool fixedRotation = false;
    bool bullet = false;  // never passes through other moving bodies, however fast
    bool canSleep = true;
    double linearDamping = 0, angularDamping = 0;
    double gravityScale = 1;
    Vec2 linearVelocity;         // units a second
    double angularVelocity = 0;  // degrees a second
};

// What makes a display object fall and bounce. Its position and rotation are the
// object's own x, y and rotation, whatever the groups above do; all points are
// given in that frame.
//
// After each tick the body moves its object. An object that was moved by hand
// takes its body along instead, and a fixed or kinematic one that is moved tick
// after tick carries what stands on it.
//
// The handle outlives the body: then it reads as zero and changes nothing.
// Numbers that are not finite count as zero.
class Body : public RefCounted {
  public:
    explicit Body(std::unique_ptr<detail::BodyState> state);  // see addBody()

    bool isAlive() const { return state_ != nullptr; }
    Ref<DisplayObject> object() const;

    std::optional<BodyType> type() const;
    // Joints and place stay. A fixed body loses its speed, a dynamic one wakes.
    void setType(BodyType type);

    bool isSensor() const;  // all of its fixtures are
    // For all fixtures. Wakes what lies on the body.
    void setSensor(bool isSensor);
    bool hasFixedRotation() const;
    void setFixedRotation(bool isFixed);
    bool isBullet() const;
    void setBullet(bool isBullet);
    bool canSleep() const;
    void setCanSleep(bool canSleep);
    bool isAwake() const;
    void wake();

    double linearDamping() const;
    void setLinearDamping(double damping);
    double angularDamping() const;
    void setAngularDamping(double damping);
    double gravityScale() const;
    void setGravityScale(double factor);

    Vec2 linearVelocity() const;
    void setLinearVelocity(Vec2 velocity);
    double angularVelocity() const;
    void setAngularVelocity(double velocity);

    double mass() const;        // kg, whatever its type; 1 for a body without area or density
    Vec2 centreOfMass() const;  // in content coordinates

    // Forces (N) and torques (N·m) act during the next tick only. Forces add up; a
    // torque replaces an earlier one. Without a point: at the centre of mass.
    void applyForce(Vec2 force, std::optional<Vec2> point = {});
    void applyTorque(double torque);
    void applyLinearImpulse(Vec2 impulse, std::optional<Vec2> point = {});  // N·s
    void applyAngularImpulse(double impulse);  // with degrees in place of radians

    // For the engine's physics only. Null when the body is gone.
    detail::BodyState* state() const { return state_.get(); }

  private:
    friend void dropBody(const DisplayObject& object);
    ~Body() override;

    std::unique_ptr<detail::BodyState> state_;
};

// Gives an object a body, in place of the one it has. The body goes with the
// object. Without a started world this throws a ProgramError.
Ref<Body> addBody(DisplayObject& object, const BodyOptions& options = {});
// Empty when the object has none.
Ref<Body> bodyOf(const DisplayObject& object);
// Takes the body and its joints; the object stays.
void dropBody(const DisplayObject& object);

}  // namespace ruxi::physics
