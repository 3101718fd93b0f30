/*
 * Tries the building blocks of the small games one by one: the table of games, clock, score,
 * endless strip, walking, draggable camera and behaviour tree. Most tests create a piece, let
 * engine time or fingers act on it and compare positions or the signals received. Pausing comes in
 * two forms, on the piece itself or through the shared game context. The behaviour tree needs no
 * engine and is judged by the order in which it calls its functions.
 */
#include "lib/start/set_up.h"
#include "lib/ui_fixture.h"
#include "spare/game/behaviour_tree.h"
#include "spare/game/camera_draggable.h"
#include "spare/game/endless_strip.h"
#include "spare/game/game_displays.h"
#include "spare/game/game_manager.h"
#include "spare/game/game_sounds.h"
#include "spare/game/rl_moving.h"

namespace ruxi::spare {
namespace {

struct GamePiecesTest : UiTest {
    GamePiecesTest() { setUpApp({}); }
};

TEST_F(GamePiecesTest, TheFactoryCreatesOnlyGamesOfItsTable) {
    int created = 0;
    const GameTable games{{"car", [&](const Ref<Group>& view) {
                               const auto game = std::make_shared<BaseGame>(view, "car");
                               game->context()->signals["game_create"].add([&](const Values&) { ++created; });
                               return game;
                           }}};
    PlainGameSounds sounds;
    sounds.startBg();
    sounds.cut();
    // A name outside the table is refused before any game is made, so the count below stays at 1.
    EXPECT_THROW(createGame(games, "../car", create<Group>()), ProgramError);
    createGame(games, "car", create<Group>())->exit();
    engine.advance(3000);
    EXPECT_EQ(created, 1);
    EXPECT_FALSE(SoundLoader.isPlaying("bg"));
    EXPECT_TRUE(SoundLoader.isPlaying("cut"));
    EXPECT_EQ(fruitGames("PEAR"),
              (std::vector<std::string>{"guess", "count", "balance", "postman", "cat", "pear"}));
}

TEST_F(GamePiecesTest, TheClockDoesNotCountAPauseAndRingsOnce) {
    const Ref<Clock> clock = create<Clock>(2);
    int rings = 0;
    clock->timesUp.add([&] { ++rings; });
    clock->start();
    engine.advance(1000);
    clock->pause();
    engine.advance(5000);
    // 1000 of 2000 have passed, so the hand is in the middle. The 5000 of the pause do not count:
    // it rings between 1900 and 2100 of running time.
    EXPECT_NEAR(clock->child("clock")->x, 0, 6);
    clock->start();
    engine.advance(900);
    EXPECT_EQ(rings, 0);
    engine.advance(200);
    clock->start();
    engine.advance(1000);
    EXPECT_EQ(rings, 1);
}

TEST_F(GamePiecesTest, TheScoreCountsUntilItIsOver) {
    const Ref<Score> score = create<Score>(create<Rect>(0, 0, 100, 100), 5);
    const Ref<Text> text = score->child(1).as<Text>();
    score->add();
    engine.advance(200);
    EXPECT_NEAR(text->xScale, 1.5, 0.05);
    score->add();
    score->over = true;
    // Ignored because over is set: two additions of 5 give 10, not 15.
    score->add();
    engine.advance(500);
    EXPECT_EQ(text->text(), " X 10");
    EXPECT_EQ(text->xScale, 1);
}

TEST_F(GamePiecesTest, TheStripWrapsOneTileInATick) {
    struct Case {
        double speed;
        int dir, ticks;
        double left;  // of all tiles, which are 100 wide and begin at 350
    };
    // Three tiles of 100 about x 500 begin at 350. One step of 30 to the left gives 320, and the
    // first tile moves to the end: 420. Eleven steps give 350 - 330 = 20, plus four wraps, again
    // 420. At speed 250 one tick gives 100, and a single wrap makes it 200, which shows that only
    // one tile moves in a tick.
    for (const Case& c :
         {Case{0, -1, 5, 350}, {30, -1, 1, 420}, {30, -1, 11, 420}, {30, 1, 1, 280}, {250, -1, 1, 200}}) {
        const Ref<EndlessStrip> strip =
            create<EndlessStrip>({"assets/images/scene/common/clock.png", c.speed, c.dir});
        strip->x = 500;
        for (int tick = 0; tick < c.ticks; ++tick) engine.tick();
        // Set before another tick, so that the expected position also proves that a paused strip
        // stands still.
        strip->pause = true;
        engine.tick();
        EXPECT_NEAR(strip->contentBounds().xMin, c.left, 1e-3) << c.speed << " for " << c.ticks;
        EXPECT_NEAR(strip->contentWidth(), 300, 1e-3);
        strip->removeSelf();
    }
}

TEST_F(GamePiecesTest, AWalkerTurnsAtAnEdgeUnlessSomeoneListens) {
    const Ref<GameContext> ctx = new GameContext;
    const Ref<Rect> duck = create<Rect>(0, 0, 10, 10);
    duck->xScale = 2;
    const Ref<RLMoving> walk = component::add<RLMoving>(
        *duck, {ctx, 1, [&] { return duck->x <= -200; }, [&] { return duck->x >= 100; }});
    std::vector<int> left, entered;
    walk->leaveEdge.add([&](int edge) { left.push_back(edge); });
    walk->move(10);
    engine.advance(500);
    // Turning mirrors the duck by the sign of its scale and keeps the size of 2.
    EXPECT_EQ(duck->xScale, -2);
    EXPECT_EQ(left, std::vector{1});

    const double x = duck->x;
    ctx->onPause();
    engine.advance(500);
    EXPECT_EQ(duck->x, x);
    ctx->onResume();
    // From here on someone listens for the edge, so the walker reports -1 for the left one and
    // walks on past -200 instead of turning.
    walk->enterEdge.add([&](int edge) { entered.push_back(edge); });
    engine.advance(1000);
    EXPECT_EQ(entered, std::vector{-1});
    EXPECT_LT(duck->x, -400);
}

TEST_F(GamePiecesTest, AFingerDragsTheWorldWithinBounds) {
    const Ref<Group> view = create<Group>(), world = createIn<Group>(*view);
    const Ref<Camera> camera = new Camera(view, CameraStyle::driving());
    camera->addLayer("world", world);
    makeDraggable(*camera, *createIn<Rect>(*world, 0, 0, 4000, 4000), Bounds{0, 0, 1000, 2000},
                  camera->position());
    camera->track();
    press(1, {900, 900});
    moveBy(1, -100, 50);
    EXPECT_EQ(world->localToContent({}), Vec2({-100, 50}));
    press(2, {400, 900});
    // Each finger adds its own movement: -100 from the first and -60 from the second.
    moveBy(2, -60, 0);
    EXPECT_EQ(world->localToContent({}), Vec2({-160, 50}));
    moveBy(1, -500, 0);
    // The drag asks for -660, but the camera stops at the bound of 1000. The world is then at 768,
    // half the screen width, minus 1000.
    EXPECT_EQ(world->x, 768 - 1000);
    camera->removeSelf();
}

TEST(BehaviourTreeTest, TheFirstBranchThatAppliesRuns) {
    const BehaviourTree tree(
        R"({"nodes": [{"type": "Start", "x": 3, "children": [{"type": "Selector", "children": [
        {"type": "Filter", "func": "HasMoney", "children": [{"type": "Sequence", "children": [
            {"type": "Action", "func": "BuySugar"}, {"type": "Action", "func": "BuyCar"}]}]},
        {"type": "Condition", "name": "Sleepy", "func": "Rest"},
        {"type": "Action", "func": "GoHome"}]}]}]})");
    // Only the function named by yes answers true. With HasMoney both purchases run although
    // BuySugar answers false, and Sleepy is not asked, so the filter alone decides whether its
    // branch applies. Without any true answer the selector reaches its last child.
    for (const auto& [yes, expected] :
         std::map<std::string, std::string>{{"", "HasMoney Sleepy GoHome "},
                                            {"Sleepy", "HasMoney Sleepy Rest "},
                                            {"HasMoney", "HasMoney BuySugar BuyCar "}}) {
        std::string calls;
        BehaviourTree::Actor actor;
        for (const std::string name : {"HasMoney", "BuySugar", "BuyCar", "Sleepy", "Rest", "GoHome"})
            actor[name] = [&calls, name, answer = name == yes] {
                calls += name + " ";
                return answer;
            };
        tree.run(actor);
        EXPECT_EQ(calls, expected);
    }
    // The tree itself is sound, but the actor lacks the functions it names, which shows only when
    // it runs. The faulty texts below are refused on construction.
    EXPECT_THROW(tree.run({}), ProgramError);
    for (const char* faulty : {"", R"({"nodes": []})", R"({"nodes": [{"type": "Action"}]})",
                               R"({"nodes": [{"type": "Start", "children": [7]}]})"})
        EXPECT_THROW(BehaviourTree{faulty}, ProgramError) << faulty;
}

}  // namespace
}  // namespace ruxi::spare
