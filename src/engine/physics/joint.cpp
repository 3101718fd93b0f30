/*
 * Makes joints between bodies, takes them apart again and reads their angle and translation. Most
 * makers go through `join`, which places both bodies, enlists the joint, lets a callback set it up
 * and then has `applyProperties` hand over the fields. Pulleys and gears only leave a `make`
 * function in that callback, and `applyProperties` calls it to create the library's joint. A touch
 * joint has one body and follows the same steps by itself. A joint is listed with its bodies and
 * with the simulation, and `removeSelf` has to undo all of that.
 */
#include "engine/physics/joint.h"

#include <algorithm>

#include "engine/physics/inner/motion.h"

namespace ruxi::physics {

using detail::BodyState;
using detail::JointState;
using detail::simulation;

namespace {

constexpr double touchForcePerKg = 1000, touchFrequency = 30, touchDamping = 0.7;

b2Vec2 metres(Vec2 point) {
    return simulation()->scale.metres(point);
}

b2Vec2 direction(Vec2 axis) {
    const double length = axis.length();
    // Refuses zero, but also infinity, NaN and lengths so tiny that the division would be inexact.
    // (3, 4) has the length 5 and gives (0.6, 0.8).
    if (!std::isnormal(length)) return {0, 1};
    return {static_cast<float>(axis.x / length), static_cast<float>(axis.y / length)};
}

Ref<Joint> refuse(const std::string& reason) {
    logLine("physics: no joint is made: " + reason);
    return {};
}

// The body where its object stands now, which may be ahead of the next step.
BodyState* placedBody(Joined object) {
    const Ref<Body> body = object ? bodyOf(*object) : nullptr;
    if (!body) return nullptr;
    jumpToObject(*body->state(), simulation()->scale);
    return body->state();
}

b2Joint* inWorld(const b2JointDef& definition) {
    return simulation()->world.CreateJoint(&definition);
}

// `b` must be there, while `a` is null for a touch joint. The bodies list plain pointers and the
// simulation holds the reference, so a joint must leave the bodies' lists before it is let go. The
// library's joint does not exist yet at this point.
Ref<Joint> enlist(JointKind kind, BodyState* a, BodyState* b) {
    const Ref<Joint> joint = new Joint(kind, std::make_unique<JointState>());
    JointState& state = *joint->state();
    state.a = a;
    state.b = b;
    state.restAngle = b->body->GetAngle() - (a ? a->body->GetAngle() : 0);
    if (a) a->joints.push_back(joint.get());
    b->joints.push_back(joint.get());
    simulation()->joints.push_back(joint);
    return joint;
}

// `setUp` gets the new joint and the library's two bodies.
template <class SetUp>
Ref<Joint> join(JointKind kind, Joined a, Joined b, SetUp setUp) {
    // Both bodies are moved to their objects before anything is measured, because the rest angle,
    // anchors and lengths are taken from where the bodies are now.
    BodyState *first = placedBody(a), *second = placedBody(b);
    if (!first || !second) return refuse("an object or its body is missing");
    if (first == second) return refuse(a->idText() + " cannot be joined to itself");
    const Ref<Joint> joint = enlist(kind, first, second);
    // The callback may write fields, such as a measured length, so it has to run before the fields
    // are handed over.
    setUp(*joint, first->body, second->body);
    detail::applyProperties(*joint);
    return joint;
}

// For the kinds that are made from one anchor, and perhaps an axis.
template <class Definition, class... Axis>
Ref<Joint> joinAt(JointKind kind, Joined a, Joined b, Vec2 anchor, Axis... axis) {
    return join(kind, a, b, [&](Joint& joint, b2Body* first, b2Body* second) {
        Definition definition;
        // The axis pack is empty or holds one axis, so this calls the library's form with or
        // without a direction.
        definition.Initialize(first, second, metres(anchor), direction(axis)...);
        joint.state()->joint = inWorld(definition);
    });
}

// Returns the distance of the two points in units.
double tie(Joint& joint, b2Body* a, b2Body* b, b2Vec2 pointA, b2Vec2 pointB) {
    // Both callers store the result in a field of the joint. Without that, `applyProperties` would
    // set the length to the field's default of 0 and pull the bodies together.
    b2DistanceJointDef definition;
    definition.Initialize(a, b, pointA, pointB);
    joint.state()->joint = inWorld(definition);
    return simulation()->scale.units(definition.length);
}

bool canBeGeared(const Ref<Joint>& joint) {
    return joint && joint->isAlive() &&
           (joint->kind() == JointKind::pivot || joint->kind() == JointKind::piston);
}

}  // namespace

Joint::Joint(JointKind kind, std::unique_ptr<JointState> state) : kind_(kind), state_(std::move(state)) {}

Joint::~Joint() = default;

void Joint::removeSelf() {
    if (!state_) return;
    // The simulation's list may hold the last reference. This one keeps the joint alive until its
    // state is reset.
    const Ref<Joint> alive = this;
    // A gear hangs on the B body of each of its joints.
    const std::vector<Ref<Joint>> neighbours(state_->b->joints.begin(), state_->b->joints.end());
    // The loop runs over a copy, since removing a gear changes the body's own list. Gears must go
    // first: the library's gear points to the two joints it couples, and its `make` function
    // points to their states.
    for (const Ref<Joint>& other : neighbours)
        if (other->state_ && std::ranges::count(other->state_->coupled, this)) other->removeSelf();
    // A gear that is idle has no library joint to destroy.
    if (state_->joint) simulation()->world.DestroyJoint(state_->joint);
    if (state_->a) std::erase(state_->a->joints, this);
    std::erase(state_->b->joints, this);
    std::erase(simulation()->joints, alive);
    state_.reset();
}

void Joint::setTarget(Vec2 target) {
    targetX = target.x;
    targetY = target.y;
}

void Joint::setLimits(double lower, double upper) {
    lowerLimit = lower;
    upperLimit = upper;
}

double Joint::angle() const {
    if (!state_) return 0;
    const float base = state_->a ? state_->a->body->GetAngle() : 0;
    // Example: with A at 0.2 and B at 0.5 radians on creation, the rest angle is 0.3. When B has
    // turned to 1.0, the result is 1.0 - 0.2 - 0.3 = 0.5 radians, about 28.6 degrees.
    return degrees(state_->b->body->GetAngle() - base - state_->restAngle);
}

double Joint::translation() const {
    // These two kinds get their library joint on creation and keep it, so there is no null check.
    // Other kinds, and joints that are gone, give 0.
    if (state_ && kind_ == JointKind::piston)
        return simulation()->scale.units(
            static_cast<b2PrismaticJoint*>(state_->joint)->GetJointTranslation());
    if (state_ && kind_ == JointKind::wheel)
        return simulation()->scale.units(static_cast<b2WheelJoint*>(state_->joint)->GetJointTranslation());
    return 0;
}

Ref<Joint> pivotJoint(Joined a, Joined b, Vec2 anchor) {
    return joinAt<b2RevoluteJointDef>(JointKind::pivot, a, b, anchor);
}

Ref<Joint> weldJoint(Joined a, Joined b, Vec2 anchor) {
    return joinAt<b2WeldJointDef>(JointKind::weld, a, b, anchor);
}

// The order of the bodies matters: the library keeps the axis in the frame of the first, so it
// tilts along with the carrier.
Ref<Joint> wheelJoint(Joined carrier, Joined wheel, Vec2 anchor, Vec2 axis) {
    return joinAt<b2WheelJointDef>(JointKind::wheel, carrier, wheel, anchor, axis);
}

Ref<Joint> pistonJoint(Joined a, Joined b, Vec2 anchor, Vec2 axis) {
    return joinAt<b2PrismaticJointDef>(JointKind::piston, a, b, anchor, axis);
}

Ref<Joint> frictionJoint(Joined a, Joined b, Vec2 anchor) {
    return joinAt<b2FrictionJointDef>(JointKind::friction, a, b, anchor);
}

Ref<Joint> distanceJoint(Joined a, Joined b, Vec2 anchorA, Vec2 anchorB) {
    return join(JointKind::distance, a, b, [&](Joint& joint, b2Body* first, b2Body* second) {
        joint.length = tie(joint, first, second, metres(anchorA), metres(anchorB));
    });
}

Ref<Joint> ropeJoint(Joined a, Joined b, Vec2 offsetA, Vec2 offsetB) {
    return join(JointKind::rope, a, b, [&](Joint& joint, b2Body* first, b2Body* second) {
        // The offsets are in the frame of each body, unlike the anchors of the other makers, so
        // they are turned into world points first. The library's joint is the same as for a
        // distance; `applyByKind` lets it go slack below `maxLength`.
        joint.maxLength = tie(joint, first, second, first->GetWorldPoint(metres(offsetA)),
                              second->GetWorldPoint(metres(offsetB)));
    });
}

Ref<Joint> pulleyJoint(Joined a, Joined b, Vec2 fixedA, Vec2 fixedB, Vec2 anchorA, Vec2 anchorB,
                       double ratio) {
    return join(JointKind::pulley, a, b, [&](Joint& joint, b2Body* first, b2Body* second) {
        // `make` can run again after the bodies have moved. Points kept in the bodies' frames
        // still mark the same spots then, where world points would not.
        const b2Vec2 onA = first->GetLocalPoint(metres(anchorA)),
                     onB = second->GetLocalPoint(metres(anchorB));
        joint.ratio = ratio;
        joint.state()->make = [=](float ratio) {
            b2PulleyJointDef definition;
            // This also measures both rope lengths anew from the present positions. The library
            // needs a positive ratio, so the sign is dropped.
            definition.Initialize(first, second, metres(fixedA), metres(fixedB), first->GetWorldPoint(onA),
                                  second->GetWorldPoint(onB), std::abs(ratio));
            // The library's pulley definition starts with true here, unlike its other joints.
            definition.collideConnected = false;
            return inWorld(definition);
        };
    });
}

Ref<Joint> gearJoint(const Ref<Joint>& first, const Ref<Joint>& second, double ratio) {
    if (!canBeGeared(first) || !canBeGeared(second)) return refuse("a gear needs two pivots or pistons");
    // These pointers stay good for as long as `make` exists, because removing either joint removes
    // the gear first.
    const JointState *one = first->state(), *other = second->state();
    // Two joints that share their B body are refused by `join`, as a body cannot be joined to
    // itself.
    return join(JointKind::gear, one->b->object, other->b->object, [&](Joint& joint, b2Body* a, b2Body* b) {
        joint.ratio = ratio;
        // `removeSelf` finds the gears of a joint through this list.
        joint.state()->coupled = {first.get(), second.get()};
        joint.state()->make = [=](float ratio) -> b2Joint* {
            // With any other type the library aborts, or writes beside its arrays.
            if (a->GetType() != b2_dynamicBody || b->GetType() != b2_dynamicBody) return nullptr;
            b2GearJointDef definition;
            definition.bodyA = a;
            definition.bodyB = b;
            definition.joint1 = one->joint;
            definition.joint2 = other->joint;
            definition.ratio = ratio;
            return inWorld(definition);
        };
    });
}

Ref<Joint> touchJoint(Joined object, Vec2 point) {
    BodyState* body = placedBody(object);
    if (!body) return refuse("an object or its body is missing");
    b2MouseJointDef definition;
    definition.bodyA = simulation()->ground;
    definition.bodyB = body->body;
    // The target on creation also picks the spot of the body that is held. Later targets pull that
    // same spot.
    definition.target = metres(point);
    const Ref<Joint> joint = enlist(JointKind::touch, nullptr, body);
    joint->state()->joint = inWorld(definition);
    joint->setTarget(simulation()->scale.units(definition.target));
    // A body of 2 kg can be pulled with up to 2000 N. The default of 0 would leave the joint
    // without any force, so this comes before the fields are handed over.
    joint->maxForce = touchForcePerKg * body->massData.mass;
    joint->frequency = touchFrequency;
    joint->dampingRatio = touchDamping;
    detail::applyProperties(*joint);
    return joint;
}

}  // namespace ruxi::physics
