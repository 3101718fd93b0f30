/*
 * Drives the car into the games that take it out of the player's hands, plays them through their
 * panels and checks that the car comes back. The fixture turns gestures such as holding, circling
 * and sliding into touches, one engine tick at a time, each until a condition holds or a time
 * limit ends it. Three road sections know how to play themselves to the end; the other games are
 * started at stations of one level. A gesture needs its control on the screen, so the panel is
 * awaited first.
 */
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/games/controlled/control.h"
#include "levels/games/controllers/controller_joystick.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"
#include "monkey.h"
#include "yard_fixture.h"

namespace ruxi::devtools {

namespace {

using namespace levels;
using Condition = std::function<bool()>;

struct ControlledGamesTest : YardFixture {
    // The condition is asked before each tick, so one that already holds costs no time. The limit
    // is engine time, and the last answer is returned even when it runs out.
    bool until(const Condition& condition, double limit = 20000) {
        for (double time = 0; time < limit && !condition(); time += tickTime) engine.tick();
        return condition();
    }
    // A game takes the car away when it starts and gives it back when it ends, so this also tells
    // whether a game is over.
    bool hasCar() const { return host->isCarControllable(); }

    // Of the panel that is on the screen; empty while none is.
    Ref<DisplayObject> control(const std::string& name) const {
        // A hidden panel may still be in the group with its controls below the lower edge of the
        // screen, so the place decides too.
        for (const Ref<DisplayObject>& view : ctx().host->ui.miniGameGroup->children())
            if (Ref<DisplayObject> found = shown(name, *view.as<Group>()))
                if (found->worldPlace().y < screen().B) return found;
        return {};
    }
    void awaitPanel(const std::string& name) {
        // A failed assertion leaves only this helper; callers that must stop as well have to check
        // for it.
        ASSERT_TRUE(until([&] { return bool(control(name)); })) << name;
        wait(400);
    }

    // The place is taken once, so the finger stays put even if the button moves or its panel goes.
    // The tick after the release lets the game act on it before the caller looks.
    bool holdUntil(const Ref<DisplayObject>& button, const Condition& condition, double limit = 20000) {
        const Vec2 place = button->worldPlace();
        touches().press(1, place, engineTime());
        const bool isMet = until(condition, limit);
        touches().release(1, place, engineTime());
        engine.tick();
        return isMet;
    }
    // The condition never holds, so the time limit of 50 ms makes the tap.
    void tap(const std::string& name) {
        holdUntil(
            control(name), [] { return false; }, 50);
    }

    // A finger circles `centre` from `from`, by `step` degrees a tick and `most` in all, and stays there.
    bool circleUntil(Vec2 centre, Vec2 from, double step, double most, const Condition& condition,
                     double limit) {
        Vec2 place = from;
        touches().press(1, place, engineTime());
        const double radius = distance(centre, from),
                     start = std::atan2(from.y - centre.y, from.x - centre.x);
        for (int tick = 1; tick * tickTime < limit && !condition(); ++tick) {
            // With a step of 6 and a most of 60 the finger arrives after ten ticks and then rests
            // at 60 degrees. A negative step goes round the other way.
            const double angle = start + radians(std::clamp(tick * step, -most, most));
            place = centre + Vec2{std::cos(angle), std::sin(angle)} * radius;
            touches().move(1, place, engineTime());
            engine.tick();
        }
        const bool isMet = condition();
        touches().release(1, place, engineTime());
        return isMet;
    }
    // The huge limit lets the finger go round for as long as the time allows.
    bool crankUntil(double step, const Condition& condition, double limit = 20000) {
        return circleUntil(control("base")->worldPlace(), control("knob")->worldPlace(), step, 1e9, condition,
                           limit);
    }
    void crank(double step, double time) {
        crankUntil(
            step, [] { return false; }, time);
    }
    // Starts 250 above the hub and reaches the angle in ten ticks, whatever its size; then the
    // wheel is held there.
    bool steerUntil(double angle, const Condition& condition, double limit = 20000) {
        const Vec2 hub = control("wheel")->worldPlace();
        return circleUntil(hub, hub - Vec2{0, 250}, angle / 10, std::abs(angle), condition, limit);
    }
    // The finger moves evenly: 200 in 40 ticks is 5 a tick. A negative way slides to the left.
    void slide(double way, int ticks) {
        const Vec2 from = control("knob")->worldPlace();
        touches().press(1, from, engineTime());
        for (int tick = 1; tick <= ticks; ++tick) {
            engine.tick();
            touches().move(1, from + Vec2{way * tick / ticks, 0}, engineTime());
        }
        touches().release(1, from + Vec2{way, 0}, engineTime());
    }

    void loadParcels() {
        const Ref<DisplayObject> magnet = object("magnet"), full = object("magnet_full");
        // A trip goes right with what hangs on the magnet, lets go there only if the level has set
        // `open`, then grabs again and goes left until the magnet is full. The panel vanishes when
        // the game is over, which is why `button_grab` is looked up anew before each use; eight
        // trips are the most.
        for (int trip = 0; trip < 8 && control("button_grab"); ++trip) {
            holdUntil(
                control("button_right"), [] { return false; }, 6000);
            if (variable("open").toText() == "true" && control("button_grab")) tap("button_grab");
            wait(1500);
            if (!control("button_grab")) return;
            tap("button_grab");
            holdUntil(
                control("button_left"), [&] { return full->isVisible; }, 6000);
        }
    }

    // `control` is the name that shows the panel to be up, and `play` brings the game to its end
    // from wherever it stands.
    struct Section {
        std::string name, control;
        std::function<void()> play;
    };
    const Condition isOver = [this] { return hasCar(); };
    const Section ferry{"road/level8", "wheel", [this] { steerUntil(60, isOver); }};
    const Section crane{"road/level9", "button_grab", [this] { loadParcels(); }};
    const Section lift{"road/level11", "knob", [this] { crankUntil(6, isOver); }};

    // The road holds only this section between a start and an end. Driving right is enough to
    // reach the game, which then takes the car.
    void driveInto(const Section& section) {
        openRoad({{"road/levelstart", section.name, "road/levelend"}, false});
        wait(300);
        ASSERT_TRUE(holdUntil(shown("right"), [this] { return !hasCar(); }));
        awaitPanel(section.control);
    }
    void finish(const Section& section) {
        // A monkey may have won already; then the panel is gone and there is nothing left to play.
        if (control(section.control)) section.play();
        ASSERT_TRUE(until(isOver));
        wait(4000);
        holdUntil(
            shown("left"), [] { return false; }, 2500);  // nothing is there to fall from
        holdUntil(shown("right"), [this] { return ctx().game->gameFinished; });
        EXPECT_TRUE(ctx().game->gameFinished) << cartPlace().x << ", " << cartPlace().y;
    }

    void startAt(const std::string& station, const std::string& controlName) {
        open("trials/games");
        driveTo(station);
        awaitPanel(controlName);
    }
    Ref<Control> game(const std::string& triggerID) const {
        for (const Ref<Control>& found : ctx().insertedGames.all<Control>())
            if (found->triggerID == triggerID) return found;
        return {};
    }
};

TEST_F(ControlledGamesTest, EachSectionIsPlayedToTheGoalAlsoAfterAMonkey) {
    const unsigned seed = testing::UnitTest::GetInstance()->random_seed();
    // A monkey time of 0 gives the plain game, so both cases run through the same code.
    for (const Section* section : {&ferry, &crane, &lift})
        for (const double monkeyTime : {0, 60000}) {
            SCOPED_TRACE(section->name + ", seed " + std::to_string(seed) + (monkeyTime ? ", monkey" : ""));
            // `driveInto` asserts inside itself, and without this check a failed start would be
            // followed by touches on controls that are not there.
            ASSERT_NO_FATAL_FAILURE(driveInto(*section));
            MonkeyOptions onThePanel{.targets = {section->control}, .fingers = 3};
            if (section == &crane) onThePanel.targets = {"button_left", "button_right", "button_grab"};
            Monkey(engine, seed, onThePanel).playUntil(isOver, monkeyTime);
            wait(1500);
            finish(*section);
        }
}

TEST_F(ControlledGamesTest, LeavingInTheMiddleOfAGameLeavesNothing) {
    // Counts everything a game could forget: objects, frame listeners, bodies, joints and children
    // of the stage.
    const auto leftOver = [] {
        return std::tuple(RefCounted::liveObjects(), enterFrame().count(), lateFrame().count(),
                          physics::bodyCount(), physics::jointCount(), stage().count());
    };
    for (const Section* section : {&ferry, &crane, &lift}) {
        const auto visit = [&] {
            driveInto(*section);
            const Vec2 place = control(section->control)->worldPlace() - Vec2{0, 80};
            // The finger is still down when the game is removed and is lifted only after closing,
            // so the touch must not reach into what has gone.
            touches().press(1, place, engineTime());
            for (int step = 1; step < 20; ++step) {
                touches().move(1, place + Vec2{step * 10.0, 0}, engineTime());
                engine.tick();
            }
            ctx().removeSelf();
            EXPECT_FALSE(SoundLoader.isPlaying("car_mini_boatmove"));
            close();
            touches().release(1, place, engineTime());
            wait(1000);
        };
        visit();
        // The first visit may load things that stay for good. Only the second has to leave the
        // counts as they were.
        const auto before = leftOver();
        visit();
        EXPECT_EQ(leftOver(), before) << section->name;
    }
}

TEST_F(ControlledGamesTest, TheFerryCarriesTheCarOnlyWhileItIsSteered) {
    driveInto(ferry);
    const Ref<DisplayObject> boat = object("ferry");
    const double berth = boat->x, seat = cartPlace().x - boat->x;
    // Steering the wrong way must not push the ferry out of its berth.
    steerUntil(-60, isOver, 2000);
    wait(400);
    EXPECT_NEAR(boat->x, berth, 5);
    ASSERT_TRUE(
        steerUntil(60, [&] { return boat->x > berth + 300 && SoundLoader.isPlaying("car_mini_boatmove"); }));
    // The ferry may run on for a moment after the wheel is let go; from then on it has to stand
    // still, with the car in its seat and the sound off.
    wait(200);
    const double adrift = boat->x;
    wait(1000);
    EXPECT_NEAR(boat->x, adrift, 1);
    EXPECT_NEAR(cartPlace().x - boat->x, seat, 5);
    EXPECT_FALSE(SoundLoader.isPlaying("car_mini_boatmove"));
}

TEST_F(ControlledGamesTest, TheMagnetShowsAParcelLiftsItAndLetsItFall) {
    driveInto(crane);
    const Ref<DisplayObject> parcel = object("parcel3");
    const double rest = parcel->y;
    ASSERT_TRUE(holdUntil(control("button_left"), [&] { return object("magnet_near")->isVisible; }));
    // Being near is not enough: the parcel must stay down until the button is tapped.
    wait(1000);
    EXPECT_NEAR(parcel->y, rest, 1);
    tap("button_grab");
    wait(1000);
    EXPECT_LT(parcel->y, rest - 140);
    EXPECT_TRUE(object("magnet_full")->isVisible);
    // The magnet has three pictures, and only the one for its present state may show.
    EXPECT_FALSE(object("magnet")->isVisible || object("magnet_near")->isVisible);
    tap("button_grab");
    wait(1000);
    EXPECT_NEAR(parcel->y, rest, 2);
}

TEST_F(ControlledGamesTest, TheLevelCanHaveAParcelCaughtAtOnceUnlessItIsDead) {
    driveInto(crane);
    ASSERT_TRUE(holdUntil(control("button_left"), [&] { return object("magnet_near")->isVisible; }));
    // The variable catches the parcel without the button. Marking that parcel dead must free the
    // magnet again.
    run("set,get_box=true");
    wait(100);
    EXPECT_TRUE(object("magnet_full")->isVisible);
    run("prop,isDead=true", "parcel3");
    wait(100);
    EXPECT_TRUE(object("magnet")->isVisible);
}

TEST_F(ControlledGamesTest, SteadyCrankingLiftsSteadilyUntilTheLightIsGreen) {
    driveInto(lift);
    const Ref<DisplayObject> cabin = object("cabin");
    // Gets the cabin up to speed, so that the measuring starts from a steady lift.
    crank(6, 300);
    int ticks = 0;
    crankUntil(6, [&, last = cabin->y]() mutable {
        // The finger is put down anew here, so the first three ticks are left out. The condition
        // is asked once more after the last tick, when the cabin has not moved; by then `ticks` is
        // 61 and nothing is measured.
        if (++ticks > 3 && ticks < 60) {
            EXPECT_NEAR(last - cabin->y, 1.15, 0.1) << ticks;
        }
        // The sound must run on and not start again with every tick.
        EXPECT_LE(SoundLoader.plays("car_handauge1").size(), 1u);
        last = cabin->y;
        return ticks >= 60;
    });
    wait(100);
    const double halfway = cabin->y;
    wait(1000);
    EXPECT_NEAR(cabin->y, halfway, 1);
    EXPECT_TRUE(object("red")->isVisible);

    ASSERT_TRUE(crankUntil(6, isOver));
    EXPECT_TRUE(object("green")->isVisible && !object("red")->isVisible);
    EXPECT_EQ(variable("elevator_stop").toText(), "true");
    hold(1, 100);
    EXPECT_TRUE(variable("elevator_stop").isNone());
}

TEST_F(ControlledGamesTest, ButtonsRelayPressesAndReleases) {
    startAt("control", "button_left");
    const Ref<DisplayObject> sails = object("sails");
    ASSERT_TRUE(holdUntil(control("button_left"), [&] { return sails->rotation < -45; }));
    const double stopped = sails->rotation;
    wait(500);
    // Released, the sails must stop dead, hence the exact comparison.
    EXPECT_EQ(sails->rotation, stopped);
    tap("button_grab");
    EXPECT_TRUE(until(isOver));
    EXPECT_FALSE(control("button_grab"));
}

TEST_F(ControlledGamesTest, TheCableCarGearsTheCrankUp) {
    startAt("cable_car", "knob");
    crank(30, 100);  // beyond the top speed, which is ten times the radius of 12
    // At the top speed of 120 the reel turns three times as fast and the gondola moves at four
    // times the number: 360 and 480.
    EXPECT_NEAR(physics::bodyOf(*object("reel"))->angularVelocity(), 3 * 120, 1);
    EXPECT_NEAR(physics::bodyOf(*object("gondola"))->linearVelocity().x, 4 * 120, 1);
    EXPECT_TRUE(crankUntil(6, isOver));
}

TEST_F(ControlledGamesTest, TheConsoleMovesThingsAsFastAsItsSlider) {
    startAt("elevator", "knob");
    const double floor = object("hoist")->y;
    slide(200, 40);
    wait(300);
    EXPECT_NEAR(floor - object("hoist")->y, 200, 20);
    // This slide starts from where the knob is now and finishes the game, which takes the panel
    // away.
    slide(400, 40);
    wait(400);
    EXPECT_FALSE(control("knob"));
    EXPECT_TRUE(until(isOver));
}

TEST_F(ControlledGamesTest, TheStoneGoesOneWayUntilTheLevelFreesIt) {
    startAt("stone", "knob");
    const Ref<DisplayObject> stone = object("boulder");
    const double start = stone->x;
    // At first the stone ignores the backward crank. Past a certain point of the way forward the
    // same crank does move it back.
    crank(-6, 500);
    EXPECT_NEAR(stone->x, start, 1);
    ASSERT_TRUE(crankUntil(6, [&] { return stone->x > start + 300; }));
    EXPECT_TRUE(crankUntil(-6, [&] { return stone->x < start + 100; }));
    ASSERT_TRUE(crankUntil(6, isOver));
    EXPECT_TRUE(variable("start_move").isNone());

    // The crank of a stopped game is dead until it is reset.
    game("stone")->show();
    wait(400);
    const double end = stone->x;
    crank(-6, 300);
    EXPECT_NEAR(stone->x, end, 1);
    // Both the controller and the remembered direction are reset here before the crank moves the
    // stone again.
    game("stone")->controller.as<ControllerJoystick>()->reset();
    game("stone")->direction.reset();
    crank(-6, 300);
    EXPECT_LT(stone->x, end - 20);
}

TEST_F(ControlledGamesTest, TheCarrierFoldsItsRampDrivesAndLetsTheCarOff) {
    open("trials/games");
    driveTo("ramp", -700);
    ASSERT_TRUE(holdUntil(shown("right"), [this] { return !hasCar(); }));
    awaitPanel("knob");
    const Ref<DisplayObject> ramp = object("ramp");
    // The ramp lies at about 88 degrees for the car to drive on and is folded to about -14 for the
    // ride.
    EXPECT_NEAR(ramp->rotation, 88, 4);
    const double start = cartPlace().x;
    slide(820, 20);
    EXPECT_TRUE(SoundLoader.isPlaying("car_truck_moving1"));
    ASSERT_TRUE(until(isOver));
    EXPECT_GT(cartPlace().x, start + 500);
    EXPECT_NEAR(ramp->rotation, -14, 4);
    EXPECT_FALSE(SoundLoader.isPlaying("car_truck_moving1"));
    EXPECT_TRUE(holdUntil(shown("right"), [this] { return cartPlace().x > object("depot")->x + 600; }));
}

TEST_F(ControlledGamesTest, ACarrierWithoutARampOnlyShowsAndHidesItsPanel) {
    open("trials/games");
    run("insert_game,id=plain,script=car_transport_car,list={lever}");
    game("plain")->play();
    awaitPanel("knob");
    game("plain")->stop();
    wait(400);
    EXPECT_FALSE(control("knob"));
}

TEST_F(ControlledGamesTest, ABallInThePopperSendsUpABalloon) {
    open("trials/games");
    driveTo("cannon");
    wait(2000);
    const Vec2 from = object("ball")->worldPlace(), to = object("mouth")->worldPlace();
    // Carries the ball to the mouth in forty even moves. It must vanish with the release itself,
    // as no tick comes between that and the check.
    touches().press(1, from, engineTime());
    for (int step = 1; step <= 40; ++step) {
        touches().move(1, from + (to - from) * (step / 40.0), engineTime());
        engine.tick();
    }
    touches().release(1, to, engineTime());
    EXPECT_FALSE(object("ball")->isVisible);
    EXPECT_TRUE(object("balloon")->isVisible);
    EXPECT_TRUE(until(isOver));
}

TEST_F(ControlledGamesTest, AFerryInASubLevelStopsAtWhatTheRoadNames) {
    open("export/sublevels.json");
    driveTo("jetty");
    awaitPanel("wheel");
    EXPECT_TRUE(steerUntil(60, isOver, 8000));
    // The ferry has to stop by the buoy although the limit of the steering would let it go on; the
    // boom is solid again afterwards.
    EXPECT_NEAR(object("prow")->x, object("buoy")->x, 150);
    EXPECT_FALSE(physics::bodyOf(*object("boom"))->isSensor());
}

TEST_F(ControlledGamesTest, AFaultyGameIsAnErrorThatNamesTheFault) {
    const std::pair<const char*, const char*> cases[] = {
        {"script=control,ext_ui=nothing", "panel nothing"},
        {"script=control,ext_ui=../level1", "panel ../level1"},
        {"script=control,ext_typename=pedal", "controller pedal"},
        {"script=control,ext_typename=controller_console,ext_ui=joystick", "slider_region"},
        {"script=control_stone,ext_ui=slider_stick", "joystick_base"},
        {"script=control_stone,stickRadius=0", "joystick_radius"},
        {"script=boat_transport_car", "block"},
        {"script=cannon", "bomb"}};
    open("trials/games");
    // Counted before the faulty games, since one that fails halfway must take its panel and its
    // objects with it.
    const int views = ctx().host->ui.miniGameGroup->count(), onStage = stage().count();
    for (const auto& [options, fault] : cases) {
        try {
            run(std::string("insert_game,id=faulty,list={lever},") + options);
            // Reached only when the game was accepted. Any other kind of exception fails the test
            // too, as only `ProgramError` is caught.
            ADD_FAILURE() << options;
        } catch (const ProgramError& error) {
            EXPECT_NE(std::string(error.what()).find(fault), std::string::npos) << error.what();
        }
    }
    EXPECT_EQ(ctx().host->ui.miniGameGroup->count(), views);
    EXPECT_EQ(stage().count(), onStage);
}

}  // namespace

}  // namespace ruxi::devtools
