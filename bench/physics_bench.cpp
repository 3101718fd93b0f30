// What objects and collision events add to the stepping of the bare library.

#include <box2d/box2d.h>

#include "engine/app/engine.h"
#include "engine/display/shape.h"
#include "engine/physics/body.h"
#include "engine/physics/collisions.h"
#include "engine/physics/world.h"
#include "measure.h"

namespace ruxi::physics_bench {

namespace {

// Balls that tumble about a closed room, because gravity goes round.
constexpr int ballCount = 500, ticks = 1200;
// The room is 1536 / 128 = 12 metres wide. Both worlds are built from these values, since a
// difference between them would spoil the comparison.
constexpr float radius = 20, side = 1536, unitsPerMetre = 128, gravity = 11, bounce = 0.6;
const std::vector<Vec2> room = {{0, 0}, {side, 0}, {side, side}, {0, side}};

Vec2 placeOf(int ball) {
    // Rows of 25, each shifted by one unit against the row above. Ball 27 is at 50 + 2 * 58 + 1 =
    // 167 and 50 + 58 = 108. With 58 between centres and a radius of 20 no two overlap at the
    // start.
    return {50 + ball % 25 * 58.0 + ball / 25, 50 + ball / 25 * 58.0};
}

b2Vec2 metres(Vec2 point) {
    return {static_cast<float>(point.x / unitsPerMetre), static_cast<float>(point.y / unitsPerMetre)};
}

void fillBare(b2World& world) {
    b2BodyDef body;
    b2Body* walls = world.CreateBody(&body);
    for (std::size_t i = 0; i < room.size(); ++i) {
        b2EdgeShape edge;
        // The remainder closes the room: the last wall leads from corner 3 back to corner 0.
        edge.SetTwoSided(metres(room[i]), metres(room[(i + 1) % room.size()]));
        walls->CreateFixture(&edge, 0)->SetFriction(0);
    }
    b2CircleShape circle;
    circle.m_radius = radius / unitsPerMetre;
    b2FixtureDef fixture;
    fixture.shape = &circle;
    fixture.density = 1;
    fixture.friction = 0;
    fixture.restitution = bounce;
    body.type = b2_dynamicBody;
    // A sleeping ball would cost nothing. Ours are kept awake too, so that both worlds have all
    // 500 to move at each step.
    body.allowSleep = false;
    for (int i = 0; i < ballCount; ++i) {
        body.position = metres(placeOf(i));
        world.CreateBody(&body)->CreateFixture(&fixture);
    }
}

void fillOurs(long& events) {
    using namespace physics;
    start({.unitsPerMetre = unitsPerMetre, .gravity = {0, gravity}});
    addBody(*create<Group>(),
            {.type = BodyType::fixed, .fixtures = {{.shape = ChainShape{room, true}, .friction = 0}}});
    for (int i = 0; i < ballCount; ++i) {
        const Ref<Circle> ball = create<Circle>(placeOf(i).x, placeOf(i).y, radius);
        addBody(*ball, {.fixtures = {{.shape = CircleShape{radius}, .friction = 0, .bounce = bounce}},
                        .canSleep = false});
        // Counts only our events; the bare world has no listener, so passing them on is part of
        // what is measured.
        collisionsOf(*ball).add([&events](const Collision&) { ++events; });
    }
}

const Bench bench("physics", [](const Options& options) {
    // Declared before the engine and so destroyed after it, because the listeners of the balls
    // write to it.
    long events = 0;
    Engine engine(options);
    b2World bare({0, gravity});
    fillBare(bare);
    fillOurs(events);
    std::vector<double> ours, theirs;
    for (int i = 0; i < ticks; ++i) {
        // Starts straight down and goes once round in about 157 ticks, 2 pi / 0.04, always with
        // the same strength. Both worlds get the same pull before each step.
        const Vec2 pull = Vec2{std::sin(i * 0.04), std::cos(i * 0.04)} * gravity;
        physics::setGravity(pull);
        bare.SetGravity(b2Vec2(pull.x, pull.y));
        ours.push_back(cost([&] { engine.tick(); }));
        // A sixtieth of a second, with 8 rounds for the velocities and 3 for the positions. The
        // two worlds step by turns, so that a busy machine slows both.
        theirs.push_back(cost([&] { bare.Step(1.0f / 60, 8, 3); }));
    }
    report(
        "a tick of 500 bodies and " + std::to_string(events / ticks) + " events / a step of the bare library",
        {median(ours), median(theirs)}, "ms", atMost(1.3));
});

}  // namespace

}  // namespace ruxi::physics_bench
