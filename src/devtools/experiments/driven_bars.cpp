/*
 * Sets up a physics world with a bar that is fixed at first, and lets each test drive it in its
 * own way. The shared init makes ground and bar and then calls setUp. The two cranked tests make a
 * joint there and hand it to drive, which adds the crank and later frees the bar. From then on a
 * turn of the crank goes through onTurn to motorSpeedOf, and its result runs the motor for a
 * moment.
 */
#include "devtools/experiments/driven_bars.h"

#include "devtools/experiments/helpers.h"
#include "engine/dialogs/house_look.h"
#include "engine/physics/collisions.h"
#include "engine/physics/outlines.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

using physics::BodyType;

constexpr Vec2 barSize{800, 100}, markSize{50, 50}, targetPlace{0, -700};
constexpr double groundHeight = 40, crankRadius = 100;
constexpr double motorRunTime = 100, readingInterval = 10;
// The way covered in one tick at a speed of 200 a second, with tickTime in milliseconds: a tick of
// 20 ms would give 4.
constexpr double targetReach = 200 * tickTime / 1000;

std::string rounded(double value) {
    return std::to_string(std::lround(value));
}

}  // namespace

void BarTest::init(const std::any&) {
    physics::start();
    const Screen area = screen();
    // addBox counts from the middle of the screen, hence the subtraction of area.CY. The ground's
    // centre lies 20 above the bottom edge, so its lower side meets that edge.
    physics::addBody(
        *addBox({0, area.B - groundHeight / 2 - area.CY}, {3 * area.RW, groundHeight}, house::cocoa),
        {.type = BodyType::fixed, .fixtures = {{.bounce = 0.1}}});
    bar_ = addBox({}, barSize, house::tomato);
    barBody_ =
        physics::addBody(*bar_, {.type = BodyType::fixed, .fixtures = {{.density = 100, .friction = 0.5}}});
    // The overrides use bar_ and barBody_, so both must be set by now.
    setUp();
    createIn<physics::Outlines>(layer());
}

Ref<Rect> BarTest::addBox(Vec2 fromCentre, Vec2 size, const Colour& colour) {
    const Ref<Rect> box =
        createIn<Rect>(layer(), screen().CX + fromCentre.x, screen().CY + fromCentre.y, size.x, size.y);
    box->tint = colour;
    return box;
}

// --- The crank

Ref<Rect> CrankedBarTest::addAnchor() {
    const Ref<Rect> anchor = addBox({}, markSize, house::leaf);
    // As a sensor the anchor holds the joint without pushing the bar, which starts on the same
    // spot.
    physics::addBody(*anchor, {.type = BodyType::fixed, .isSensor = true});
    return anchor;
}

// Stores the joint at once, so that a caller can set its motor limit through joint_ right after
// this call, before the delayed step turns the motor on.
void CrankedBarTest::drive(Ref<physics::Joint> joint, double delay) {
    joint_ = std::move(joint);
    const Lever crank = addLever(layer());
    component::add<component::Joystick>(
        *crank.handle, {.base = crank.base,
                        .radius = crankRadius,
                        .onControl = [this](component::JoystickEvent& turn) { onTurn(turn); }});
    timerMgr.setTimeout(delay, [this] {
        barBody_->setType(BodyType::dynamic);
        joint_->isMotorEnabled = true;
    });
}

void CrankedBarTest::onTurn(const component::JoystickEvent& turn) {
    // A second turn at the same moment has no speed.
    if (std::exchange(lastTurnTime_, turn.touch.time) == turn.touch.time) return;
    joint_->motorSpeed = motorSpeedOf(turn);
    // Each turn puts off the stop, so steady cranking keeps the motor going until 100 ms after the
    // last turn. Speed 0 leaves the motor enabled, and it then holds the bar.
    timerMgr.clearTimer(motorStop_);
    motorStop_ = timerMgr.setTimeout(motorRunTime, [this] { joint_->motorSpeed = 0; });
}

void CrankedBarTest::logReading(const std::string& reading) {
    if (std::exchange(lastReading_, reading) != reading) log(reading);
}

// --- The three tests

void TestPhysicJoint::setUp() {
    barBody_->setFixedRotation(true);
    barBody_->setGravityScale(0);
    physics::addBody(*addBox({0, -300}, {600, 100}, house::sky), {.fixtures = {{.friction = 0.5}}});
    const Ref<Rect> target = addBox(targetPlace, markSize, house::sunflower);
    // The bar starts at offset zero, so targetPlace is also the direction from it to the target:
    // straight up.
    drive(physics::pistonJoint(addAnchor(), bar_, {bar_->x, bar_->y}, targetPlace), 20);
    joint_->maxMotorForce = 2'000'000;
    timerMgr.setInterval(readingInterval, [this, target](const TimerEvent& event) {
        const Vec2 velocity = barBody_->linearVelocity();
        logReading("velocity " + rounded(velocity.x) + ", " + rounded(velocity.y));
        // The bar moves in steps and need not land exactly on the target, so coming within
        // targetReach is enough.
        if (distance({target->x, target->y}, {bar_->x, bar_->y}) >= targetReach) return;
        event.source->cancel();
        stopForGood();
    });
}

// The crank's arc becomes a speed per second: 10 along the arc in 20 ms give 500.
double TestPhysicJoint::motorSpeedOf(const component::JoystickEvent& turn) {
    const double speed = turn.deltaArcLength * 1000 / turn.deltaTime;
    log(turn.deltaAngle, turn.deltaArcLength, turn.deltaTime, speed);
    return speed;
}

// Later turns of the crank still set a motor speed, but with the motor off and the bar fixed they
// move nothing.
void TestPhysicJoint::stopForGood() {
    joint_->isMotorEnabled = false;
    joint_->motorSpeed = 0;
    barBody_->setType(BodyType::fixed);
    log("at the target");
}

void PhysicJoint2::setUp() {
    addBox(targetPlace, barSize, house::sunflower)->rotation = 47;
    drive(physics::pivotJoint(addAnchor(), bar_, {bar_->x, bar_->y}), 100);
    joint_->maxMotorTorque = 3'000'000;
    timerMgr.setInterval(readingInterval, [this] { logReading("rotation " + rounded(bar_->rotation)); });
}

double PhysicJoint2::motorSpeedOf(const component::JoystickEvent& turn) {
    return turn.deltaAngle * 1000 / turn.deltaTime;
}

void TestTestCollision::setUp() {
    // The listener is in place before the bar is freed, so the first contact is printed too.
    physics::collisionsOf(*bar_).add([this](const physics::Collision& collision) {
        print(collision.phase == physics::CollisionPhase::began ? "began" : "ended");
    });
    timerMgr.setTimeout(1000, [this] { barBody_->setType(BodyType::dynamic); });
}

}  // namespace ruxi::devtools
