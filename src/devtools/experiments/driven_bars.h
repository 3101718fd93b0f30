#pragma once

#include "devtools/test_base.h"
#include "engine/physics/body.h"
#include "engine/physics/joint.h"
#include "lib/ui/component/joystick.h"

namespace ruxi::devtools {

// A world with its outlines shown: the ground, and a red bar in the middle that is fixed at first.
class BarTest : public TestBase {
  protected:
    using TestBase::TestBase;

    virtual void setUp() = 0;
    Ref<Rect> addBox(Vec2 fromCentre, Vec2 size, const Colour& colour);

    Ref<Rect> bar_;
    Ref<physics::Body> barBody_;

  private:
    void init(const std::any&) final;
};

// The bar on a joint whose motor runs for a moment with each turn of a crank.
class CrankedBarTest : public BarTest {
  protected:
    using BarTest::BarTest;

    virtual double motorSpeedOf(const component::JoystickEvent& turn) = 0;
    Ref<Rect> addAnchor();
    // Adds the crank. After the delay the bar is free and the motor on.
    void drive(Ref<physics::Joint> joint, double delay);
    // For what is read every few milliseconds: only changes are logged.
    void logReading(const std::string& reading);

    Ref<physics::Joint> joint_;

  private:
    void onTurn(const component::JoystickEvent& turn);

    std::optional<double> lastTurnTime_;
    Ref<Timer> motorStop_;
    std::string lastReading_;
};

// A piston lifts the bar and its load, and stops for good at the yellow target.
class TestPhysicJoint : public CrankedBarTest {
  public:
    TestPhysicJoint() : CrankedBarTest("TestPhysicJoint") {}

  private:
    void setUp() override;
    double motorSpeedOf(const component::JoystickEvent& turn) override;
    void stopForGood();
};

// A pivot turns the bar.
class PhysicJoint2 : public CrankedBarTest {
  public:
    PhysicJoint2() : CrankedBarTest("PhysicJoint2") {}

  private:
    void setUp() override;
    double motorSpeedOf(const component::JoystickEvent& turn) override;
};

// The bar falls after a second, and prints the phases of its collisions.
class TestTestCollision : public BarTest {
  public:
    TestTestCollision() : BarTest("TestTestCollision") {}

  private:
    void setUp() override;
};

}  // namespace ruxi::devtools
