/*
 * Lays document pieces end to end through LoaderManager and checks the road they make: where its
 * parts land, whether a car and loose balls get along it, and whether its removal frees what it
 * made. A test calls place() before inMiddle(), which searches the second of the road's loaders.
 * Physics moves on with the engine's ticks.
 */
#include "documents_fixture.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"

namespace ruxi::levels {

namespace {

struct RoadTest : DocumentsFixture {
    Ref<LoaderManager> road;
    double end = 0;

    void place(const std::string& middle) {
        road = new LoaderManager;
        // The result is the x where the last piece stops, which is the sum of the pieces' widths.
        end = placePieces(*road, {"road/levelstart", middle, "road/levelend"}, shipped);
    }
    Ref<DisplayObject> inMiddle(const char* name) {
        return road->spriteWithUniqueName(name, *road->loaders()[1]);
    }

    Ref<DisplayObject> addPart(Vec2 place, physics::FixtureShape shape, double density) {
        const Ref<Group> part = createIn<Group>(*road->grounds, place.x, place.y);
        physics::addBody(*part, {.fixtures = {{.shape = shape, .density = density, .friction = 2}}});
        return part;
    }
    // As long as the longest car, on two driven wheels.
    Ref<DisplayObject> addCar(Vec2 place, double height) {
        // Density falls as height grows, 3 at 100 and about 1.07 at 280, so both bodies weigh the
        // same and differ in height alone. The box is moved up by half its height to keep its
        // underside at the given place.
        const Ref<DisplayObject> body =
            addPart(place, physics::BoxShape{230, height / 2, {0, -height / 2}}, 300 / height);
        for (const double side : {-1, 1}) {
            const Vec2 hub = place + Vec2{150 * side, 20};
            const Ref<physics::Joint> axle =
                physics::pivotJoint(body, addPart(hub, physics::CircleShape{50}, 10), hub);
            axle->isMotorEnabled = true;
            axle->motorSpeed = 600;
            axle->maxMotorTorque = 30;
        }
        return body;
    }
};

TEST_F(RoadTest, PiecesAreSortedAroundTheirGroundAndOverlap) {
    EXPECT_EQ(linesOf([&] { place("road/level1"); }), "");
    EXPECT_EQ(end, 3000 + 4200 + 4200);
    EXPECT_EQ(road->carPosMark->x, 700);
    // The last piece begins at 3000 + 4200 = 7200 and has its mark 1500 further on.
    EXPECT_EQ(road->endPosMark->x, 7200 + 1500);
    EXPECT_EQ(road->grounds->count(), 3);
    EXPECT_EQ(inMiddle("oak")->parent(), road->behind.get());
    EXPECT_EQ(inMiddle("cloud")->x, 3000 + 900);
    EXPECT_EQ(levelObject(inMiddle("cloud"))->levelName, "road/level1.plhs");
    EXPECT_FALSE(inMiddle("goal"));
    // The sprites have moved to layers shared by the whole road, such as behind, yet their loader
    // still finds them.
    EXPECT_EQ(road->loaders()[1]->view()->count(), 0);
    EXPECT_EQ(road->loaders()[1]->spritesWithTag(3).size(), 7u);
}

TEST_F(RoadTest, ACarGetsThroughByHoldingOnePedal) {
    for (const double height : {100, 280}) {
        place("road/level1");
        const Ref<DisplayObject> car = addCar({road->carPosMark->x, road->carPosMark->y}, height);
        double tipped = 0, swung = 0;
        // Gives up after 1800 ticks, or 30 seconds. The extremes are recorded on the way because
        // the seesaw has to swing back before the end.
        for (int tick = 0; tick < 60 * 30 && car->x < road->endPosMark->x; ++tick) {
            engine.tick();
            tipped = std::max(tipped, inMiddle("seesaw")->rotation);
            swung = std::min(swung, inMiddle("log")->rotation);
        }
        EXPECT_GE(car->x, road->endPosMark->x) << height;
        EXPECT_NEAR(car->rotation, 0, 5);
        EXPECT_GT(tipped, 3);
        EXPECT_LT(swung, height > 200 ? -40 : -10);
        EXPECT_LT(inMiddle("seesaw")->rotation, -3);  // ready for the next one
        road->removeSelf();
    }
}

TEST_F(RoadTest, ABallRollsOverTheSeamsWithoutABump) {
    place("road/level1");
    for (const double seam : {3000, 7200}) {
        // Starts touching the surface at y 1400. In 45 ticks at 600 units a second it covers about
        // 450, enough to cross the seam 150 ahead.
        const Ref<DisplayObject> ball = addPart({seam - 150, 1400 - 63}, physics::CircleShape{63}, 5);
        physics::bodyOf(*ball)->setLinearVelocity({600, 0});
        for (int tick = 0; tick < 45; ++tick) {
            engine.tick();
            ASSERT_NEAR(ball->y, 1400 - 64, 2) << ball->x;  // bodies rest about a unit apart
        }
        EXPECT_GT(ball->x, seam + 100);
    }
}

TEST_F(RoadTest, TracksLieWhereTheirPieceIsPlaced) {
    place("trials/nodes");
    // The hook's x within its document is 150, so the rest is the piece's offset.
    const double shift = inMiddle("hook")->x - 150;
    const Ref<DisplayObject> ball = addPart({shift + 1000, 1300}, physics::CircleShape{30}, 1);
    engine.advance(700);
    EXPECT_GT(shift, 2900);
    EXPECT_NEAR(ball->y, 1480 - 30, 3);

    // A second one of the same document finds its own track.
    const Ref<VandemapLoader> later =
        loadLevel("trials/nodes", {.settings = shipped, .offset = {20000, 0}, .isPhysics = true});
    later->startAllPaths();
    // That is 1700 into the piece at 20000; on the road's own copy of the track the walker would
    // be far to the left.
    EXPECT_EQ(later->spriteWithUniqueName("walker")->x, 21700);
}

TEST_F(RoadTest, AStartForTestingCountsInTestModeOnly) {
    for (const bool testMode : {true, false}) {
        app().config.testMode = testMode;
        road = new LoaderManager;
        // Has to be set before the pieces are placed, since placing them settles the start mark.
        road->lhTag.test = 8;
        placePieces(*road, {"road/levelstart", "trials/nodes"}, shipped);
        EXPECT_EQ(road->carPosMark->name, testMode ? "sheep" : "start");
        EXPECT_EQ(road->hasTestTag, testMode);
    }
}

TEST_F(RoadTest, TwentyRoadsLeaveNothingBehind) {
    const auto census = [] {
        return std::tuple(RefCounted::liveObjects(), physics::bodyCount(), physics::jointCount(),
                          enterFrame().count());
    };
    // Loaded before the first census, so whatever the sheet keeps alive is counted on both sides.
    sceneNodeForSHDocument("road.pshs", shipped).getSheet("road", "road.png");
    const auto before = census();
    for (int round = 0; round < 20; ++round) {
        place(round % 2 ? "road/level1" : "trials/nodes");
        // The age at removal runs from 0 to 380 ms, so some roads go before their first frame.
        engine.advance(round * 20);
        // Empties the fixture's reference, while the temporary keeps the road alive until
        // removeSelf() has returned.
        std::exchange(road, {})->removeSelf();
    }
    engine.tick();
    EXPECT_EQ(census(), before);
}

}  // namespace

}  // namespace ruxi::levels
