#include "engine/physics/inner/motion.h"

#include "engine/time/clock.h"

namespace ruxi::physics::detail {

namespace {

// Moves by hand this many ticks apart are one motion: a timer of 20 ms skips ticks.
constexpr int handMemory = 3;
// More than this in one tick is a jump, which must not fling what it meets.
constexpr float longestMove = 1;      // metres
constexpr double widestTurn = 45;     // degrees
constexpr double mostRotation = 1e9;  // degrees
constexpr float beyondRescue = 1e8;   // metres, radians and their speeds
constexpr float ticksPerSecond = 1000 / tickTime;

Pose poseOf(const DisplayObject& object) {
    return {object.x, object.y, object.rotation};
}

void place(BodyState& state, Scale scale) {
    const Pose& pose = state.shown;
    state.body->SetTransform(scale.metres(Vec2{pose.x, pose.y}),
                             radians(bounded(pose.rotation, mostRotation)));
}

// Gives the body the velocity that takes it to its object in one tick.
bool driveToObject(BodyState& state, Scale scale) {
    const Pose pose = poseOf(*state.object);
    const double turn = std::remainder(pose.rotation - state.shown.rotation, 360);
    if (!isSane({pose.x, pose.y}) || !(std::abs(turn) <= widestTurn)) return false;
    const b2Vec2 stride = scale.metres(Vec2{pose.x, pose.y}) - state.body->GetPosition();
    if (stride.Length() > longestMove) return false;
    setLibraryType(state, BodyType::kinematic);
    state.body->SetLinearVelocity(ticksPerSecond * stride);
    state.body->SetAngularVelocity(ticksPerSecond * radians(turn));
    state.shown = pose;
    state.isDriven = true;
    return true;
}

void endDrive(BodyState& state) {
    if (!std::exchange(state.isDriven, false)) return;
    state.body->SetLinearVelocity({0, 0});
    state.body->SetAngularVelocity(0);
}

}  // namespace

void followObject(BodyState& state, Scale scale) {
    if (poseOf(*state.object) == state.shown) {
        endDrive(state);
        if (state.handTicks > 0 && --state.handTicks == 0) setLibraryType(state, state.type);
        return;
    }
    if (state.type == BodyType::dynamic) return jumpToObject(state, scale);
    const bool continuesMotion = std::exchange(state.handTicks, handMemory) > 0;
    if (continuesMotion && driveToObject(state, scale)) return;
    endDrive(state);
    jumpToObject(state, scale);
}

void jumpToObject(BodyState& state, Scale scale) {
    if (poseOf(*state.object) == state.shown) return;
    // A place that is no number leaves the body where it is.
    const auto take = [](double& shown, double& written) {
        if (std::isfinite(written)) shown = written;
        written = shown;
    };
    take(state.shown.x, state.object->x);
    take(state.shown.y, state.object->y);
    take(state.shown.rotation, state.object->rotation);
    place(state, scale);
    state.body->SetAwake(true);
    simulation()->findNewContacts();
    wakeNeighbours(*state.body);
}

void rescue(BodyState& state, Scale scale) {
    b2Body& body = *state.body;
    const b2Vec2 position = body.GetPosition(), velocity = body.GetLinearVelocity();
    const float sum = std::abs(position.x) + std::abs(position.y) + std::abs(velocity.x) +
                      std::abs(velocity.y) + std::abs(body.GetAngle()) + std::abs(body.GetAngularVelocity());
    if (sum < beyondRescue) return;
    logLine("physics: " + state.object->idText() + " flew apart and is put back");
    while (!state.joints.empty()) state.joints.back()->removeSelf();
    body.SetEnabled(false);  // drops its contacts, which remember their impulses
    place(state, scale);
    body.SetLinearVelocity({0, 0});
    body.SetAngularVelocity(0);
    body.SetEnabled(true);
}

void moveObject(BodyState& state, Scale scale) {
    if (state.isDriven) return place(state, scale);  // rounding must not add up
    if (state.type == BodyType::fixed) return;
    const Vec2 position = scale.units(state.body->GetPosition());
    state.shown = {position.x, position.y, degrees(state.body->GetAngle())};
    state.object->x = state.shown.x;
    state.object->y = state.shown.y;
    state.object->rotation = state.shown.rotation;
}

void setLibraryType(BodyState& state, BodyType type) {
    const b2BodyType wanted = type == BodyType::fixed       ? b2_staticBody
                              : type == BodyType::kinematic ? b2_kinematicBody
                                                            : b2_dynamicBody;
    if (state.body->GetType() == wanted) return;
    wakeNeighbours(*state.body);
    state.body->SetType(wanted);
    state.body->SetMassData(&state.massData);
    // The change has ended all contacts. Found again before the next step, they
    // begin within the same tick, and nobody hears of it.
    simulation()->findNewContacts();
    for (Joint* joint : state.joints) joint->state()->isStale = true;
}

void wakeNeighbours(b2Body& body) {
    for (b2ContactEdge* edge = body.GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
    for (b2JointEdge* edge = body.GetJointList(); edge; edge = edge->next) edge->other->SetAwake(true);
}

}  // namespace ruxi::physics::detail
