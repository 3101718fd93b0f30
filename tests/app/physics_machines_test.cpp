// The egg machine and the pinball tables. After changing a shape or a number of theirs, play many
// more games: RUXI_GAMES=300.

#include <cstdlib>

#include "app/machines_fixture.h"
#include "app/ui/scene_mini_game/machines.h"
#include "app/ui/scene_mini_game/pinball/exported_pinball.h"
#include "app/ui/scene_mini_game/pinball/older_pinball.h"
#include "engine/base/random.h"
#include "engine/display/touches.h"
#include "engine/physics/world.h"
#include "lib/graphics/display.h"
#include "lib/system/touch_blockers.h"

namespace ruxi::mini_game {
namespace {

int gameCount(int quick) {
    const char* wanted = std::getenv("RUXI_GAMES");
    return wanted ? std::atoi(wanted) : quick;
}

Vec2 placeOf(const Ref<DisplayObject>& object) {
    return object->localToContent({});
}

void moveTo(const Ref<DisplayObject>& object, Vec2 place, Vec2 velocity = {}) {
    object->x = place.x;
    object->y = place.y;
    physics::bodyOf(*object)->setLinearVelocity(velocity);
}

constexpr int olderTable = 0;

// A machine on top of the home screen, built anew for each seed.
struct PhysicsMachineTest : MachinesTest {
    // Its book would take the touches that a machine leaves.
    PhysicsMachineTest() { blockTouches(*addFullScreenColorBackground(stage(), {})); }
    ~PhysicsMachineTest() override { close(); }

    void close() {
        context.timerMgr.cancelAll();
        context.transMgr.cancelAll();
        if (machine) machine->removeSelf();
    }
    void openEggs(int seed) {
        close();
        random().seed(seed);
        machine = createMachine(stage(), {context, "egg_machine", "animal"});
        engine.advance(500);
    }
    void openTable(int table, int seed = 1) {
        close();
        random().seed(seed);
        const MachineSetup setup{context, "pinball", "animal"};
        machine = table == olderTable ? Ref<Machine>(create<OlderPinball>(setup))
                                      : Ref<Machine>(create<ExportedPinball>(setup, table));
        engine.advance(800 + 17 * (seed % 47));
    }
    void pull(int distance) {
        play("drag 1388,1560 1388," + std::to_string(1560 + distance) + " over 300ms");
    }
    bool launch(int distance = 200) {
        pull(distance);
        return advanceUntil([] { return bool(findShown("left-region")); }, 2000);
    }
    // Keeps the ball in the air in front of the nose, where it touches nothing.
    Ref<DisplayObject> parkBall() {
        const Ref<DisplayObject> ball = findShown("ball");
        physics::bodyOf(*ball)->setGravityScale(0);
        moveTo(ball, {688, 1100});
        return ball;
    }
    int score() const { return machine.as<Pinball>()->score(); }

    Context context;
    Ref<Machine> machine;
};

// --- The egg machine

int ballsOutOfTheBowl() {
    int count = 0;
    for (int ball = 0; ball < 10; ++ball)
        count += distance(placeOf(findShown("egg_machine/" + std::to_string(ball))),
                          placeOf(findShown("mixer"))) > 640;
    return count;
}

TEST_F(PhysicsMachineTest, everyPullOfTheLeverBringsOneBallThatOpens) {
    for (int game = 0; game < gameCount(5); ++game) {
        SCOPED_TRACE(game);
        if (game % 5 == 0) openEggs(game);
        play("tap \"trigger\"");
        ASSERT_TRUE(advanceUntil([] { return bool(findShown("prize")); }, 30000));
        play("tap \"trigger\"");
        ASSERT_TRUE(advanceUntil([] { return findShown("prize")->xScale > 1; }, 4000));
        engine.advance(2500);
        EXPECT_EQ(ballsOutOfTheBowl(), 1);
        play("tap \"prize\"\nwait 900ms");
        EXPECT_EQ(ballsOutOfTheBowl(), 0);
        EXPECT_TRUE(machine->currentRoleInfo()->isValid());
        play("tap \"btn_again\"\nwait 700ms\nexpect no \"prize\"");
    }
}

TEST_F(PhysicsMachineTest, aBallBelowTheClosedGateIsPutBackAndWinsNothing) {
    openEggs(1);
    play("tap \"trigger\"\nwait 2000ms");
    moveTo(findShown("egg_machine/3"), {768, 1520});
    moveTo(findShown("egg_machine/4"), {60, 1900});
    play("wait 100ms\nexpect no \"prize\"");
    EXPECT_EQ(ballsOutOfTheBowl(), 0);
}

TEST_F(PhysicsMachineTest, ballsThatDoNotComeOutAreMixedAgainAndThePrizeWaitsUntilItHasArrived) {
    openEggs(1);
    engine.advance(3000);
    for (int ball = 0; ball < 10; ++ball)
        moveTo(findShown("egg_machine/" + std::to_string(ball)), {600.0 + 40 * ball, 600});
    const Ref<Rect> plug = create<Rect>(768, 1340, 300, 100);
    physics::addBody(*plug, {.type = physics::BodyType::fixed});
    play("tap \"trigger\"\nwait 6000ms\nexpect no \"prize\"");
    const Ref<physics::Body> mixer = physics::bodyOf(*findShown("mixer"));
    ASSERT_TRUE(advanceUntil([&] { return !mixer->isSensor(); }, 3500));
    plug->removeSelf();
    ASSERT_TRUE(
        advanceUntil([] { return findShown("prize") && placeOf(findShown("prize")).y > 1600; }, 20000));
    play("tap 768,1640\nwait 1000ms\nexpect no \"btn_next\"");
}

TEST_F(PhysicsMachineTest, aMachineThatFollowsAnotherKeepsItsWorld) {
    for (const char* game : {"egg_machine", "pinball", "pinball2", "egg_machine"}) {
        open(game);
        EXPECT_TRUE(physics::isRunning() && physics::jointCount() > 0) << game;
    }
}

// --- Pinball

struct EveryTable : PhysicsMachineTest, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Pinball, EveryTable, testing::Values(1, 2, 3, olderTable));

TEST_P(EveryTable, keepsABallMovingInsideItsWallsUntilItDrains) {
    const int games = gameCount(4);
    const Bounds cabinet{90, 190, 1446, 2400};
    // The housing stops a pull at 200, but the older plunger goes on for 500.
    const int halfPull = GetParam() == olderTable ? 250 : 100;
    double timeInPlay = 0;
    for (int seed = 0; seed < games; ++seed) {
        SCOPED_TRACE(seed);
        openTable(GetParam(), seed);
        Random finger(seed);
        const Ref<DisplayObject> ball = findShown("ball");
        ASSERT_TRUE(launch(finger.whole(halfPull + 1, halfPull + 200)));
        const double start = engineTime();
        for (int resting = 0; !ball->isRemoved() && score() < OlderPinball::maxScore; engine.tick()) {
            ASSERT_TRUE(cabinet.contains(placeOf(ball))) << ball->x << ", " << ball->y;
            resting = physics::bodyOf(*ball)->linearVelocity().length() < 10 ? resting + 1 : 0;
            ASSERT_LT(resting, 120) << ball->x << ", " << ball->y;
            ASSERT_LT(engineTime() - start, 300000);
            if (!findShown("left-region")) {
                if (touches().isPressed(1)) play("release");
                engine.advance(1500);
                ASSERT_TRUE(launch()) << "it has fallen back";
            }
            if (finger.whole(1, 12) > 1) continue;
            if (touches().isPressed(1))
                touches().release(1, {768, 600}, engineTime());
            else
                touches().press(1, {finger.between(200, 1300), 600}, engineTime());
        }
        if (touches().isPressed(1)) play("release");
        timeInPlay += engineTime() - start;
    }
    EXPECT_GT(timeInPlay / games, GetParam() == olderTable ? 1000 : 3000);
}

TEST_P(EveryTable, canBePlayedOnAfterFingersHaveTornAtThePlunger) {
    for (int seed = 0; seed < gameCount(6); ++seed) {
        SCOPED_TRACE(seed);
        openTable(GetParam(), seed);
        Random hand(seed);
        for (int step = 0; step < 40; ++step, engine.advance(hand.between(16, 300))) {
            const int finger = hand.whole(1, 3);
            const Vec2 anywhere{hand.between(0, 1536), hand.between(-600, 2700)};
            if (!touches().isPressed(finger))
                touches().press(finger, placeOf(findShown("stick")), engineTime());
            else if (hand.whole(1, 3) > 1)
                touches().move(finger, anywhere, engineTime());
            else
                touches().release(finger, anywhere, engineTime());
        }
        for (const int finger : {1, 2, 3})
            if (touches().isPressed(finger)) touches().release(finger, {}, engineTime());
        engine.advance(3000);
        if (findShown("card") || findShown("left-region")) continue;
        const Ref<DisplayObject> ball = findShown("ball");
        EXPECT_TRUE(launch()) << ball->x << ", " << ball->y;
    }
}

TEST_P(EveryTable, handsABallThatFallsBackToThePlungerAgain) {
    openTable(GetParam());
    const Ref<DisplayObject> ball = findShown("ball");
    moveTo(ball, {1388, 660});
    play("wait 30ms\nexpect \"left-region\"");
    moveTo(ball, {1388, 1100});
    play("wait 2500ms\nexpect no \"left-region\"");
    EXPECT_NEAR(findShown("cover")->rotation, 0, 4);
    ASSERT_TRUE(launch());
    parkBall();
    engine.advance(700);
    EXPECT_NEAR(findShown("cover")->rotation, -100, 4);
}

TEST_P(EveryTable, letsAFingerKeepTheFlipperItRaised) {
    openTable(GetParam());
    const auto raised = [&](const std::string& lines) {
        play(lines + "\nwait 300ms");
        return std::string(findShown("left")->rotation < -45 ? "L" : "") +
               (findShown("right")->rotation > 45 ? "R" : "");
    };
    EXPECT_EQ(raised("press 300,900"), "") << "before the launch";
    play("release");
    ASSERT_TRUE(launch());
    parkBall();
    EXPECT_EQ(raised("press \"left-region\" finger 1"), "L");
    EXPECT_EQ(raised("press \"right-region\" finger 2"), "LR");
    EXPECT_EQ(raised("move 1200,900 finger 1\nrelease finger 1"), "R");
    EXPECT_EQ(raised("press 1000,500 finger 1\nrelease finger 2"), "R");
    EXPECT_EQ(raised("release finger 1"), "");
}

TEST_F(PhysicsMachineTest, thePlungerBobsUntilItIsTouchedAndIsPulledOnlyDownToItsHousing) {
    openTable(1);
    const Ref<DisplayObject> stick = findShown("stick");
    const auto swing = [&] {
        Bounds way{stick->x, stick->y, stick->x, stick->y};
        for (int tick = 0; tick < 60; ++tick, engine.tick()) way = way.united(placeOf(stick));
        return way.height();
    };
    EXPECT_NEAR(swing(), 90, 6);
    play("press 1388,1580\nmove 1000,2040\nwait 300ms\nmove 1388,900\nwait 300ms");
    EXPECT_NEAR(stick->contentBounds().yMin, findShown("stick-cover")->contentBounds().yMin - 50, 10);
    EXPECT_NEAR(stick->x, 1388, 1);
    play("release\nwait 2000ms");
    EXPECT_LT(swing(), 2);
}

TEST_F(PhysicsMachineTest, hitsScoreAndMoveTheBumperAndTheWatch) {
    openTable(3);
    ASSERT_TRUE(launch());
    const Ref<DisplayObject> ball = parkBall();
    const auto hit = [&](const char* target) {
        const int before = score();
        moveTo(ball, placeOf(findShown(target)) + Vec2{0, 170}, {0, -600});
        ASSERT_TRUE(advanceUntil([&] { return score() == before + 10; }, 500));
        parkBall();
    };
    hit("rubber1");
    EXPECT_LT(findShown("rubber1")->xScale, 1);
    hit("watch");
    const Ref<DisplayObject> pointer = findShown("pointer");
    EXPECT_TRUE(advanceUntil([&] { return pointer->rotation > 60; }, 300));
    play("wait 1000ms\nexpect text \"0 0 2 0\"");
    EXPECT_NEAR(pointer->rotation, -90, 6);
    EXPECT_EQ(findShown("rubber1")->xScale, 1);
}

TEST_F(PhysicsMachineTest, aLostBallPrintsACardThatCanBeTappedOnceItIsOut) {
    openTable(2);
    ASSERT_TRUE(launch());
    moveTo(findShown("ball"), {688, 1850}, {0, 2000});
    play("wait 2500ms\nexpect no \"ball\"\nexpect no \"left-region\"\ntap 688,1300\nexpect no \"btn_next\"");
    play(
        "wait 600ms\ntap \"card\"\nwait 400ms\ntap \"btn_again\"\nwait 1000ms\nexpect no \"card\"\nexpect no "
        "\"line\"");
    EXPECT_EQ(score(), 0);
    EXPECT_TRUE(launch());
}

TEST_F(PhysicsMachineTest, theOlderTableReplacesLostBallsUntilTheScoreIsFull) {
    openTable(olderTable);
    // No finger tears the plunger out of its lane.
    play("drag 1388,1560 300,300 1500,2040 100,1900 over 600ms\nwait 1000ms");
    for (const double end = engineTime() + 600000; !findShown("card"); engine.advance(100)) {
        ASSERT_LT(engineTime(), end);
        ASSERT_TRUE(findShown("ball"));
        ASSERT_LE(score(), OlderPinball::maxScore);
        if (findShown("ball")->y > 1440 && !findShown("left-region")) pull(200);
    }
    EXPECT_GE(score(), OlderPinball::maxScore);
    const int finalScore = score();
    ASSERT_TRUE(advanceUntil([] { return !findShown("ball"); }))
        << findShown("ball")->x << " " << findShown("ball")->y;
    EXPECT_EQ(score(), finalScore);
    play("wait 3000ms\nexpect no \"ball\"\ntap \"card\"\nwait 400ms\ntap \"btn_again\"\nwait 1000ms");
    EXPECT_TRUE(launch());
}

TEST_F(PhysicsMachineTest, aPupilFollowsOnAnEllipseAndShowsOnlyOnTheWhite) {
    const std::string folder = "assets/levels/godot/game/pinball/";
    const Ref<Eye> eye = create<Eye>(folder + "eye.png", folder + "eyeball.png", Vec2{20, 0});
    const std::pair<Vec2, Vec2> cases[] = {
        {{900, 0}, {85, 0}}, {{0, 900}, {20, 50}}, {{-300, 400}, {-19, 40}}, {{40, 40}, {20, 0}}};
    for (const auto& [target, pupil] : cases) {
        eye->stareAt({}, target);
        engine.advance(600);
        EXPECT_LT(distance(eye->pupilPlace(), pupil), 0.5) << target.x;
    }
    eye->stareAt({}, Vec2{900, 0});
    engine.advance(600);
    const Pixels shown = captureObject(*eye).value();
    const auto pixelAt = [&](int x) {
        return &shown.rgba[4 * (shown.width * shown.height / 2 + shown.width / 2 + x)];
    };
    EXPECT_GT(pixelAt(0)[0], 200) << "the white";
    EXPECT_LT(pixelAt(110)[0], 100) << "the pupil";
    EXPECT_EQ(pixelAt(130)[3], 0) << "beyond the white";
    eye->stopStaring();
    engine.advance(300);
    EXPECT_LT(distance(eye->pupilPlace(), {20, 0}), 0.5);
    eye->removeSelf();
}

TEST(PinballScoring, aBodyCountsOncePerContactAndAgainOnlyAfterAnotherAndAPause) {
    // "A" meets a bumper and "a" leaves it, "w" leaves a wall, and "." is 50 ms.
    const std::pair<std::string, int> cases[] = {{"A..A..a..A", 1}, {"Aa..A", 1},   {"Aaw.A", 1},
                                                 {"Aaw..A", 2},     {"AAaw..A", 1}, {"Aa..Aaw..A", 2}};
    const int bumper = 0, wall = 0;
    for (const auto& [events, expected] : cases) {
        HitCounter counter;
        double time = 0;
        int hits = 0;
        for (const char event : events) {
            if (event == '.') time += 50;
            if (event == 'A') hits += counter.began(&bumper, time);
            if (event == 'a' || event == 'w') counter.ended(event == 'a' ? &bumper : &wall);
        }
        EXPECT_EQ(hits, expected) << events;
    }
    EXPECT_EQ(scoreText(1230), "1 2 3 0");
    EXPECT_EQ(scoreText(10000), "10 0 0 0");
}

}  // namespace
}  // namespace ruxi::mini_game
