#pragma once

#include "engine/physics/joint.h"
#include "levels/runtime/ground_contacts.h"
#include "levels/runtime/level_context.h"

namespace ruxi::car {

// The defaults are those of the painted car.
struct VehicleTuning {
    double unitsPerMetre = 128;                              // of the world that it drives in
    double bodyMass = 1, chassisMass = 7.66, wheelMass = 5;  // kg, whatever their sizes
    double tyreRadius = 0.48;                                // as a share of the wheel's diameter
    double bodyGravity = 0, wheelGravity = 1.2;
    double bodyAngularDamping = 0, wheelAngularDamping = 0;
    double chassisDamping = 0;   // linear, at the start
    double loadedDamping = 0.5;  // linear, of body and chassis after setCarDamping()
    double maxSpeed = 250;       // of the drive value
    double speedDelta = 25;      // in a tick
    double jump = -180;
    // After a jump the chassis is turned upright by a series of small impulses.
    double rightingStrength = 3, rightingInterval = 20;
    int rightingSteps = 51;
};

// A body on sprung wheels that are driven by torque: what the painted car, the simple car and the block car
// have in common. A subclass makes the pictures and their shapes. It has no physics until start(), and its
// members live in its own frame, so it stays at its parent's origin.
class SprungVehicle : public levels::Vehicle {
  public:
    // Gives it its bodies and joints; a world must run.
    virtual void start();
    // The pictures stay. Removing the vehicle takes the physics too.
    virtual void clearPhysics();
    // Its owner calls this once a tick. The drive value follows power and direction step by step.
    void drive();
    // Turns the wheels with this drive value during the next tick.
    virtual void setSpeed(double value);
    // Whether a touch makes it jump.
    void setCanJump(bool canJump);
    // Jumps and turns itself upright.
    void turn();
    bool isRighting() const { return turnTimer_ && !turnTimer_->isOver(); }

    void setPosition(Vec2 centre);  // in the parent
    double getHeadPos() const { return body_->contentBounds().xMax; }
    double getMass() const;
    double getMaxSpeed() const { return maxSpeed_; }
    int getDriveDir() const { return driveDir_; }
    void setCarDamping(double wheelDamping);
    void resetCarDamping();
    // An impulse for a vehicle of the standard mass, at the centre of mass.
    void giveLinearImpulse(Vec2 impulse);

    Ref<DisplayObject> getBody() const override { return body_; }
    Ref<DisplayObject> getChassis() const override { return chassis_; }
    std::vector<Ref<DisplayObject>> members() const override;
    std::vector<Ref<DisplayObject>> wheels() const override;
    // One that does not listen to its contacts counts as standing.
    bool isInTheAir() const override { return !contactListeners_.empty() && !contacts_.isTouching(); }
    double getSpeed() const override { return driveSpeed_; }

    void setPower(bool isOn) override { isPower_ = isOn; }
    void setDriveDir(int direction) override { driveDir_ = direction < 0 ? -1 : 1; }
    void setSpeedScale(double factor) override { maxSpeed_ = tuning_.maxSpeed * factor; }
    void speedUp(double delta, bool /*now*/ = false) override { maxSpeed_ = tuning_.maxSpeed + delta; }
    // Rolls out, for 3 s at most, and takes the jump away.
    void stop(Callback<> onStopped) override;
    void stopImmediately() override;
    void bounce(double force) override { giveLinearImpulse({0, force}); }

  protected:
    struct SprungWheel {
        Ref<DisplayObject> object;
        std::vector<physics::FixtureShape> shapes;
        double speedRatio;  // a larger wheel needs more torque
    };

    SprungVehicle(levels::LevelContext& ctx, const VehicleTuning& tuning);
    void onRemove() override;

    // In the body's frame. Density and filter are filled in.
    virtual std::vector<physics::Fixture> createBodyShape() const = 0;
    virtual bool touch(TouchEvent& event);
    // What setPosition() places, in its own frame.
    virtual Vec2 middle() const { return localBounds().value_or(Bounds{}).centre(); }

    static physics::BoxShape boxOf(const Bounds& box) {
        return {box.width() / 2, box.height() / 2, box.centre()};
    }
    // A wheel that is a child already, with a round tyre.
    SprungWheel& addWheel(const Ref<DisplayObject>& wheel, double diameter);
    // An invisible box that carries the wheels. Without one the body does.
    void addChassis(Vec2 centre, Vec2 size);
    void removeJoints();
    void initCollisionListener();
    void stopRighting();
    // Asks every 10 ms, with the ms gone by. Once the answer is yes it stands still and calls back.
    void stopWhen(std::function<bool(double)> isThere, Callback<> onStopped);
    void eachBody(const std::function<void(physics::Body&)>& change) const;

    Ref<levels::LevelContext> ctx_;  // until it is removed
    VehicleTuning tuning_;
    Ref<Group> body_;
    Ref<DisplayObject> chassis_;
    std::vector<SprungWheel> wheels_;
    physics::Filter bodyFilter_{.group = -1}, wheelFilter_{.group = -1};  // its parts never collide
    levels::GroundContacts contacts_;
    double maxSpeed_, speedDelta_;

  private:
    void addPart(DisplayObject& part, double mass, physics::Filter filter,
                 physics::BodyOptions options) const;
    void addJoints();
    void setDamping(double linear, double wheelDamping);
    double impulseScale() const;
    double physicsRate() const;

    std::vector<Ref<physics::Joint>> joints_;
    std::vector<Subscription> contactListeners_;
    Ref<Timer> turnTimer_;
    double driveSpeed_ = 0;
    int driveDir_ = -1;
    bool isPower_ = false, isStarted_ = false;
};

}  // namespace ruxi::car
