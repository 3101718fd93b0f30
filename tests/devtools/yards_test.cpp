/*
 * Plays levels through the yard host, without a screen, and checks triggers, orders, sounds, tips,
 * sub-levels, the car and the camera together. Most tests open a level, bring the cart to named
 * stations whose triggers run orders, and read the outcome from the variables of the level or from
 * the calls the host has noted. Triggers and variables keep their state while a level is open, so
 * later lines in a test often depend on the stations visited before.
 */
#include "devtools/trials/levels_trial.h"
#include "engine/base/random.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

using Calls = std::vector<std::string>;

struct YardsTest : YardFixture {
    // A variable that has not been set reads as an empty text. Several tests join texts, so that
    // one comparison also shows which orders have not run.
    std::string text(const std::string& name) const { return variable(name).toText(); }
    // The cart comes to a station from the left (-1) or right (1), and leaves it to either side.
    void pass(const std::string& name, int from = -1, int to = 1) {
        // The cart is put down at each place and does not roll there. With -1 and 1 it stands at
        // -100, 100 and 450 from the station; with -1 and -1 it turns back at -100 without
        // crossing, and ends at -450.
        for (const double beside : {from * 100, to * 100, to * 450}) driveTo(name, beside);
    }
    void openAndRest(const std::string& levelName) {
        open(levelName);
        // Opening runs no tick, so this gives the cart time to come to rest and the triggers of
        // the start time to fire.
        wait(300);
    }
};

TEST_F(YardsTest, TheCartDrivesToTheGoalAndStopsOnlyForTheKite) {
    openRoad({{"road/levelstart", "road/level1", "road/level2", "road/level12", "road/levelend"}, false});
    hold(1, 45000);
    paintKite();
    wait(500);
    hold(1, 15000);
    // The list has to hold this one call, so no other request may have gone unanswered on the way.
    EXPECT_EQ(host->unansweredCalls(), Calls{"finish"}) << cartPlace().x;
    EXPECT_FALSE(host->isCarControllable());
    EXPECT_NEAR(cart().getLinearSpeed(), 0, 1);
}

TEST_F(YardsTest, EveryShippedLevelIsSetUpWithoutAWordAndLeavesNothingBehind) {
    std::vector<YardOptions> levels;
    for (int number = 1; number <= 12; ++number)
        levels.push_back(
            {{"road/levelstart", "road/level" + std::to_string(number), "road/levelend"}, false});
    for (const std::string& yard : yards()) levels.push_back({{yard}});
    // Gathers the counts that a forgotten object, frame listener, body or stage child would raise,
    // so that one comparison covers them all.
    const auto leftOver = [] {
        return std::tuple(RefCounted::liveObjects(), enterFrame().count(), lateFrame().count(),
                          physics::bodyCount(), stage().count());
    };
    Random chance;
    // A fixed seed gives the same stations and waits in each run, so a failure can be repeated.
    chance.seed(1);
    for (const YardOptions& level : levels) {
        // The middle name tells the levels apart: of three names it is the second, the numbered
        // one, and of a single name it is that name.
        const std::string name = level.levelNames[level.levelNames.size() / 2];
        const auto visit = [&](int stations) {
            testing::internal::CaptureStderr();
            EXPECT_NO_THROW(openRoad(level)) << name;
            EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << name;
            // If opening threw, host is still empty, because openRoad closes the old one before it
            // makes the new one. The capture has ended by then, so the next visit can start its
            // own.
            if (!host) return;
            for (int station = 0; station < stations; ++station) {
                cart().setPosition({1500.0 + station * 450, groundY - 120});
                wait(50);
            }
            // Closing at a changing moment catches levels with delayed orders, sounds or movements
            // still under way.
            wait(chance.whole(0, 500));
            close();
            wait(1000);  // a loading overlay takes so long to go
        };
        // The first visit makes what lasts for the whole run.
        visit(level.admitsAllActions ? 26 : 0);
        const auto before = leftOver();
        // The second visit stops at a random station, so the level also has to clean up when part
        // of its triggers have not fired.
        visit(level.admitsAllActions ? chance.whole(1, 26) : 0);
        EXPECT_EQ(leftOver(), before) << name;
    }
}

TEST_F(YardsTest, AnErrorAtSetUpReachesTheHostAndLeavesNoWorld) {
    // The same level opens without an error in other tests, where the second option is left at its
    // default. Here the constructor throws, so the fixture gets no host to close, and the world
    // and the cart must be gone without its help.
    EXPECT_THROW(openRoad({{"trials/logic"}, false}), ProgramError);
    EXPECT_FALSE(physics::isRunning());
    EXPECT_FALSE(shown("cart"));
}

TEST_F(YardsTest, TheCarFiresTriggersOnceOrAgainAndBySide) {
    struct Case {
        const char* station;
        int from, to;
        const char *variable, *value;
    };
    // The rows build on each other. The first pass of "sides" comes and leaves on the right, so
    // came stays empty while went becomes "right". The third row leaves to the left and still
    // finds "right", as that trigger fires once. The triggers of "sidesAgain" follow each new
    // pass.
    const Case cases[] = {{"once", -1, 1, "once", "ended"},
                          {"again", -1, 1, "again", "left"},
                          {"sides", 1, 1, "came", ""},
                          {"sides", -1, -1, "came", "left"},
                          {"sides", -1, -1, "went", "right"},
                          {"sidesAgain", 1, -1, "comes", "right"},
                          {"sidesAgain", -1, -1, "comes", "left"},
                          {"sidesAgain", 1, -1, "goes", "left"}};
    openAndRest("trials/triggers");
    EXPECT_EQ(text("loaded"), "yes");
    // Else the cart, whose middle is lower, would count as coming from below.
    object("sides")->y = groundY - 20;
    driveTo("again");
    EXPECT_EQ(text("again"), "first");
    driveTo("start");
    driveTo("again");
    EXPECT_EQ(text("again"), "later");
    driveTo("start");
    for (const Case& step : cases) {
        pass(step.station, step.from, step.to);
        EXPECT_EQ(text(step.variable), step.value) << step.station;
    }
    // Writing another value first shows whether the trigger fires again: if it did, "ended" would
    // replace "spent".
    run("set,once=spent");
    pass("once");
    EXPECT_EQ(text("once"), "spent");
}

TEST_F(YardsTest, BodiesCountersAndFingersFireTriggers) {
    open("trials/triggers");
    wait(2500);
    // Three variables in one text: "began", "yes" and "four".
    EXPECT_EQ(text("hit") + text("parted") + text("bounces"), "beganyesfour");
    wait(1500);
    EXPECT_EQ(text("bounces"), "six");

    driveTo("touched");
    press("touched");
    EXPECT_EQ(text("touched"), "yes");
    run("set,touched=spent");
    press("touched");
    EXPECT_EQ(text("touched"), "spent");

    driveTo("button");
    touches().press(1, object("button")->worldPlace(), 0);
    EXPECT_EQ(text("button"), "down");
    // The finger is lifted far from the button, which must still learn of it. No tick passes
    // between press and release, so the orders run within the touch calls.
    touches().release(1, {10, 900}, 0);
    EXPECT_EQ(text("button"), "up");
}

TEST_F(YardsTest, ConditionsCountersAndEventsSteerOrders) {
    openAndRest("trials/logic");
    // The first pass comes without the key and must do nothing; the same door is tried again after
    // the key station.
    pass("door");
    EXPECT_EQ(text("passed"), "");
    for (const char* station : {"key", "door", "each", "step", "step"}) pass(station);
    EXPECT_EQ(text("passed") + text("compared") + text("steps"), "yes");
    // An alpha is not negative, so the sum is 0 only if both objects have become invisible.
    EXPECT_EQ(object("red")->alpha + object("blue")->alpha, 0);
    pass("step");
    EXPECT_EQ(text("steps"), "three");

    pass("listen");
    wait(2000);
    EXPECT_EQ(text("drum") + text("parted"), "hityes");
    pass("bell");
    EXPECT_EQ(text("heard"), "ring");
    run("set,heard=spent");
    for (const char* station : {"bell", "coin", "coin"}) pass(station);
    EXPECT_EQ(text("heard"), "spent");
    // The coin station was passed twice, but countCoin is there once.
    EXPECT_EQ(host->unansweredCalls(), (Calls{"gameFailed", "gameFailed", "countCoin"}));
}

TEST_F(YardsTest, ATapOnATipTellsTheGameAndRunsItsOrders) {
    openAndRest("trials/logic");
    Ref<DisplayObject> teller;
    // Keeps the object sent with the signal, to show below that it is the one the tip was made for
    // and not the tip itself.
    ctx().signals["go"].add([&](const Values& argument) { teller = argument["target"].object(); });
    driveTo("fan");
    const Vec2 way = shown("go")->worldPlace() - cart().getBody()->worldPlace();
    // The tip stands to the right of the cart's body and above it, as a negative y points upwards.
    EXPECT_LT(distance(way, {216.5, -125}), 5);
    press("go");
    EXPECT_EQ(text("tip"), "go");
    EXPECT_EQ(teller, object("fan"));
    EXPECT_FALSE(shown("go"));
    driveTo("think");
    press("thinking");
    EXPECT_EQ(text("tip"), "idea");

    // Tips over a vehicle go with it.
    const Ref<levels::LevelContext> ferry = ctx().addSubLevel(object("key"));
    // The sub-level gets a cart of its own beside the main one. The order finds it through
    // role=key, the object for which the sub-level was made.
    ferry->car = createIn<levels::Cart>(*cart().parent());
    run("tips2,role=key");
    EXPECT_TRUE(shown("thinking"));
    ferry->car->removeSelf();
    wait(50);
    EXPECT_FALSE(shown("thinking"));
}

TEST_F(YardsTest, DelayedOrdersWaitInAPauseAndEndWithTheirSubLevel) {
    openAndRest("trials/logic");
    const Ref<levels::LevelContext> subLevel = ctx().addSubLevel(object("key"));
    // Three cases in one line: a delayed order of the level, a delayed order inside another one
    // whose target is removed before it is due, and one that writes at once into the variables of
    // the sub-level.
    run("set,a=1,delay=100;let,targets=key,order={set,b=1},delay=100,target=red;set,c=1,context=key");
    levels::runActions(*subLevel, "set,d=1,delay=100", object("key"));
    object("red")->removeSelf();
    host->togglePause();
    // Given during the pause, so its delay must not begin to run before the level does.
    run("set,late=1,delay=100");
    wait(500);
    EXPECT_EQ(text("a") + text("late") + subLevel->variables["d"].toText(), "");
    host->togglePause();
    wait(150);
    // The expected text reads a and late, a comma, then b and c. c is empty here because
    // context=key has put it into the sub-level.
    EXPECT_EQ(text("a") + text("late") + "," + text("b") + text("c"), "11,1")
        << "the object that has gone was not needed";
    EXPECT_EQ(subLevel->variables["c"].toText() + subLevel->variables["d"].toText(), "11");
    close();
    EXPECT_TRUE(subLevel->isRemoved());
}

TEST_F(YardsTest, OrdersThatRunEachOtherAreStopped) {
    expectUnhandledErrors();
    openAndRest("trials/logic");
    const long errors = unhandledErrorCount();
    run("event_register,event=x,listener={event_dispatcher,event=x;event_dispatcher,event=x}");
    run("event_dispatcher,event=x;set,after=yes");
    // The endless chain has to end in a single error, although the listener dispatches twice, and
    // the orders after it still run.
    EXPECT_EQ(unhandledErrorCount(), errors + 1);
    EXPECT_EQ(text("after"), "yes");

    // Doubled in every tick, these would fill the memory within a second.
    run("event_register,event=y,listener={event_dispatcher,event=y,delay=1;event_dispatcher,event=y,delay="
        "1}");
    run("event_dispatcher,event=y");
    wait(250);
    // Fourteen doublings alone would give 16384 waiting orders, which is over this limit.
    EXPECT_LT(RefCounted::liveObjects(), 10000);
}

TEST_F(YardsTest, EffectsPlayAndTheLastMusicWins) {
    openAndRest("trials/sounds");
    driveTo("effect");
    ASSERT_TRUE(SoundLoader.isPlaying("car_speak"));
    EXPECT_DOUBLE_EQ(SoundLoader.plays("car_speak").front().volume(), 0.5);
    driveTo("rain");
    wait(3000);
    EXPECT_TRUE(SoundLoader.isPlaying("car_weather_rain"));
    driveTo("dry");
    EXPECT_FALSE(SoundLoader.isPlaying("car_weather_rain"));

    pass("music");
    // Keeps the play itself, so that the next pass can show that the same music goes on and is not
    // started anew.
    const SoundPlay music = soundOn(2);
    pass("music");
    EXPECT_TRUE(music.isActive());
    driveTo("twice");
    wait(300);
    EXPECT_FALSE(soundOn(2).isActive());
    wait(1000);
    // Comparing the whole list shows that the last music plays once, and that this one play is the
    // one on channel 2.
    EXPECT_EQ(SoundLoader.plays("car_minigame_train_move"), std::vector{soundOn(2)});
    EXPECT_FALSE(SoundLoader.isPlaying("car_truck_moving1"));
    driveTo("music");
    // Set while the change to the new music is under way, so the new music must not come in at its
    // end.
    app().config.music_state = false;
    wait(1000);
    EXPECT_FALSE(soundOn(2).isActive()) << "switched off during the cross-fade";
    driveTo("silence");
    driveTo("music");
    // Music is still switched off, so channel 2 stays silent whatever sound is named for it.
    run("audio,name=car_speak,channel=2");
    EXPECT_FALSE(soundOn(2).isActive());
}

TEST_F(YardsTest, OrdersSteerTheCarAndTakeItsControls) {
    openAndRest("trials/car");
    driveTo("fast");
    EXPECT_TRUE(cart().isPowering());
    EXPECT_EQ(cart().getMaxSpeed(), 350);
    driveTo("slow");
    EXPECT_FALSE(cart().isPowering());
    EXPECT_EQ(cart().getMaxSpeed(), 150);
    driveTo("brake");
    // driveTo has stopped the cart before, so this speed comes from the order of the station.
    EXPECT_GT(cart().getLinearSpeed(), 50);
    driveTo("light");
    EXPECT_FLOAT_EQ(physics::bodyOf(*cart().wheels().front())->gravityScale(), 0.6);
    driveTo("potion");
    EXPECT_EQ(physics::bodyOf(*cart().getChassis())->gravityScale(), 1);
    driveTo("grow");
    EXPECT_EQ(host->unansweredCalls(), (Calls{"setLifeBarVisible true", "setGunReadyIndicatorVisible false",
                                              "healing 20", "setScale 2"}));

    for (const char* station : {"wait", "ride", "coast"}) {
        driveTo(station);
        EXPECT_FALSE(host->isCarControllable()) << station;
        // The comparison goes through std::string, because two const char pointers would be
        // compared by address.
        EXPECT_EQ(cart().isPowering(), station != std::string("wait")) << station;
        wait(1500);
        EXPECT_TRUE(host->isCarControllable()) << station;
        EXPECT_FALSE(cart().isPowering()) << station;
    }
}

TEST_F(YardsTest, TheCartJumpsOnlyFromTheGround) {
    openAndRest("trials/car");
    wait(500);
    const auto fallingSpeed = [&] { return physics::bodyOf(*cart().getBody())->linearVelocity().y; };
    press("jump", 200);
    EXPECT_TRUE(cart().isInTheAir());
    const double before = fallingSpeed();
    press("jump");
    // Falling is a positive speed. A second jump in the air would have turned it upwards and made
    // the number smaller.
    EXPECT_GT(fallingSpeed(), before);
    wait(2000);
    EXPECT_FALSE(cart().isInTheAir());
}

TEST_F(YardsTest, AGameHandsObjectsAndControlUpdatesToItsActions) {
    openAndRest("trials/triggers");
    const Ref<levels::Action> control = levels::runAction(ctx(), "car_ctrl,dir=1", object("start"));
    control->onControlUpdate({.value = 3, .speedScale = 2});
    // Both numbers fit a base of 250: a value of 3 counts as 1, and 1 * 2 * 250 is 500, while 0.5
    // * 250 is 125.
    EXPECT_EQ(cart().getMaxSpeed(), 500);
    control->onControlUpdate({.value = 0.5});
    EXPECT_EQ(cart().getMaxSpeed(), 125);

    // The object to meet is not named in the order but handed over by the caller as ext_with.
    levels::runAction(ctx(), "collide_began,with=_nil,repeatable=false,order={set,met=yes}", object("drum"),
                      {{"ext_with", object("ball")}});
    wait(1500);
    EXPECT_EQ(text("met"), "yes");
    run("set,met=spent");
    wait(3000);
    EXPECT_EQ(text("met"), "spent");
}

TEST_F(YardsTest, TheCarChangesOverToAnotherGameAndBack) {
    struct Ferry : levels::Game {
        SignalHub hub;
        SignalHub& signals() override { return hub; }
    };
    openAndRest("trials/car");
    const Ref<levels::LevelContext> ferry = ctx().addSubLevel(object("grow"));
    ferry->game = new Ferry;
    ferry->car = createIn<levels::Cart>(*cart().parent());
    run("get_in,context=grow");
    // Getting in turns the relation round: the ferry was added as a sub-level of this level and is
    // now its parent, until get_out undoes it.
    EXPECT_EQ(ctx().parent, ferry);
    run("get_out,context=grow");
    EXPECT_FALSE(ctx().parent);
    EXPECT_EQ(host->unansweredCalls(), (Calls{"beforeGetin", "afterGetin", "beforeGetout", "afterGetout"}));
}

TEST_F(YardsTest, TheCameraReportsEveryGlideAndZoom) {
    openAndRest("trials/car");
    Camera& camera = *ctx().host->camera;
    int reports = 0;
    const auto report = [&] { ++reports; };
    camera.setFocus(cart().getFocusObject(), 0.01, report);
    // A zoom by 0 changes nothing and must report all the same, or a caller waiting for it would
    // wait for ever.
    camera.scaleBy(0, 0.03, report);
    wait(20);
    EXPECT_EQ(reports, 2);
    camera.setFocus(object("fast"), 0, report);
    // Replaces the glide to "fast" before a tick has run. That one must still report, which makes
    // 2 + 3 = 5 reports.
    camera.setFocus(object("slow"), 0.01, report);
    camera.scaleBy(-0.3, 0.03, report);
    wait(4000);
    EXPECT_EQ(reports, 5);
    EXPECT_LT(distance(object("slow")->worldPlace(), camera.position()), 1);
    EXPECT_NEAR(camera.getLayer("grounds")->xScale, 0.7, 0.009);
}

}  // namespace
}  // namespace ruxi::devtools
