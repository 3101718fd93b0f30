/*
 * Builds a vehicle of boxes, sprung wheels and couplings, and drives it through the motors of its
 * wheels. build() lays the wagons out from right to left and gives each part its body. From then
 * on drive(), called once a tick, moves the drive value towards the wanted speed and passes it to
 * the motors through setMotors(). Power, direction and stop() only change what the next tick aims
 * at, while stopImmediately() acts on the bodies at once. Contacts of all parts run through
 * listenTo() into one count and one signal.
 */
#include "levels/runtime/cart.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/display/shape.h"

namespace ruxi::levels {

namespace {

// The plain cart weighs about 19 kg, a quarter of it in each wheel.
constexpr double boxDensity = 3, wheelDensity = 10.4;
constexpr double couplingGap = 30, rim = 8;

// From rest to a speed of 250 takes 10 ticks, a full reversal 20.
constexpr double driveStep = 25;     // of the drive value, in a tick
constexpr double speedPerDrive = 3;  // units a second
// As shares of the cart's weight, pushing at the rims of the wheels.
constexpr double driveForce = 1.3, rollingForce = 0.3;
constexpr double standingSpeed = 40, speedPerBounce = 3.5, weightPerKg = 11, unitsPerMetre = 128;

void paintPlain(Shape& shape, const Colour& colour) {
    shape.setFillColor(colour);
    shape.strokeWidth = rim;
    shape.strokeColour = house::ink;
}

void addPicture(Group& part, const std::string& path, Vec2 size) {
    createIn<Image>(part, path)->setSize(size.x, size.y);
}

void drawBox(Group& box, const Wagon& wagon) {
    if (!wagon.picture.empty()) return addPicture(box, wagon.picture, wagon.size);
    const auto [width, height] = wagon.size;
    paintPlain(*createIn<Rect>(box, 0, 0, width, height, height / 4), house::tomato);
    paintPlain(*createIn<Circle>(box, width * 0.36, -height * 0.16, height * 0.17), house::cloud);
    createIn<Circle>(box, width * 0.375, -height * 0.16, height * 0.07)->setFillColor(house::ink);
}

void drawWheel(Group& wheel, const Wagon& wagon) {
    const double radius = wagon.wheelRadius;
    if (!wagon.wheelPicture.empty()) return addPicture(wheel, wagon.wheelPicture, {radius * 2, radius * 2});
    paintPlain(*createIn<Circle>(wheel, 0, 0, radius - rim / 2), house::sunflower);
    for (const double angle : {0, 90}) {
        const Ref<Rect> spoke = createIn<Rect>(wheel, 0, 0, radius * 1.1, rim * 1.5, rim);
        spoke->setFillColor(house::ink);
        spoke->rotation = angle;
    }
}

}  // namespace

// `right` is the right edge of the next wagon and moves left from 0. Two default wagons get their
// boxes centred at -180 and -570, with the coupling between them at x -375 and y -50.
void Cart::build() {
    const Vec2 scale{std::abs(options_.scale.x), std::abs(options_.scale.y)};
    double right = 0;
    for (const Wagon& wagon : options_.wagons) {
        const double width = wagon.size.x * scale.x;
        addWagon(wagon, right - width / 2);
        if (boxes_.size() > 1) {
            const Vec2 coupling{right + couplingGap * scale.x / 2, -wagon.wheelRadius * scale.y};
            physics::pivotJoint(boxes_[boxes_.size() - 2], boxes_.back(), coupling);
        }
        // Must come before `right` moves on, while `width - right` still reaches from 0 to the
        // left edge of this wagon: 360 for the first default wagon, 750 with the second.
        size_ = {width - right, std::max(size_.y, (wagon.size.y + wagon.wheelRadius) * scale.y)};
        right -= width + couplingGap * scale.x;
    }
    // The layout began at the head's right edge; this brings the middle of the whole to the
    // origin.
    setPosition({});
}

// All wheels stand on y 0.
void Cart::addWagon(const Wagon& wagon, double x) {
    const Vec2 scale{std::abs(options_.scale.x), std::abs(options_.scale.y)};
    const double radius = wagon.wheelRadius * scale.y, halfHeight = wagon.size.y * scale.y / 2;

    const Ref<Group> box = createIn<Group>(*this, x, -radius - halfHeight);
    drawBox(*box, wagon);
    // Only the picture takes the sign of the x scale. The body below is given sizes that are
    // already scaled and positive, so mirroring does not turn its shape inside out.
    box->scale(options_.scale.x, scale.y);
    const physics::BoxShape shape{wagon.size.x * scale.x / 2, halfHeight};
    physics::addBody(*box,
                     {.fixtures = {{.shape = shape, .density = boxDensity, .filter = options_.filter}}});
    boxes_.push_back(box);
    listenTo(*box);

    // The axles lie half a wheel base to each side of the middle, 115 units for the default wagon.
    for (const double side : {-0.5, 0.5}) {
        const Ref<Group> wheel = createIn<Group>(*this, x + side * wagon.wheelBase * scale.x, -radius);
        drawWheel(*wheel, wagon);
        // The y scale serves both axes, so that the wheel stays round and fits the circle of its
        // body.
        wheel->scale(scale.y, scale.y);
        const physics::Fixture tyre{.shape = physics::CircleShape{radius},
                                    .density = wheelDensity,
                                    .friction = 5,
                                    .filter = options_.filter};
        physics::addBody(*wheel, {.fixtures = {tyre}});
        // The axis points along y, so the wheel springs up and down under the box while the motor
        // turns it.
        const Ref<physics::Joint> motor = physics::wheelJoint(box, wheel, {wheel->x, wheel->y}, {0, 1});
        motor->springFrequency = 12;
        motor->springDampingRatio = 0.7;
        motor->isMotorEnabled = true;
        motors_.push_back({motor, radius});
        wheels_.push_back(wheel);
        listenTo(*wheel);
    }
}

// Every contact is passed on through `collided`, but a sensor or an object without a body is
// marked as not solid for the count behind isInTheAir().
void Cart::listenTo(DisplayObject& member) {
    physics::collisionsOf(member).add([this](const physics::Collision& collision) {
        const Ref<physics::Body> other = physics::bodyOf(*collision.other);
        contacts_.count(collision, other && !other->isSensor());
        collided.emit(collision);
    });
}

// The engine sound is stopped only if power is on, as setPower() has otherwise done it. A callback
// still waiting for the cart to stop is dropped without being called.
void Cart::onRemove() {
    if (isPower_) options_.sounds->truckStop(options_.engineSound);
    collided.clear();
    contacts_.clear();
    onStopped_.reset();
}

std::vector<Ref<DisplayObject>> Cart::members() const {
    std::vector<Ref<DisplayObject>> all = boxes_;
    all.insert(all.end(), wheels_.begin(), wheels_.end());
    return all;
}

// All members move by the same way, so the joints between them are not strained.
void Cart::setPosition(Vec2 centre) {
    const Vec2 way = centre - localBounds().value_or(Bounds{}).centre();
    for (const Ref<DisplayObject>& member : members()) member->translate(way.x, way.y);
}

void Cart::setPower(bool isOn) {
    // The sound stops only on the change from on to off, so repeated calls do nothing more.
    // Switching on starts no sound here; the next drive() does.
    if (std::exchange(isPower_, isOn) && !isOn) options_.sounds->truckStop(options_.engineSound);
}

void Cart::drive() {
    if (isRemoved()) return;
    // A waiting stop outweighs power that is switched on again. A maximum below 0, as after
    // speedUp(-300), counts as standing still instead of reversing the cart.
    const double wanted = isPower_ && !onStopped_ ? direction_ * std::max(maxSpeed_, 0.0) : 0;
    driveSpeed_ += std::clamp(wanted - driveSpeed_, -driveStep, driveStep);
    // Braking for stop() uses the full drive force; without power or a waiting stop, the weaker
    // force lets the cart roll out.
    setMotors(driveSpeed_ * speedPerDrive, isPower_ || onStopped_ ? driveForce : rollingForce);
    if (isPower_) {
        options_.sounds->truckMove(options_.engineSound);
        options_.sounds->setTruckMoveSpeed(options_.engineSound, std::abs(getLinearSpeed()) / 600);
    }
    // stop() is finished here, by the first tick that finds the cart slower than the standing
    // speed. Without further calls of drive() its callback would never come.
    if (!onStopped_ || std::abs(getLinearSpeed()) >= standingSpeed) return;
    // The callback is taken out before it is called, so it may call stop() again without its new
    // callback being lost.
    stopImmediately();
    (*std::exchange(onStopped_, {}))();
}

// The force is a share of the weight, split evenly among the motors and turned into torque by the
// radius in metres. A drive value of 250 asks for 750 units a second, which at a radius of 50 is
// 15 radians, or about 859 degrees, a second.
void Cart::setMotors(double speed, double force) {
    double mass = 0;
    for (const Ref<DisplayObject>& member : members())
        if (const Ref<physics::Body> body = physics::bodyOf(*member)) mass += body->mass();
    for (const auto& [joint, radius] : motors_) {
        joint->motorSpeed = degrees(speed / radius);
        joint->maxMotorTorque = force * mass * weightPerKg / motors_.size() * radius / unitsPerMetre;
    }
}

// A second call before the cart stands replaces the first callback, which is then never called.
void Cart::stop(Callback<> onStopped) {
    setPower(false);
    onStopped_ = std::move(onStopped);
}

// Leaves a waiting callback in place; the next drive() finds the cart standing and calls it.
void Cart::stopImmediately() {
    setPower(false);
    driveSpeed_ = 0;
    setMotors(0, rollingForce);
    setLinearSpeed({});
    for (const Ref<DisplayObject>& member : members())
        if (const Ref<physics::Body> body = physics::bodyOf(*member)) body->setAngularVelocity(0);
}

// Sets the vertical speed instead of adding to it, so repeated bounces do not pile up: a force of
// 100 gives 350.
void Cart::bounce(double force) {
    setLinearSpeed({getLinearSpeed(), force * speedPerBounce});
}

}  // namespace ruxi::levels
