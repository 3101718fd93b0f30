/*
 * Tests the physics world through display objects: a test gives rectangles a body, advances the
 * engine and reads their places, speeds or events. The fixture starts a world, and tests that need
 * other settings start it again. By default 128 units are a metre and gravity is 11 metres per
 * second squared, which the expected numbers build on. Collision events are gathered in one
 * string, so their order is checked along with their number. The last test feeds odd numbers to
 * bodies, joints and queries.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "engine/display/shape.h"
#include "engine/display/transitions.h"
#include "engine/physics/body.h"
#include "engine/physics/collisions.h"
#include "engine/physics/joint.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"

namespace ruxi::physics {

namespace {

constexpr double noNumber = std::numeric_limits<double>::quiet_NaN();

struct PhysicsTest : testing::Test {
    // Declared before the engine and so destroyed after it: a listener that fires while the engine
    // goes down still has a string to write to.
    std::string heard;
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-physics"}};

    PhysicsTest() { start(); }

    // The place is the centre of a box 100 high.
    Ref<Rect> box(const std::string& name, Vec2 place, const BodyOptions& options = {}, double width = 100) {
        const Ref<Rect> rect = create<Rect>(place.x, place.y, width, 100);
        rect->name = name;
        addBody(*rect, options);
        return rect;
    }
    // Its top is at y = 450.
    Ref<Rect> floor() { return box("floor", {0, 500}, {.type = BodyType::fixed}, 2000); }
    // A sensor, so that a weight hung from it can overlap it without being pushed away.
    Ref<Rect> post(Vec2 place) { return box("post", place, {.type = BodyType::fixed, .isSensor = true}); }
    // Writes "+name " for a contact that began and "-name " for one that ended, with the name of
    // the other object.
    void listen(DisplayObject& object) {
        collisionsOf(object).add([this](const Collision& event) {
            heard += (event.phase == CollisionPhase::began ? "+" : "-") + event.other->name + " ";
        });
    }
};

// Half of 20 * 60 per second squared gives 600 after a second, in the stone's own coordinates. The
// group's scale changes neither that nor the mass, but the centre of mass is told on the stage:
// 300 + 2 * 10 = 320.
TEST_F(PhysicsTest, BodiesFallInTheFrameOfTheirGroupAndOnlyWhileTheWorldRuns) {
    start({.unitsPerMetre = 60, .gravity = {0, 20}, .stepsPerTick = 2});
    const Ref<Group> camera = create<Group>(300, 300);
    camera->scale(2, 2);
    const Ref<Rect> stone = box("stone", {10, 0});
    camera->insert(stone);
    engine.advance(1000);
    EXPECT_NEAR(stone->y, 600, 6);
    EXPECT_NEAR(bodyOf(*stone)->centreOfMass().x, 320, 0.1);
    EXPECT_NEAR(bodyOf(*stone)->mass(), 100.0 * 100 / 60 / 60, 1e-3);

    physics::pause();
    const double frozen = stone->y;
    engine.advance(200);
    EXPECT_EQ(stone->y, frozen);
    EXPECT_TRUE(physicsStep().isEmpty());

    // A held body outlives its world: setting its speed does no harm, and its type is then empty.
    const Ref<Body> body = bodyOf(*stone);
    stop();
    body->setLinearVelocity({1, 1});
    EXPECT_FALSE(body->type());
    EXPECT_THROW(addBody(*stone), ProgramError);
}

// A force of mass * 60 during one tick of 1/60 s adds 1 metre per second, 128 units. Applied twice
// in the same tick it gives 256, while the second torque takes the place of the first. The 100 ms
// are six ticks, so a force that lasted would give far more, and one that ended after the first of
// the two steps in a tick would give half.
TEST_F(PhysicsTest, ForcesAddUpTorquesReplaceAndBothLastOneTick) {
    start({.gravity = {}, .stepsPerTick = 2});
    const Ref<Body> once = bodyOf(*box("once", {0, 0})), twice = bodyOf(*box("twice", {500, 0}));
    for (const Ref<Body>& body : {once, twice, twice}) {
        body->applyForce({body->mass() * 60, 0});
        body->applyTorque(1);
    }
    engine.advance(100);
    EXPECT_NEAR(once->linearVelocity().x, 128, 0.1);
    EXPECT_NEAR(twice->linearVelocity().x, 256, 0.1);
    EXPECT_GT(once->angularVelocity(), 1);
    EXPECT_FLOAT_EQ(twice->angularVelocity(), once->angularVelocity());
}

TEST_F(PhysicsTest, AFloorMovedByHandCarriesItsLoadWithoutNewEvents) {
    const Ref<Rect> ground = floor(), load = box("load", {0, 400});
    listen(*load);
    engine.advance(2000);
    // Moves the object and not its body. The body has to follow and drag the load along while its
    // type stays fixed.
    transitions().add(ground, {.time = 2000, .x = 200});
    engine.advance(3000);
    EXPECT_NEAR(load->x, 200, 10);
    EXPECT_EQ(ground->x, 200);
    EXPECT_EQ(bodyOf(*ground)->type(), BodyType::fixed);
    EXPECT_EQ(heard, "+floor ");
}

TEST_F(PhysicsTest, ASleepingBallFallsThroughAGateThatOpens) {
    const Ref<Rect> gate = floor(), ball = box("ball", {0, 400});
    engine.advance(2000);
    ASSERT_FALSE(bodyOf(*ball)->isAwake());
    // The ball sleeps, so the change itself has to wake it, or it would hang in the air.
    bodyOf(*gate)->setSensor(true);
    engine.advance(1000);
    EXPECT_GT(ball->y, 700);
}

TEST_F(PhysicsTest, AChainIsOneFixtureAndAGroundIsSolidOnlyFromAbove) {
    // The point given twice makes a segment of no length. The box above is 100 wide and lies
    // across several segments, yet must hear of the rail once.
    const std::vector<Vec2> points = {{-500, 0}, {-20, 0}, {-20, 0}, {20, 0}, {500, 0}};
    for (const bool isGround : {false, true}) {
        heard.clear();
        const Ref<Rect> rail =
            box("rail", {0, 0},
                {.type = BodyType::fixed, .fixtures = {{.shape = ChainShape{points, false, isGround}}}});
        // Left alone, the lower box gets to 100 - 450 + 176 = -174 in half a second, above the
        // rail. It does so through a ground, which is open from below, and is stopped by a plain
        // chain. At x = 300 it stays clear of the upper box.
        const Ref<Rect> above = box("above", {0, -60}),
                        below = box("below", {300, 100}, {.linearVelocity = {0, -900}});
        listen(*above);
        engine.advance(500);
        EXPECT_EQ(heard, "+rail ");
        EXPECT_NEAR(above->y, -50, 3);
        EXPECT_EQ(below->y < 0, isGround);
        stage().removeChildren();
    }
}

TEST_F(PhysicsTest, EveryBeganGetsItsEnded) {
    // The first stands on the floor already and the second starts 10 above it, which fixes the
    // order of their events.
    const Ref<Rect> ground = floor(), first = box("first", {0, 400}), second = box("second", {300, 390});
    listen(*ground);
    engine.advance(2000);
    bodyOf(*ground)->setType(BodyType::kinematic);
    engine.advance(100);
    EXPECT_EQ(heard, "+first +second ");
    first->removeSelf();
    engine.tick();
    EXPECT_EQ(heard, "+first +second -first ");
    // Stopping the world reports the end of contacts that are still open, with no further tick.
    stop();
    EXPECT_EQ(heard, "+first +second -first -second ");
}

TEST_F(PhysicsTest, ListenersMayRemoveBodiesAndStopTheWorld) {
    const int before = RefCounted::liveObjects();
    for (const bool stops : {false, true}) {
        start();
        int open = 0, began = 0;
        const Ref<Rect> ground = floor();
        const Ref<Group> pile = create<Group>();
        // The boxes are 50 apart and equally high, so they land together without touching each
        // other. The listener acts on the first landing, and the others must then go unreported,
        // while the one that was told still gets its end.
        for (int i = 0; i < 5; ++i) pile->insert(box("box", {i * 150.0, 380}));
        collisionsOf(*ground).add([&](const Collision& event) {
            open += event.phase == CollisionPhase::began ? 1 : -1;
            began += event.phase == CollisionPhase::began;
            stops ? stop() : pile->removeSelf();
        });
        engine.advance(1000);
        EXPECT_EQ(began, 1);
        EXPECT_EQ(open, 0);
        stage().removeChildren();
    }
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

TEST_F(PhysicsTest, AnObjectThatItsFirstListenerRemovesTellsNoOther) {
    floor();
    const Ref<Rect> coin = box("coin", {0, 300});
    // Added before the one that writes, so the coin is gone when that one's turn comes.
    collisionsOf(*coin).add([](const Collision& event) { event.target->removeSelf(); });
    listen(*coin);
    engine.advance(1000);
    EXPECT_TRUE(coin->isRemoved());
    EXPECT_EQ(heard, "");
}

TEST_F(PhysicsTest, ImpactsTellWhatHeldABodyUp) {
    floor();
    // Kept awake, so that its contact goes on being solved and reported.
    const Ref<Body> load = bodyOf(*box("load", {0, 400}, {.canSleep = false}));
    engine.advance(1000);
    double impulse = 0;
    // Added after a second of rest, so the landing doesn't count. Holding a body up for one second
    // takes its mass times the gravity of 11.
    postCollision().add([&](const Impact& impact) { impulse += impact.impulse; });
    engine.advance(1000);
    EXPECT_NEAR(impulse, load->mass() * 11, 0.1);
}

TEST_F(PhysicsTest, QueriesFindBodiesButNotTheOneARayStartsIn) {
    std::vector<Vec2> ring;
    // Thirty corners on a circle of 128 units, one metre. Their polygon has an area of 15 *
    // sin(12°) = 3.119, just under pi.
    for (int i = 0; i < 30; ++i) ring.push_back(Vec2{std::cos(i * pi / 15), -std::sin(i * pi / 15)} * 128);
    const Ref<Rect> round = box("round", {0, 0}, {.fixtures = {{.shape = PolygonShape{ring}}}});
    const Ref<Rect> sensor = post({400, 0});
    EXPECT_NEAR(bodyOf(*round)->mass(), pi, 0.03);
    // This corner is about 170 from the centre and so outside the circle, but inside its bounding
    // box: the search goes by bounds. The next one starts at 135, past the edge at 128.
    EXPECT_EQ(bodiesIn({120, 120, 130, 130}).size(), 1u);
    EXPECT_TRUE(bodiesIn({135, 0, 140, 5}).empty());
    EXPECT_EQ(castRay({-500, 3}, {900, 3}).size(), 2u);
    // Starts inside the round body, which is therefore left out. The sensor is found, at its left
    // side: 400 - 50 = 350.
    const std::vector<RayHit> hits = castRay({-100, 3}, {900, 3});
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].object, sensor.get());
    EXPECT_NEAR(hits[0].point.x, 350, 0.1);
}

// Each weight starts 200 below its hook and has three seconds to come to rest. The piston's limits
// are given the wrong way round and still hold it 80 below its start. The lift goes up 20 a
// second, 60 in all. The flipper turns clockwise by 90 degrees, from below the hook to its left,
// and stays at its limit.
TEST_F(PhysicsTest, JointsHoldAWeightWhereTheyShould) {
    struct Case {
        const char* name;
        std::function<Ref<Joint>(Joined, Joined)> make;
        std::vector<std::pair<const char*, double>> properties;
        Vec2 rest;
    };
    // Gravity divided by (2 * pi * frequency) squared; the mass cancels out.
    const double sag = 11 * 128 / (4 * pi * pi);  // of a spring of 1 Hz
    const auto piston = [](Joined a, Joined b) { return pistonJoint(a, b, {0, 200}, {}); };
    const auto rod = [](Joined a, Joined b) { return distanceJoint(a, b, {}, {0, 200}); };
    const Case cases[] = {
        {"weld",
         [](Joined a, Joined b) {
             return weldJoint(a, b, {90, 0});
         },
         {},
         {0, 200}},
        {"rod", rod, {{"length", 300}, {"unknown", 1}}, {0, 300}},
        {"spring", rod, {{"frequency", 1}, {"dampingRatio", 1}}, {0, 200 + sag}},
        {"rope", [](Joined a, Joined b) { return ropeJoint(a, b); }, {{"maxLength", 350}}, {0, 350}},
        {"piston", piston, {{"isLimitEnabled", 1}, {"lowerLimit", 80}, {"upperLimit", -10}}, {0, 280}},
        {"lift",
         piston,
         {{"isLimitEnabled", 1}, {"isMotorEnabled", 1}, {"maxMotorForce", 99}, {"motorSpeed", -20}},
         {0, 140}},
        {"wheel",
         [](Joined a, Joined b) {
             // The axis is 7 long, yet the wheel sags as far as the spring does, so only its
             // direction counts.
             return wheelJoint(a, b, {0, 200}, {0, 7});
         },
         {{"springFrequency", 1}, {"springDampingRatio", 1}},
         {0, 200 + sag}},
        {"flipper",
         [](Joined a, Joined b) { return pivotJoint(a, b, {}); },
         {{"isMotorEnabled", 1},
          {"maxMotorTorque", 999},
          {"motorSpeed", 90},
          {"isLimitEnabled", 1},
          {"upperLimit", 90}},
         {-200, 0}},
        {"friction",
         [](Joined a, Joined b) {
             // The weight pulls with (100 / 128)² * 11, about 6.7, well below the 99 that friction
             // may use.
             return frictionJoint(a, b, {0, 200});
         },
         {{"maxForce", 99}},
         {0, 200}},
        {"touch",
         [](Joined, Joined b) {
             return touchJoint(b, {0, 200});
         },
         {{"targetX", 70}},
         {70, 200}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        const Ref<Rect> hook = post({0, 0}), weight = box("weight", {0, 200});
        const Ref<Joint> joint = one.make(hook, weight);
        for (const auto& [name, value] : one.properties) {
            joint->set(name, value);
            // A name the joint doesn't know is ignored when set and reads back as nothing.
            EXPECT_EQ(joint->get(name), name == std::string("unknown") ? std::nullopt : std::optional(value));
        }
        engine.advance(3000);
        EXPECT_LT(distance({weight->x, weight->y}, one.rest), 4);
        stage().removeChildren();
        // The joint ends with its bodies, though the reference held here keeps the object itself.
        EXPECT_FALSE(joint->isAlive());
    }
}

TEST_F(PhysicsTest, APulleyLiftsTheLighterWeightByItsRatio) {
    const Ref<Rect> heavy = box("heavy", {0, 900}), light = box("light", {400, 900}, {}, 50);
    // The light box has half the mass. With a ratio of 0.5 its rope pulls half as hard as the
    // heavy one's, so both hang still.
    pulleyJoint(heavy, light, {0, 0}, {400, 0}, {0, 900}, {400, 900}, 0.5);
    engine.advance(500);
    EXPECT_NEAR(heavy->y, 900, 1) << "at this ratio they are in balance";
    // With less pull on the light side the heavy box sinks, and the light one rises twice as far,
    // which is 1 / 0.5.
    bodyOf(*light)->setGravityScale(0.2);
    engine.advance(500);
    EXPECT_GT(heavy->y, 930);
    EXPECT_NEAR(900 - light->y, 2 * (heavy->y - 900), 2);
}

TEST_F(PhysicsTest, AGearTurnsItsWheelRestsWhileOneIsFixedAndGoesWithItsJoints) {
    const Ref<Rect> frame = post({0, 0}), left = box("left", {200, 0}), right = box("right", {500, 0});
    const Ref<Joint> drive = pivotJoint(frame, left, {200, 0}), driven = pivotJoint(frame, right, {500, 0});
    // The drive's angle plus twice the driven one stays constant: 90 degrees forward turn the
    // driven wheel by -45.
    const Ref<Joint> gear = gearJoint(drive, driven, 2);
    drive->isMotorEnabled = true;
    drive->maxMotorTorque = 999;
    drive->motorSpeed = 90;
    engine.advance(1000);
    EXPECT_NEAR(driven->angle(), -45, 1);
    // During this second the gear rests. The driven wheel turns in the first and the third, 45
    // degrees each, which makes -90.
    bodyOf(*right)->setType(BodyType::fixed);
    engine.advance(1000);
    bodyOf(*right)->setType(BodyType::dynamic);
    engine.advance(1000);
    EXPECT_NEAR(driven->angle(), -90, 2);
    // Takes both pivots along, and with them the gear that joins them. A gear between ended joints
    // and a pivot from a body to itself then come back empty.
    frame->removeSelf();
    EXPECT_EQ(jointCount(), 0);
    EXPECT_FALSE(gearJoint(drive, driven));
    EXPECT_FALSE(pivotJoint(left, left, {}));
}

TEST_F(PhysicsTest, NonsenseNeverEndsTheProgram) {
    // Zero stands here twice and so is picked twice as often as each other value.
    const double odd[] = {0, 0, 1e-9, 0.7, -3, 40, 90, -200, 9e5, 1e30, noNumber, INFINITY};
    // A fixed seed, so that a round that fails can be met again.
    Random chance(5);
    const auto number = [&] { return chance.pick(odd); };
    const auto point = [&] { return Vec2{number(), number()}; };
    testing::internal::CaptureStderr();
    for (int round = 0; round < 2000; ++round) {
        const auto thing = [&] {
            const FixtureShape shapes[] = {
                BoxShape{number(), number(), point(), number()}, CircleShape{number(), point()},
                PolygonShape{{point(), point(), point()}}, ChainShape{{point(), point(), point()}, true}};
            BodyOptions options{.gravityScale = number(), .linearVelocity = point()};
            for (const FixtureShape& shape : shapes)
                options.fixtures.push_back({shape, number(), number(), number()});
            return box("thing", point(), options, number());
        };
        const Ref<Rect> a = thing(), b = thing();
        // A third body that no joint holds, free to run into the other two.
        thing();
        for (const Ref<Joint>& joint :
             {pistonJoint(a, b, point(), point()), distanceJoint(a, b, point(), point()),
              touchJoint(a, point()), frictionJoint(a, b, point()),
              pulleyJoint(a, b, point(), point(), point(), point(), number())})
            for (const char* name : {"lowerLimit", "upperLimit", "length", "frequency", "maxForce", "ratio"})
                joint->set(name, number());
        a->x = number();
        bodyOf(*b)->applyLinearImpulse(point(), point());
        castRay(point(), point());
        engine.advance(100);
        // One infinite or missing number would spoil the whole sum, so this checks all four at
        // once.
        EXPECT_TRUE(std::isfinite(a->x + a->y + b->x + b->y)) << round;
        stage().removeChildren();
    }
    // Shows that the odd values really led to something being skipped with a message.
    EXPECT_NE(testing::internal::GetCapturedStderr().find("skipped"), std::string::npos);
}

}  // namespace

}  // namespace ruxi::physics
