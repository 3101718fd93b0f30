#include "app/car/vehicles/sprung_vehicle.h"

#include "engine/display/shape.h"
#include "engine/display/touches.h"

namespace ruxi::car {

namespace {

// Torques and impulses are given for a world of this scale, a vehicle of this mass and a wheel of this size.
constexpr double standardUnitsPerMetre = 128, standardMass = 29.92, standardDiameter = 150;

constexpr double springFrequency = 12, springDampingRatio = 0.1;
constexpr double tyreFriction = 5, airDamping = 0.01;
constexpr double speedOfFullPitch = 1500;
constexpr double rollOutSpeed = 80, standingSpeed = 40, longestRollOut = 3000, stopCheckInterval = 10;

double areaOf(const physics::FixtureShape& shape) {
    if (const auto* box = std::get_if<physics::BoxShape>(&shape)) return 4 * box->halfWidth * box->halfHeight;
    if (const auto* circle = std::get_if<physics::CircleShape>(&shape))
        return pi * circle->radius * circle->radius;
    const std::vector<Vec2>& points = std::get<physics::PolygonShape>(shape).points;
    double twice = 0;
    for (std::size_t i = 0; i < points.size(); ++i)
        twice += cross(points[i], points[(i + 1) % points.size()]);
    return std::abs(twice) / 2;
}

}  // namespace

SprungVehicle::SprungVehicle(levels::LevelContext& ctx, const VehicleTuning& tuning)
    : ctx_(&ctx), tuning_(tuning), maxSpeed_(tuning.maxSpeed), speedDelta_(tuning.speedDelta) {}

void SprungVehicle::onRemove() {
    stopRighting();
    collided.clear();
    contacts_.clear();
    isStarted_ = false;
    ctx_ = nullptr;
}

// --- Members

SprungVehicle::SprungWheel& SprungVehicle::addWheel(const Ref<DisplayObject>& wheel, double diameter) {
    wheels_.push_back(
        {wheel, {physics::CircleShape{diameter * tuning_.tyreRadius}}, diameter / standardDiameter});
    return wheels_.back();
}

void SprungVehicle::addChassis(Vec2 centre, Vec2 size) {
    const Ref<Rect> box = createIn<Rect>(*this, centre.x, centre.y, size.x, size.y);
    box->name = "chassis";
    box->setFillColor(1, 0, 0, 0.5);
    box->isVisible = false;
    chassis_ = box;
}

std::vector<Ref<DisplayObject>> SprungVehicle::wheels() const {
    std::vector<Ref<DisplayObject>> all;
    for (const SprungWheel& wheel : wheels_) all.push_back(wheel.object);
    return all;
}

std::vector<Ref<DisplayObject>> SprungVehicle::members() const {
    std::vector<Ref<DisplayObject>> all{chassis_};
    if (chassis_ != getBody()) all.push_back(body_);
    for (const SprungWheel& wheel : wheels_) all.push_back(wheel.object);
    return all;
}

void SprungVehicle::eachBody(const std::function<void(physics::Body&)>& change) const {
    for (const Ref<DisplayObject>& member : members())
        if (const Ref<physics::Body> body = physics::bodyOf(*member)) change(*body);
}

double SprungVehicle::getMass() const {
    double mass = 0;
    eachBody([&mass](physics::Body& body) { mass += body.mass(); });
    return mass;
}

void SprungVehicle::setPosition(Vec2 centre) {
    const Vec2 way = transform().inverse().apply(centre) - middle();
    for (const Ref<DisplayObject>& member : members()) member->translate(way.x, way.y);
}

// --- Physics

void SprungVehicle::start() {
    removeJoints();
    addPart(*body_, tuning_.bodyMass, bodyFilter_,
            {.fixtures = createBodyShape(),
             .bullet = true,
             .linearDamping = airDamping,
             .angularDamping = tuning_.bodyAngularDamping,
             .gravityScale = tuning_.bodyGravity});
    for (const SprungWheel& wheel : wheels_) {
        physics::BodyOptions options{.fixtures = {},
                                     .bullet = true,
                                     .angularDamping = tuning_.wheelAngularDamping,
                                     .gravityScale = tuning_.wheelGravity};
        for (const physics::FixtureShape& shape : wheel.shapes)
            options.fixtures.push_back({.shape = shape, .friction = tyreFriction});
        addPart(*wheel.object, tuning_.wheelMass, wheelFilter_, std::move(options));
    }
    if (chassis_ != getBody())
        addPart(*chassis_, tuning_.chassisMass, bodyFilter_,
                {.fixtures = {{.shape = physics::BoxShape{chassis_->width() / 2, chassis_->height() / 2}}},
                 .isSensor = true,
                 .linearDamping = tuning_.chassisDamping,
                 .angularDamping = tuning_.bodyAngularDamping});
    addJoints();
    isStarted_ = true;
}

// Every fixture gets the density at which the part weighs `mass`.
void SprungVehicle::addPart(DisplayObject& part, double mass, physics::Filter filter,
                            physics::BodyOptions options) const {
    double area = 0;
    for (const physics::Fixture& fixture : options.fixtures) area += areaOf(fixture.shape);
    for (physics::Fixture& fixture : options.fixtures) {
        if (area > 0) fixture.density = mass / area * tuning_.unitsPerMetre * tuning_.unitsPerMetre;
        fixture.filter = filter;
    }
    physics::addBody(part, options);
}

void SprungVehicle::addJoints() {
    for (const Ref<DisplayObject>& wheel : wheels()) {
        const Ref<physics::Joint> spring = physics::wheelJoint(chassis_, wheel, {wheel->x, wheel->y}, {0, 1});
        if (!spring) continue;
        spring->springFrequency = springFrequency;
        spring->springDampingRatio = springDampingRatio;
        joints_.push_back(spring);
    }
    if (chassis_ == getBody()) return;
    if (const Ref<physics::Joint> weld = physics::weldJoint(chassis_, body_, {chassis_->x, chassis_->y}))
        joints_.push_back(weld);
}

void SprungVehicle::removeJoints() {
    for (const Ref<physics::Joint>& joint : std::exchange(joints_, {})) joint->removeSelf();
}

void SprungVehicle::clearPhysics() {
    removeJoints();
    stopRighting();
    for (const Ref<DisplayObject>& member : members()) physics::dropBody(*member);
    contacts_.clear();
    isStarted_ = false;
}

// Hidden objects are triggers and marks, not ground.
void SprungVehicle::initCollisionListener() {
    contactListeners_.clear();
    std::vector<Ref<DisplayObject>> touching = wheels();
    touching.push_back(body_);
    for (const Ref<DisplayObject>& member : touching)
        contactListeners_.push_back(
            physics::collisionsOf(*member).subscribe([this](const physics::Collision& collision) {
                contacts_.count(collision, collision.other->isVisible);
                collided.emit(collision);
            }));
}

void SprungVehicle::setCarDamping(double wheelDamping) {
    setDamping(tuning_.loadedDamping, wheelDamping);
}

void SprungVehicle::resetCarDamping() {
    setDamping(airDamping, tuning_.wheelAngularDamping);
}

void SprungVehicle::setDamping(double linear, double wheelDamping) {
    eachBody([&, this](physics::Body& body) {
        const bool isWheel = body.object() != chassis_ && body.object() != getBody();
        isWheel ? body.setAngularDamping(wheelDamping) : body.setLinearDamping(linear);
    });
}

// --- Driving

double SprungVehicle::physicsRate() const {
    return tuning_.unitsPerMetre / standardUnitsPerMetre;
}

void SprungVehicle::drive() {
    if (!isStarted_) return;
    if (isPower_) {
        ctx_->host->sndMgr->truckMove("run");
        ctx_->host->sndMgr->setTruckMoveSpeed("run", std::abs(getLinearSpeed()) / speedOfFullPitch);
    }
    // A reversal brakes to 0 first.
    const bool isBraking = !isPower_ || driveSpeed_ * driveDir_ < 0;
    const double magnitude = std::clamp(std::abs(driveSpeed_) + (isBraking ? -speedDelta_ : speedDelta_), 0.0,
                                        std::max(maxSpeed_, 0.0));
    driveSpeed_ = std::copysign(magnitude, isBraking ? driveSpeed_ : driveDir_);
    setSpeed(driveSpeed_);
}

void SprungVehicle::setSpeed(double value) {
    for (const SprungWheel& wheel : wheels_)
        if (const Ref<physics::Body> body = physics::bodyOf(*wheel.object))
            body->applyTorque(value * wheel.speedRatio / (physicsRate() * physicsRate()));
}

void SprungVehicle::stopImmediately() {
    isPower_ = false;
    driveSpeed_ = 0;
    setSpeed(0);
    setLinearSpeed({});
    eachBody([](physics::Body& body) { body.setAngularVelocity(0); });
}

// On a slope or on something that moves it may never get slow enough.
void SprungVehicle::stop(Callback<> onStopped) {
    stopImmediately();
    setLinearSpeed({rollOutSpeed, 0});
    setCanJump(false);
    stopWhen(
        [this](double time) { return std::abs(getLinearSpeed()) < standingSpeed || time >= longestRollOut; },
        std::move(onStopped));
}

void SprungVehicle::stopWhen(std::function<bool(double)> isThere, Callback<> onStopped) {
    if (isRemoved()) return;
    ctx_->timerMgr.setInterval(stopCheckInterval,
                               [self = Ref(this), isThere = std::move(isThere),
                                onStopped = std::move(onStopped)](const TimerEvent& event) {
                                   if (self->isRemoved()) return event.source->cancel();
                                   if (!isThere(event.count * stopCheckInterval)) return;
                                   event.source->cancel();
                                   self->stopImmediately();
                                   onStopped();
                               });
}

// --- Jumping

double SprungVehicle::impulseScale() const {
    return getMass() / standardMass / physicsRate();
}

void SprungVehicle::giveLinearImpulse(Vec2 impulse) {
    const Ref<physics::Body> chassis = physics::bodyOf(*chassis_);
    if (!chassis) return;
    Vec2 moment;
    eachBody(
        [&](physics::Body& body) { moment = moment + contentToLocal(body.centreOfMass()) * body.mass(); });
    chassis->applyLinearImpulse(impulse * impulseScale(), moment * (1 / getMass()));
}

void SprungVehicle::turn() {
    if (!isStarted_) return;
    bounce(tuning_.jump);
    stopRighting();
    const auto step = [this] {
        const Ref<physics::Body> chassis = physics::bodyOf(*chassis_);
        if (!chassis) return;
        const double tilt = std::remainder(chassis_->rotation, 360);
        chassis->applyAngularImpulse(-tilt * tuning_.rightingStrength * impulseScale() / physicsRate());
    };
    turnTimer_ = ctx_->timerMgr.setInterval(tuning_.rightingInterval, step, tuning_.rightingSteps);
}

void SprungVehicle::stopRighting() {
    if (turnTimer_) std::exchange(turnTimer_, nullptr)->cancel();
}

void SprungVehicle::setCanJump(bool canJump) {
    if (!canJump) return removeTouchListener(this);
    addTouchListener([this](TouchEvent& event) { return touch(event); }, {.owner = this});
}

bool SprungVehicle::touch(TouchEvent& event) {
    if (isInTheAir() || isRighting()) {
        if (event.isFocused) touches().unsetFocus(event.id);
        return false;
    }
    if (event.phase != TouchPhase::began) return event.isFocused;
    ctx_->host->sndMgr->play("jump");
    turn();
    touches().setFocus(*this, event.id);
    return true;
}

}  // namespace ruxi::car
