/*
 * Lets a monkey touch the program at random and demands that no error is reported and that a way
 * home remains. letLoose() starts the program, has each round begun by the callback of the test,
 * lets the monkey play and then looks for the way back by itself. Whatever depends on the running
 * program therefore belongs in that callback, while servers and partners are set up before. The
 * last test works on the morphing screen alone and checks that its tray is still complete
 * afterwards.
 */
#include <gtest/gtest.h>

#include <array>
#include <filesystem>

#include "app/car/scene_draw/scene_draw.h"
#include "app/car/scene_game/scene_game.h"
#include "app/car/scene_level_select/scene_level_select.h"
#include "app/link_fixture.h"
#include "app/saved_cars.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/base/error.h"
#include "engine/device/events.h"
#include "engine/device/pollers.h"
#include "engine/display/touches.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/start.h"
#include "monkey.h"
#include "morphing_fixture.h"
#include "server/stand_in.h"

namespace ruxi {

namespace {

namespace fs = std::filesystem;

// clang-format off
const std::vector<std::string> controls = {
    "play", "gallery", "back", "drop", "next", "finish", "video", "camera", "bin", "close", "star",
    "paster-2", "paster-4", "drawing 1", "ui7-icon-x", "icon-1", "icon-2", "eraser2", "size",
    "draw_complete/back", "add", "add_new", "animal", "page 3", "photo", "test1", "game1", "game3",
    "template 1", "next_step", "undo", "game2", "trigger", "character 1", "character 4", "pig", "coin",
    "card", "btn_again", "btn_next", "link-on", "tv", "tv-on", "device-far", "device-tv", "alert-2",
    "tabs/eye", "tabs/mouth", "eye@1", "mouth@2", "share", "newest", "best", "downloaded", "mine",
    "download", "upload", "game4", "game5", "prize", "stick", "brush2", "confirm", "level 1", "level 2",
    "left", "right", "horn-off", "light-off", "pauseButton", "replay", "select", "refresh",
    "play_finish/draw", "restart",
    "wheel", "knob", "button_left", "button_right", "button_grab", "picker", "cheese"};
// clang-format on
const MonkeyOptions wholeProgram{.targets = controls, .goals = {"coin_hole"}};

// Other monkeys come with --gtest_shuffle --gtest_repeat=100.
void letLoose(int rounds, const std::function<void(int round)>& beginRound) {
    // The folder is emptied first, so that drawings and settings of an earlier run don't change
    // what the monkey meets.
    const fs::path home = fs::path(testing::TempDir()) / "ruxi-monkey";
    fs::remove_all(home);
    // The engine and the monkey share this seed, and the trace shows it with each failure, so that
    // the same run can be asked for again.
    const unsigned seed = testing::UnitTest::GetInstance()->random_seed();
    SCOPED_TRACE("seed " + std::to_string(seed));
    Engine engine({.headless = true, .home = home, .seed = seed});
    enterScenes();
    ASSERT_TRUE(startProgram({}, "home"));
    // A reported error becomes a failure of the test, but the round goes on, so one run can show
    // several.
    setErrorListener([](const ErrorEvent& error) { ADD_FAILURE() << error.message; });
    systemEvents().emit(SystemEvent::applicationStart);
    engine.advance(1500);

    Monkey monkey(engine, seed, wholeProgram);
    for (int round = 0; round < rounds; ++round) {
        // The callback usually changes the scene, and the 2000 ms let the new one arrive before
        // the first touch.
        beginRound(round);
        engine.advance(2000);
        monkey.play(400);
        engine.advance(3000);  // the last touch may have led somewhere
        // Of two questions before a way out, one says yes with its first button and one with its second.
        int answers = 0;
        // Home alone isn't enough: "play" has to be touchable too, which it isn't while something
        // covers it. Ten attempts are allowed.
        for (int taps = 0; taps < 10 && (scenes().currentName() != "home" || !findTouchable("play"));
             ++taps) {
            // The order matters, because the first button found is tapped and the others wait for
            // the next attempt. Questions come first, since they have to be answered before what
            // lies behind them can be reached.
            for (const char* way :
                 {"alert-1", "ui7-icon-x", "draw_complete/back", "result/back", "play_pause/back", "home",
                  "close", "restart", "pauseButton", "ui2-back-1", "back", "back1", "drop"}) {
                Ref<DisplayObject> button = findTouchable(way);
                if (!button) continue;
                // The count goes up just when a question is found: the first gets "alert-1", the
                // second "alert-2", the third "alert-1" again. If there is no second button, the
                // first one stays chosen.
                if (way == std::string_view("alert-1") && answers++ % 2)
                    if (const Ref<DisplayObject> other = findTouchable("alert-2")) button = other;
                // The touch is given straight to the display at the middle of the button and held
                // for 50 ms.
                const Vec2 place = button->contentBounds().centre();
                touches().press(1, place, engineTime());
                engine.advance(50);
                touches().release(1, place, engineTime());
                break;
            }
            // Time passes even if no button was found, as a scene may still be on its way in.
            engine.advance(3000);
        }
        // Ending here keeps the next round from starting somewhere unknown and blaming the wrong
        // screen.
        ASSERT_EQ(scenes().currentName(), "home") << "after round " << round;
        ASSERT_TRUE(findTouchable("play")) << "after round " << round;
    }
    setErrorListener(nullptr);
}

TEST(MonkeyTest, FindsNoErrorAndNoScreenWithoutAWayHome) {
    // Nothing is prepared, so each round starts on the home scene where the one before it ended.
    letLoose(5, [](int) {});
}

TEST(MonkeyTest, PlaysTheOnlineGallery) {
    // The server is declared before letLoose() runs, so it outlives all requests of the program.
    stand_in::Server server(testing::TempDir() + "server");
    const std::string picture = *encodePng({1, 1, {0, 0, 0, 255}});
    // Nine entries give the gallery something to show. One picture of a single pixel serves them
    // all.
    for (int i = 0; i < 9; ++i)
        server.share({{"thumb.png", picture},
                      {"data.json", "{\"info\":{}}"},
                      {"draw.pack", "\x02"},
                      {"check.sign", "-"}});
    letLoose(3, [&](int) {
        // letLoose() starts the program itself, so the address and the keys can't be set earlier
        // than in the round.
        app().config.network.baseURL = server.address();
        app().settings.apiKey = server.apiKey;
        app().settings.digestPrefix = server.digestPrefix;
        gotoScene(scene_info::webview());
    });
}

TEST(MonkeyTest, PlaysEveryMachine) {
    static constexpr std::array machines{"vending_machine", "fruit_machine", "slot_machine",
                                         "egg_machine",     "pinball",       "pinball2"};
    // Each machine gets two rounds in a row: rounds 0 and 1 give index 0, and rounds 10 and 11
    // give index 5.
    letLoose(2 * machines.size(), [](int round) {
        gotoScene(scene_info::mini_game({.typeName = "human", .gameName = machines[round / 2]}));
    });
}

TEST(MonkeyTest, DrawsTogetherAndServesAsATv) {
    connect::Service service({});
    auto near = std::make_unique<MemoryLink>("near");
    // The far ends are built while near still owns its link. The move below hands the link to the
    // bridge but leaves the object where it is, so their references stay good; near itself is null
    // from then on.
    FarEnd far("far", *near), tv("tv", *near, DeviceType::tv);
    bridge().open(std::move(near));
    // Both far ends say yes to whatever the program asks them. The answer has to name the mode of
    // the request, so that is read from the last message.
    const Subscription sayingYes = pollers().subscribe([&](Poll) {
        for (FarEnd* end : {&far, &tv}) {
            if (end->story().find("request") == std::string::npos) continue;
            end->signal(signalOf(*connect::readRequest(end->messages.back().data, "").mode, "answer_yes"));
            end->stroke(600, "", false);
        }
    });
    letLoose(4, [&](int round) {
        // Even rounds ask to draw together, odd ones to monitor.
        far.ask({.mode = round % 2 ? connect::Mode::monitor : connect::Mode::drawTogether});
        // The engine belongs to letLoose(), so it is reached through the global function. The wait
        // gives the question time to appear before it is answered.
        Play(engine()).line("wait 600ms");
        Play(engine()).line("tap \"alert-2\"");
        far.stroke(700, "", false);
    });
}

TEST(MonkeyTest, PlaysEveryGameForTwo) {
    using connect::Mode;
    connect::Service service({});
    auto near = std::make_unique<MemoryLink>("near");
    FarEnd far("far", *near);
    bridge().open(std::move(near));
    // The partner is mindless too.
    Mode mode = Mode::tutorial;
    Random chance(testing::UnitTest::GetInstance()->random_seed());
    const Subscription babbling = pollers().subscribe([&](Poll) {
        static constexpr std::array events{"remote_next",  "remote_undo",         "remote_end",
                                           "teacher_next", "student_review_pass", "student_undo_current_step",
                                           "teacher_end",  "student_complete"};
        // The partner is silent on any other screen, and otherwise speaks in about one poll of
        // twenty.
        if (scenes().currentName() != screenOf(mode) || chance.whole(1, 20) > 1) return;
        far.stroke(chance.whole(-900, 900), "", chance.whole(0, 1));
        far.signal(signalOf(mode, chance.pick(events)));
    });
    letLoose(5, [&](int round) {
        // The number of rounds has to match the five modes here. The tutorial comes twice because
        // round 1 plays the student and round 0 doesn't.
        mode = std::array{Mode::tutorial, Mode::tutorial, Mode::pingpong, Mode::cooperation, Mode::vs}[round];
        far.story();
        gotoScene({screenOf(mode), RemoteDrawParams{.originalDeviceId = "far", .isStudent = round == 1}});
    });
}

TEST(MonkeyTest, PaintsCars) {
    // Round 0 opens the scene with an empty name, round 1 with "1".
    letLoose(2, [](int round) { gotoScene(scene_info::draw({.sceneName = round % 2 ? "1" : ""})); });
}

TEST(MonkeyTest, DrivesEveryRoad) {
    // Rounds 0 to sectionCount each drive one entry of levelSetting(), which therefore has to hold
    // sectionCount + 1 of them. The round after that opens the level selection.
    letLoose(car::sectionCount + 2, [](int round) {
        // The monkey may have thrown the last one away.
        if (!car::newestCar()) car::saveCar(car::whollyPaintedCar());
        gotoScene(round > car::sectionCount ? scene_info::level_select()
                                            : scene_info::game({.levelInfo = car::levelSetting()[round]}));
        // Mindless fingers alone would hardly leave the garden.
        engine().advance(1500);
        // The level selection has no "right" pedal to hold.
        if (round > car::sectionCount) return;
        // Finger 11 holds the pedal down, and it has to lift before the monkey begins.
        touches().press(11, findTouchable("right")->worldPlace(), engineTime());
        // Rounds 1, 5, 9 and so on drive for 15000 ms, so the monkey also meets places further
        // along the road.
        engine().advance(round % 4 == 1 ? 15000 : 4000);
        touches().release(11, touches().placeOf(11), engineTime());
    });
}

using MonkeyMorphingTest = morphing::ScreenTest;

TEST_F(MonkeyMorphingTest, LosesNoVariant) {
    const unsigned seed = testing::UnitTest::GetInstance()->random_seed();
    SCOPED_TRACE("seed " + std::to_string(seed));
    open({.roleName = "animal"});
    // Hiding the parent takes away all that lies in the same group, so the monkey stays on this
    // screen for its 5000 steps.
    findShown("finish")->parent()->isVisible = false;  // no way out
    Monkey(engine, seed, wholeProgram).play(5000);
    // Movements begun by the last touches run out first; after that no dragged copy may remain.
    engine.advance(1000);

    ASSERT_EQ(scenes().currentName(), "morphing");
    EXPECT_FALSE(findShown("dragged"));
    const Combination animal(roleFolder("animal"));
    for (std::size_t type = 0; type < animal.types().size(); ++type)
        for (const std::string& variant : animal.data().bones[type]) {
            // A variant that was put on leaves a gap in the tray, and pull() would throw there.
            // The one being worn is therefore only compared.
            if (page().getCurrentCombinationKey()[type] != variant) putOn(variant);
            EXPECT_EQ(page().getCurrentCombinationKey()[type], variant);
        }
}

}  // namespace

}  // namespace ruxi
