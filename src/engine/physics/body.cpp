/*
 * Wraps Box2D bodies in handles that speak in display units and degrees, and bounds many of the
 * numbers on their way in. addBody() ties a state to its object, to the library body and to the
 * world's map; dropBody() undoes these ties and empties the handle. Methods therefore test state_
 * before they reach for the library. Mass data is kept in the state as well, because the library
 * doesn't hold it for bodies that aren't dynamic.
 */
#include "engine/physics/body.h"

#include "engine/display/group.h"
#include "engine/physics/inner/motion.h"
#include "engine/physics/inner/shapes.h"

namespace ruxi::physics {

using detail::BodyState;
using detail::bounded;
using detail::simulation;
using detail::strongest;

namespace {

constexpr double mostFactor = 1e4;  // of damping and gravity
constexpr double mostSpin = 1e6;    // degrees a second

// Needs a started world, so callers check the state or the simulation first.
detail::Scale scale() {
    return simulation()->scale;
}

// Each axis is bounded by itself, so a push that is too strong may change direction too.
b2Vec2 boundedPush(Vec2 push) {
    return {bounded(push.x, strongest), bounded(push.y, strongest)};
}

b2Vec2 pointOrCentre(const b2Body& body, std::optional<Vec2> point) {
    return point ? scale().metres(*point) : body.GetWorldCenter();
}

}  // namespace

// A null state makes a handle that is dead from the start, as addBody() returns for a removed
// object. The pointer back to the handle doesn't own it.
Body::Body(std::unique_ptr<BodyState> state) : state_(std::move(state)) {
    if (state_) state_->handle = this;
}

Body::~Body() = default;

Ref<DisplayObject> Body::object() const {
    return state_ ? state_->object : nullptr;
}

std::optional<BodyType> Body::type() const {
    return state_ ? std::optional(state_->type) : std::nullopt;
}

void Body::setType(BodyType type) {
    // Setting the same type again must not reset handTicks and isDriven.
    if (!state_ || state_->type == type) return;
    state_->type = type;
    state_->handTicks = 0;
    state_->isDriven = false;
    setLibraryType(*state_, type);
}

bool Body::isSensor() const {
    // Without this a body that has no fixtures would count as a sensor.
    if (!state_ || !state_->body->GetFixtureList()) return false;
    for (const b2Fixture* fixture = state_->body->GetFixtureList(); fixture; fixture = fixture->GetNext())
        if (!fixture->IsSensor()) return false;
    return true;
}

void Body::setSensor(bool isSensor) {
    if (!state_) return;
    for (b2Fixture* fixture = state_->body->GetFixtureList(); fixture; fixture = fixture->GetNext())
        fixture->SetSensor(isSensor);
    // Sleeping bodies that rested on this one would otherwise stay where they are, without
    // support.
    detail::wakeNeighbours(*state_->body);
}

bool Body::hasFixedRotation() const {
    return state_ && state_->body->IsFixedRotation();
}

void Body::setFixedRotation(bool isFixed) {
    if (!state_ || isFixed == hasFixedRotation()) return;
    state_->body->SetFixedRotation(isFixed);
    // SetFixedRotation() makes Box2D work out the mass from the fixtures anew, so the stored mass
    // data has to be put back.
    state_->body->SetMassData(&state_->massData);
    for (Joint* joint : state_->joints) joint->state()->isStale = true;
}

bool Body::isBullet() const {
    return state_ && state_->body->IsBullet();
}

void Body::setBullet(bool isBullet) {
    if (state_) state_->body->SetBullet(isBullet);
}

bool Body::canSleep() const {
    return state_ && state_->body->IsSleepingAllowed();
}

void Body::setCanSleep(bool canSleep) {
    if (state_) state_->body->SetSleepingAllowed(canSleep);
}

bool Body::isAwake() const {
    return state_ && state_->body->IsAwake();
}

void Body::wake() {
    if (state_) state_->body->SetAwake(true);
}

double Body::linearDamping() const {
    return state_ ? state_->body->GetLinearDamping() : 0;
}

void Body::setLinearDamping(double damping) {
    // Held to 0 or more, since negative damping would speed the body up.
    if (state_) state_->body->SetLinearDamping(bounded(damping, 0, mostFactor));
}

double Body::angularDamping() const {
    return state_ ? state_->body->GetAngularDamping() : 0;
}

void Body::setAngularDamping(double damping) {
    if (state_) state_->body->SetAngularDamping(bounded(damping, 0, mostFactor));
}

double Body::gravityScale() const {
    return state_ ? state_->body->GetGravityScale() : 0;
}

void Body::setGravityScale(double factor) {
    if (!state_) return;
    state_->body->SetGravityScale(bounded(factor, mostFactor));
    // A sleeping body isn't moved by gravity, so it would not notice the new factor.
    wake();
}

Vec2 Body::linearVelocity() const {
    return state_ ? scale().units(state_->body->GetLinearVelocity()) : Vec2{};
}

void Body::setLinearVelocity(Vec2 velocity) {
    // A fixed body has no speed to set. For the others, isDriven is cleared because the speed now
    // comes from the caller.
    if (!state_ || state_->type == BodyType::fixed) return;
    state_->isDriven = false;
    state_->body->SetLinearVelocity(scale().metres(velocity));
}

double Body::angularVelocity() const {
    return state_ ? degrees(state_->body->GetAngularVelocity()) : 0;
}

void Body::setAngularVelocity(double velocity) {
    if (!state_ || state_->type == BodyType::fixed) return;
    state_->isDriven = false;
    state_->body->SetAngularVelocity(radians(bounded(velocity, mostSpin)));
}

double Body::mass() const {
    // Box2D reports a mass of 0 for static and kinematic bodies, so the stored value is used.
    return state_ ? state_->massData.mass : 0;
}

Vec2 Body::centreOfMass() const {
    if (!state_) return {};
    // Starts from the stored centre for the same reason as mass(). The result is in the frame of
    // the object's group, and is converted from there to content coordinates.
    const Vec2 centre = scale().units(state_->body->GetWorldPoint(state_->massData.center));
    const Group* parent = state_->object->parent();
    return parent ? parent->localToContent(centre) : centre;
}

void Body::applyForce(Vec2 force, std::optional<Vec2> point) {
    // Box2D sums up forces until its next step; the last argument wakes the body. A point away
    // from the centre of mass also makes it spin.
    if (state_) state_->body->ApplyForce(boundedPush(force), pointOrCentre(*state_->body, point), true);
}

void Body::applyTorque(double torque) {
    // Only stored here, which is why a second torque replaces the first instead of adding to it.
    if (state_) state_->torque = bounded(torque, strongest);
}

void Body::applyLinearImpulse(Vec2 impulse, std::optional<Vec2> point) {
    if (!state_) return;
    state_->body->ApplyLinearImpulse(boundedPush(impulse), pointOrCentre(*state_->body, point), true);
}

void Body::applyAngularImpulse(double impulse) {
    // With a moment of inertia of 1, an impulse of 180 becomes π and changes the spin by 180
    // degrees a second.
    if (state_) state_->body->ApplyAngularImpulse(radians(bounded(impulse, strongest)), true);
}

Ref<Body> addBody(DisplayObject& object, const BodyOptions& options) {
    if (!simulation()) throw ProgramError("a body for " + object.idText() + " needs a started world");
    if (object.isRemoved()) return new Body(nullptr);
    // The map holds one body for each object, and emplace() below would not replace an old entry.
    dropBody(object);

    const Ref<Body> body = new Body(std::make_unique<BodyState>());
    BodyState& state = *body->state();
    state.object = &object;
    state.type = options.type;
    b2BodyDef definition;
    // The state lives on the heap and belongs to the handle, so its address holds for as long as
    // the library body exists.
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(&state);
    state.body = simulation()->world.CreateBody(&definition);
    // dropBody() takes the hook off again, so replacing a body doesn't pile up hooks.
    state.removalHook = object.addRemovalHook([&object] { dropBody(object); });
    simulation()->bodies.emplace(&object, body);

    jumpToObject(state, scale());
    // Must come before setFixedRotation(), which writes this mass data back to the body.
    state.massData = addFixtures(state, options, scale());
    // The default definition made a static body, and Box2D ignores speeds set on one, so the type
    // has to be in place before the velocities.
    setLibraryType(state, options.type);
    body->setFixedRotation(options.fixedRotation);
    body->setBullet(options.bullet);
    body->setCanSleep(options.canSleep);
    body->setLinearDamping(options.linearDamping);
    body->setAngularDamping(options.angularDamping);
    body->setGravityScale(options.gravityScale);
    body->setLinearVelocity(options.linearVelocity);
    body->setAngularVelocity(options.angularVelocity);
    // What sleeps where the new body stands must notice it.
    simulation()->findNewContacts();
    detail::wakeNeighbours(*state.body);
    return body;
}

Ref<Body> bodyOf(const DisplayObject& object) {
    if (!simulation()) return {};
    const auto found = simulation()->bodies.find(&object);
    return found == simulation()->bodies.end() ? nullptr : found->second;
}

void dropBody(const DisplayObject& object) {
    // This reference keeps the handle alive when its map entry is erased below.
    const Ref<Body> body = bodyOf(object);
    if (!body) return;
    BodyState& state = *body->state_;
    while (!state.joints.empty()) state.joints.back()->removeSelf();
    // The joints go first, through their own handles, because DestroyBody() would destroy those
    // still attached and leave the handles pointing at nothing.
    simulation()->world.DestroyBody(state.body);
    simulation()->bodies.erase(&object);
    state.object->dropRemovalHook(state.removalHook);
    // Comes last, since the lines above still read the state; from here on the handle reads as
    // dead.
    body->state_.reset();
}

}  // namespace ruxi::physics
