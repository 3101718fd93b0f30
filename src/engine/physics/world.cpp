/*
 * Runs a single Box2D world in step with the display objects. On each physics step, tick() lets
 * the bodies follow their objects, steps the world, moves the objects and only then delivers the
 * contacts. start() makes the world if there is none and hangs tick() on physicsStep() with the
 * address of `started` as owner. pause() and isRunning() go by that same address, so a paused
 * world still exists.
 */
#include "engine/physics/world.h"

#include <algorithm>

#include "engine/physics/inner/contacts.h"
#include "engine/physics/inner/liquid_state.h"
#include "engine/physics/inner/motion.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi::physics {

using detail::BodyState;
using detail::bounded;
using detail::Simulation;

namespace {

constexpr double mostGravity = 1e4, mostUnitsPerMetre = 1e4;
constexpr int mostIterations = 200, mostStepsPerTick = 16;

std::unique_ptr<Simulation> started;

// Auto-clearing is off, so forces applied before the loop push in each step of the tick and are
// dropped once at the end.
void stepBodies(Simulation& simulation) {
    const WorldOptions& options = simulation.options;
    simulation.forEachBody([&](BodyState& state) {
        followObject(state, simulation.scale);
        // Taking the torque out of the state makes it act for one tick; it must be asked for again
        // to go on.
        if (state.torque != 0) state.body->ApplyTorque(std::exchange(state.torque, 0), true);
    });
    for (const Ref<Joint>& joint : simulation.joints) detail::applyProperties(*joint);
    stepLiquids(simulation);
    const float seconds = tickTime / 1000 / options.stepsPerTick;
    for (int step = 0; step < options.stepsPerTick; ++step) {
        simulation.world.Step(seconds, options.velocityIterations, options.positionIterations);
        simulation.forEachBody([&](BodyState& state) { rescue(state, simulation.scale); });
    }
    simulation.world.ClearForces();
    simulation.forEachBody([&](BodyState& state) { moveObject(state, simulation.scale); });
}

void tick() {
    stepBodies(*started);
    detail::contacts().deliver();
}

void createWorld() {
    started = std::make_unique<Simulation>();
    started->world.SetAutoClearForces(false);  // they last for all steps of a tick
    started->world.SetContactListener(&detail::contacts());
    const b2BodyDef ground;
    started->ground = started->world.CreateBody(&ground);
}

void destroyWorld() {
    pause();
    if (!started) return;
    // Gathered first, so that no body is dropped while the list is being walked.
    std::vector<const DisplayObject*> objects;
    started->forEachBody([&](BodyState& state) { objects.push_back(state.object); });
    for (const DisplayObject* object : objects) dropBody(*object);
    started.reset();
}

// The box around the boxes of the body's fixtures, in metres. A body without fixtures has none,
// and bodiesIn() leaves it out.
std::optional<b2AABB> boundsOf(const b2Body& body) {
    std::optional<b2AABB> bounds;
    for (const b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        b2AABB box;
        fixture->GetShape()->ComputeAABB(&box, body.GetTransform(), 0);
        if (bounds) box.Combine(*bounds);
        bounds = box;
    }
    return bounds;
}

bool holds(const b2Body& body, b2Vec2 point) {
    for (const b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext())
        if (fixture->TestPoint(point)) return true;
    return false;
}

// Keeps the first crossing of each body.
struct Crossings : b2RayCastCallback {
    struct Crossing {
        BodyState* state;
        b2Vec2 point, normal;
        float fraction;
    };
    std::vector<Crossing> all;

    // Box2D reports fixtures in no order of distance. If two fixtures of one body are hit at
    // fractions 0.6 and then 0.3, the second replaces the first; a later 0.8 changes nothing.
    float ReportFixture(b2Fixture* fixture, const b2Vec2& point, const b2Vec2& normal,
                        float fraction) override {
        const Crossing crossing{&detail::stateOf(*fixture), point, normal, fraction};
        const auto known = std::ranges::find(all, crossing.state, &Crossing::state);
        if (known == all.end())
            all.push_back(crossing);
        else if (fraction < known->fraction)
            *known = crossing;
        return 1;  // go on to the ray's end
    }
};

}  // namespace

void start(const WorldOptions& options) {
    if (!started) createWorld();
    started->options = {.unitsPerMetre = bounded(options.unitsPerMetre, 1, mostUnitsPerMetre),
                        .velocityIterations = std::clamp(options.velocityIterations, 1, mostIterations),
                        .positionIterations = std::clamp(options.positionIterations, 1, mostIterations),
                        .stepsPerTick = std::clamp(options.stepsPerTick, 1, mostStepsPerTick)};
    // Must come before setGravity(), which divides by this scale. While bodies exist, it may
    // differ from the option.
    if (started->bodies.empty()) started->scale = {started->options.unitsPerMetre};
    setGravity(options.gravity);
    resume();
}

void pause() {
    physicsStep().removeOwner(&started);
}

void resume() {
    if (started) physicsStep().add(tick, &started);
}

void stop() {
    destroyWorld();
    // Contacts that still wait are delivered after the bodies are gone; detail::clear() drops them
    // instead.
    detail::contacts().deliver();
}

bool isRunning() {
    return physicsStep().idOf(&started) != 0;
}

bool hasWorld() {
    return started != nullptr;
}

Vec2 gravity() {
    return started ? started->options.gravity : Vec2{};
}

void setGravity(Vec2 gravity) {
    if (!started) return;
    const b2Vec2 pull(bounded(gravity.x, mostGravity), bounded(gravity.y, mostGravity));
    started->options.gravity = {pull.x, pull.y};
    // Things fall as asked, also while a new scale is waiting.
    const float stretch = started->options.unitsPerMetre / started->scale.unitsPerMetre;
    started->world.SetGravity(stretch * pull);
    // Box2D does not move sleeping bodies, so they would stay where they are under the new pull.
    started->forEachBody([](BodyState& state) { state.body->SetAwake(true); });
}

int bodyCount() {
    return started ? static_cast<int>(started->bodies.size()) : 0;
}

int jointCount() {
    return started ? static_cast<int>(started->joints.size()) : 0;
}

std::vector<Ref<DisplayObject>> bodiesIn(const Bounds& box) {
    if (!started) return {};
    const b2Vec2 first = started->scale.metres(Vec2{box.xMin, box.yMin}),
                 second = started->scale.metres(Vec2{box.xMax, box.yMax});
    const b2AABB region{b2Min(first, second), b2Max(first, second)};
    std::vector<Ref<DisplayObject>> found;
    started->forEachBody([&](BodyState& state) {
        const std::optional<b2AABB> bounds = boundsOf(*state.body);
        if (bounds && b2TestOverlap(*bounds, region)) found.push_back(state.object);
    });
    return found;
}

std::vector<RayHit> castRay(Vec2 from, Vec2 to) {
    if (!started || !detail::isSane(from) || !detail::isSane(to)) return {};
    const b2Vec2 first = started->scale.metres(from), last = started->scale.metres(to);
    // Without a length the ray has no direction, which Box2D asserts against.
    if ((last - first).Length() < b2_epsilon) return {};
    Crossings crossings;
    started->world.RayCast(&crossings, first, last);
    std::vector<RayHit> hits;
    for (const auto& [state, point, normal, fraction] : crossings.all)
        if (!holds(*state->body, first))
            hits.push_back({state->object, started->scale.units(point), {normal.x, normal.y}});
    return hits;
}

namespace detail {

float bounded(double value, double least, double most) {
    // Anything not finite counts as 0 before the limits apply: between 1 and 10000, both NaN and
    // infinity give 1.
    return static_cast<float>(std::clamp(std::isfinite(value) ? value : 0, least, most));
}

Simulation* simulation() {
    return started.get();
}

void Simulation::findNewContacts() {
    const_cast<b2ContactManager&>(world.GetContactManager()).FindNewContacts();
}

void clear() {
    destroyWorld();
    contacts().clear();
    collision().clear();
    preCollision().clear();
    postCollision().clear();
}

}  // namespace detail

}  // namespace ruxi::physics
