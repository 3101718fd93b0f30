/*
 * Plays races through the scene's own buttons and pedals, then reads back what they left in the
 * car, camera, physics world, sound list and textures. A fixture test enters a scene, usually with
 * drive(), sends input lines through play() or tap(), lets time pass by waits or engine.advance(),
 * and compares afterwards. Values that must survive a pause or a restart are taken before it. The
 * last test stands outside the fixture and draws random numbers without a scene.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "app/car/race/helper.h"
#include "app/car/scene_draw/scene_draw.h"
#include "app/car/scene_level_select/scene_level_select.h"
#include "app/car/vehicles/particle_object.h"
#include "app/race_fixture.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/physics/world.h"
#include "levels/runtime/helper.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/loading.h"
#include "lib/system/screen.h"
#include "test_run.h"

namespace ruxi::car {

namespace {

TEST_F(RaceTest, APaintedCarIsDrivenToTheGoalAndPaintedOn) {
    gotoScene(scene_info::draw());
    std::ifstream lines(sourceFile("tests/app/race_test.play"));
    for (std::string line; std::getline(lines, line);) {
        // Lines of the script that begin with "shot" are left out. The others are played one at a
        // time, so that a failure names the line it came from.
        if (line.starts_with("shot")) continue;
        ASSERT_NO_THROW(play({line})) << line;
    }
    EXPECT_EQ(SavedDrawings().all().size(), 1u);
    // The script has to end outside the race: a body still alive here would mean that the scene
    // went away without clearing its world.
    EXPECT_EQ(physics::bodyCount(), 0);
}

TEST_F(RaceTest, ThePedalPressedLastCountsAndNoFingerStaysBehind) {
    drive();
    // Speed is signed, 250 to the right and -250 to the left. Finger 2 overrides the held right
    // pedal, and lifting it gives the right one back. Finger 3 then joins on the same pedal, yet
    // the first finger's release already brings 0, and finger 3's own release must not change
    // that.
    const std::pair<const char*, double> steps[] = {{"press \"right\"", 250},
                                                    {"press \"left\" finger 2", -250},
                                                    {"release finger 2", 250},
                                                    {"press \"right\" finger 3", 250},
                                                    {"release", 0},
                                                    {"release finger 3", 0}};
    for (const auto& [line, speed] : steps) {
        play({line, "wait 400ms"});
        EXPECT_EQ(game().car().getSpeed(), speed) << line;
    }
    EXPECT_FALSE(SoundLoader.isPlaying("car_run"));
}

TEST_F(RaceTest, AWallKeepsTheCarOnTheRoadAndTheGroundFillsTheScreen) {
    drive();
    play({"press \"left\"", "wait 6000ms"});
    // Six seconds to the left would carry the car past 0 if nothing stopped it.
    EXPECT_GT(chassis().x, 0);
    EXPECT_LT(game().levelContext().host->levelLoader->grounds->contentBounds().xMin, -384);
}

TEST_F(RaceTest, WithoutControlTheButtonsGoAndTheLampIsDarkUntilItReturns) {
    // This car carries a lamp picture, and the lamp buttons tapped and expected below depend on
    // it.
    drive(whollyPaintedCar());
    // The button is named for the state it shows: after a tap on "light-off" the lamp burns and
    // "light-on" stands in its place.
    tap("light-off");
    play({"press \"right\"", "wait 300ms"});
    // Control goes while the right pedal is still held. The finger is lifted only after the
    // buttons have been looked for, so the car must stop by itself, and the late release must not
    // disturb it.
    game().setCarControllable(false);
    play(
        {"wait 600ms", "expect no \"right\"", "expect no \"horn-off\"", "expect no \"light-on\"", "release"});
    EXPECT_EQ(game().car().getSpeed(), 0);
    EXPECT_FALSE(SoundLoader.isPlaying("car_light2"));
    game().setCarControllable(true);
    play({"expect \"light-on\""});
    EXPECT_TRUE(SoundLoader.isPlaying("car_light2"));

    // The default car gets no lamp button at all, neither lit nor dark.
    drive();
    play({"expect no \"light-off\""});
}

TEST_F(RaceTest, ASuspendPausesOnceAndWaitsForTheChild) {
    drive();
    play({"press \"right\"", "wait 1000ms"});
    // The pair of events comes twice with no time between, so the second suspend meets a race that
    // is already paused and must not add another popup.
    for (const SystemEvent event : {SystemEvent::applicationSuspend, SystemEvent::applicationResume,
                                    SystemEvent::applicationSuspend, SystemEvent::applicationResume})
        systemEvents().emit(event);
    const double x = chassis().x, time = game().getTimeConsuming();
    // A resume does not continue the race. The car has to stand still for ten seconds, until the
    // child taps "play".
    play({"release", "wait 10000ms"});
    EXPECT_EQ(countShown("play_pause"), 1);
    EXPECT_EQ(chassis().x, x);
    tap("play");
    // The pedal was released during the pause, so the speed is 0, but the car still rolls on with
    // the momentum it had before.
    EXPECT_GT(chassis().x, x);
    EXPECT_EQ(game().car().getSpeed(), 0);
    // Between 0.6 and 1 second may have been added. The ten seconds under the popup would show
    // here at once if the clock had run on.
    EXPECT_NEAR(game().getTimeConsuming() - time, 0.8, 0.2);
}

TEST_F(RaceTest, APauseHoldsSmokeLampStickersAndRainStillUnderItsPopup) {
    OpenedCar car = whollyPaintedCar();
    // Together with the four pipes and the lamp of this car, the two stickers bring everything
    // that could move into one picture.
    for (const char* name : {"puppy.png", "pinwheel.png"}) car.document.attachments.push_back({.name = name});
    drive(car);
    levels::runAction(game().levelContext(), "weather,name=rain,play=true", &chassis());
    tap("light-off");
    const Ref<DisplayObject> rain = findShown("rain");
    pause();
    const Pixels paused = engine.picture();
    engine.advance(250);
    // Comparing whole pictures catches a movement anywhere on the screen, including in things that
    // are not looked up by name.
    EXPECT_TRUE(engine.picture().rgba == paused.rgba);
    // The rain must remain a child of the game's view, otherwise it would be drawn over the popup.
    EXPECT_EQ(rain->parent(), game().view().get());

    tap("play");
    const Emitter& smoke = findShown("guan1.png").as<ParticleObject>()->emitter();
    const Vec2 place = smoke.particles().back().place;
    // The same 250 ms that changed nothing under the popup must now move the newest entry of the
    // smoke, which shows that it was held and not ended.
    engine.advance(250);
    EXPECT_NE(smoke.particles().back().place, place);
}

TEST_F(RaceTest, APedalThatWasHeldIntoAPauseIsUpAndWorksAfterIt) {
    drive();
    play({"press \"right\" finger 2"});
    pause();
    // The finger leaves while the popup is open, when the pedal may not hear of it. The pedal must
    // be up after "play" all the same.
    play({"release finger 2"});
    tap("play");
    EXPECT_FALSE(findShown("right-press"));
    for (const auto& [line, speed] : {std::pair{"press \"right\"", 250}, {"release", 0}}) {
        play({line, "wait 400ms"});
        EXPECT_EQ(game().car().getSpeed(), speed) << line;
    }
}

TEST_F(RaceTest, AnOverturnedCarGetsUpByATapAndReachesTheGoal) {
    for (const OpenedCar& car : {dotCar(), lowCar(), whollyPaintedCar()}) {
        drive(car);
        // Turns the whole car by half a turn about a point 300 above the chassis and lifts it by
        // 600 more. The chassis goes from y to 2(y - 300) - y - 600 = y - 1200 and keeps its x; a
        // wheel 200 below it comes to y - 1400, now 200 above it.
        const Vec2 pivot{chassis().x, chassis().y - 300};
        for (const Ref<DisplayObject>& member : game().car().members()) {
            member->x = 2 * pivot.x - member->x;
            member->y = 2 * pivot.y - member->y - 600;
            member->rotation += 180;
        }
        // The remainder folds full turns away: 350 degrees count as 10, and 540 as 180.
        const auto tilt = [] { return std::abs(std::remainder(chassis().rotation, 360)); };
        engine.advance(4000);
        // The car must still lie on its back or side after the fall, or the tap would prove
        // nothing.
        ASSERT_GT(tilt(), 60);
        // Taken after the fall, because the tap has to hit the car where it lies now.
        const Vec2 place = game().car().getOriginBoundary()->contentBounds().centre();
        play({"tap " + std::to_string(place.x) + "," + std::to_string(place.y), "wait 3000ms"});
        EXPECT_LT(tilt(), 10);
        EXPECT_TRUE(reachFinish());
    }
}

TEST_F(RaceTest, TipsStandOnTheRoofOfALowCarNotOnItsPage) {
    drive();
    const Car& car = game().car();
    const Bounds frame = car.getOriginBoundary()->contentBounds();
    // The frame begins more than 200 below the top of the page, but still above the first wheel:
    // it follows the painted cells and not the sheet they are painted on.
    EXPECT_GT(frame.yMin, car.getBody()->contentBounds().yMin + 200);
    EXPECT_LT(frame.yMin, car.wheels()[0]->contentBounds().yMin);
}

TEST_F(RaceTest, ARestartKeepsTheTexturesOfTheRoadAndLeavingDropsThem) {
    drive();
    // Painting once loads the textures; without it the figure to compare with would be too small.
    engine.picture();
    const std::size_t shown = textureMemory();
    scenes().current().as<SceneGame>()->restart({"1"});
    engine.advance(2000);
    EXPECT_GT(textureMemory(), shown * 0.8);  // new ones would take none before they are painted
    gotoScene(scene_info::home());
    engine.advance(1000);
    EXPECT_LT(textureMemory(), shown * 0.7);
}

TEST_F(RaceTest, TheCameraKeepsTheLockOfALevelAndZoomsOutForHeight) {
    drive();
    levels::HostServices& host = *game().levelContext().host;
    const Group& grounds = *host.levelLoader->grounds;
    // Holds the car at a height of the test's choosing. The world is paused first, or gravity
    // would pull the parts away again, and six seconds give the camera time to settle.
    const auto holdAt = [&](double y) {
        physics::pause();
        for (const Ref<DisplayObject>& member : game().car().members()) member->y = y;
        engine.advance(6000);
    };
    // Under the lock the road must not move up or down, whatever the height of the car. After the
    // unlock the same kind of change has to zoom out to 0.8.
    host.camera->lockYTracking(true);
    engine.advance(1000);
    const double roadY = grounds.y;
    holdAt(1100);
    EXPECT_EQ(grounds.y, roadY);
    host.camera->lockYTracking(false);
    holdAt(-500);
    EXPECT_NEAR(grounds.xScale, 0.8, 0.01);
    EXPECT_LT(distance(chassis().worldPlace(), {screen().CX - 310, screen().CY + 450}), 1);
}

TEST_F(RaceTest, TheBackgroundCoversTheScreenAllAlongTheRoad) {
    drive();
    play({"press \"right\""});
    for (int tick = 0; tick < 600; ++tick) {
        engine.tick();
        for (const char* name : {"bg", "hills", "trees"}) {
            const Bounds box = game().levelContext().host->camera->getLayer(name)->contentBounds();
            // Checked after each single tick, since a gap may be open for one frame only while a
            // layer is moved on.
            ASSERT_TRUE(box.xMin <= screen().L && box.xMax >= screen().R) << name << " at tick " << tick;
        }
    }
}

TEST_F(RaceTest, ARaceEndsOnceAndItsCarDrivesOnInThePopup) {
    for (const OpenedCar& car : {dotCar(), whollyPaintedCar()}) {
        drive(car);
        EXPECT_TRUE(SoundLoader.isPlaying("car_bg_normal"));
        ASSERT_TRUE(reachFinish());
        // The race is already won. A second finish, a failure and a suspend must each find it
        // over, so the three kinds of popup add up to one.
        game().finish();
        game().gameFailed();
        systemEvents().emit(SystemEvent::applicationSuspend);
        systemEvents().emit(SystemEvent::applicationResume);
        EXPECT_EQ(countShown("play_finish") + countShown("play_fail") + countShown("play_pause"), 1);

        engine.advance(30000);
        const Ref<Car> shown = findShown("play_finish/car").as<Car>();
        // The car's own x grows past 5000 while its place on the screen stays inside the popup's
        // picture, so the road must move under it.
        EXPECT_GT(shown->getChassis()->x, 5000);
        EXPECT_TRUE(findShown("bkg")->contentBounds().contains(shown->getChassis()->worldPlace()));
    }
}

TEST_F(RaceTest, ALostRunBeginsAgain) {
    drive();
    game().gameFailed();
    play({"wait 1000ms", "tap \"restart\"", "wait 3000ms", "expect no \"play_fail\"", "press \"right\"",
          "wait 500ms"});
    EXPECT_GT(game().car().getLinearSpeed(), 0);
}

TEST_F(RaceTest, TheChoiceOpensOnThePageOfTheLastRoadAndMayBeClosed) {
    drive();
    pause();
    tap("select");
    // Drags 1100 to the left to turn to the page that holds button 13.
    play({"drag 1300,1024 200,1024 over 200ms", "wait 600ms"});
    tap("level 13");
    engine.advance(2000);
    EXPECT_EQ(app().config.game.current_level, 13);
    EXPECT_NE(game().levelContext().host->levelLoader->loaders().at(1)->levelFile().find("level12"),
              std::string::npos);

    pause();
    tap("select");
    // No drag this time: button 9 is on the screen only if the choice opened on the page of the
    // road driven last.
    EXPECT_TRUE(screen().bounds().contains(findShown("level 9")->worldPlace()));
    tap("level_select/close");
    play({"expect no \"level_select\"", "tap \"play\""});
}

TEST_F(RaceTest, AfterTwentyRestartsAsManyObjectsLiveAsAfterOne) {
    drive(whollyPaintedCar());
    // Restarts in one of two ways, from the finish popup or from the pause, and returns the number
    // of living objects once the scene is quiet.
    const auto restart = [this](bool finishes) {
        tap("light-off");
        finishes ? game().finish() : pause();
        engine.advance(1500);
        tap(finishes ? "refresh" : "replay");
        engine.advance(2000);
        // Smoke and sounds come and go.
        game().car().handleAllAnimations(false);
        engine.advance(4000);
        return RefCounted::liveObjects();
    };
    // One restart of each kind comes before the count, so that whatever is made once and kept is
    // already included.
    restart(true);
    const auto afterOne = restart(false);
    // Ten of these 19 restarts finish and nine pause. The twentieth, below, pauses like the one
    // that gave afterOne, so both counts are taken in the same state.
    for (int i = 0; i < 19; ++i) restart(i % 2 == 0);
    EXPECT_EQ(restart(false), afterOne);
}

TEST_F(RaceTest, TheNextRaceFillsAWindowThatWasMaximised) {
    enterLibScenes();
    drive();
    // The window changes while a race is on; the replay has to measure the screen anew.
    detail::setWindowViewport(Viewport::forWindow(1366, 768));
    pause();
    tap("replay");
    engine.advance(3000);
    EXPECT_GT(screen().RW, 3600);
    play({"press \"right\"", "wait 1500ms", "release"});
    EXPECT_GT(std::abs(game().car().getLinearSpeed()), 100);
}

TEST_F(RaceTest, TheWayBackIsTheGalleryOrElseHome) {
    for (const std::string from : {"", "select", "gallery"}) {
        setVariable("gameBackScene", from);
        drive();
        pause();
        // The popup offers one way back, so the button of the other way must be missing.
        EXPECT_FALSE(findShown(from == "gallery" ? "play_pause/home" : "play_pause/back"));
        tap(from == "gallery" ? "back" : "home");
        engine.advance(1500);
        EXPECT_EQ(scenes().currentName(), from == "gallery" ? "gallery" : "home");
    }
}

TEST_F(RaceTest, WhatCannotBeLoadedGivesAHintAndLeadsBack) {
    const std::string car = saveCar(lowCar());
    // Two cases have a bad car folder, two a bad level and two a bad background. Each kind has a
    // name that does not exist and one that is a path where a plain name belongs, or leads
    // upwards.
    const GameParams cases[] = {
        {1, "data/nothing/"},       {1, "../"},
        {1, car, {"99"}},           {1, car, {"1/../level1"}},
        {1, car, {"1", "nothing"}}, {1, car, {"1", "assets/psd/play_bkg1/layout.json"}}};
    for (const GameParams& params : cases) {
        SCOPED_TRACE(params.dataPath + params.levelInfo.levelId + params.levelInfo.bkg);
        gotoSceneBehindLoading(scene_info::game(params));
        engine.advance(3000);
        tap("alert-1");
        // After the hint neither the loading screen nor a physics world may be left over from the
        // race that never began.
        EXPECT_EQ(scenes().currentName(), "home");
        EXPECT_FALSE(loading::isShown());
        EXPECT_FALSE(physics::isRunning());
    }
}

TEST_F(RaceTest, TheLevelScreenNeedsACarAndLeadsToItsSection) {
    // No car has been saved yet, so both scenes send the child to draw one. The car must therefore
    // be saved after this loop.
    for (const SceneDescription& scene : {scene_info::level_select(), scene_info::game()}) {
        open(scene);
        EXPECT_EQ(scenes().currentName(), "draw");
    }
    saveCar(lowCar());
    open(scene_info::level_select());
    tap("level 12");
    engine.advance(1500);
    const auto& pieces = game().levelContext().host->levelLoader->loaders();
    // The chosen level is the middle one of three pieces of road, while "start" further down is a
    // road of a single piece.
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_NE(pieces[1]->levelFile().find("level12"), std::string::npos);

    drive(lowCar(), "start");
    EXPECT_EQ(game().levelContext().host->levelLoader->loaders().size(), 1u);
}

TEST(RandomSomeUniqueTest, DrawsWhatIsLeftAndNoMore) {
    std::vector<int> taken{2, 4};
    std::vector<int> drawn = randomSomeUnique(1, 5, 3, &taken);
    // The numbers come in random order. With 2 and 4 taken, 1, 3 and 5 are the three that can
    // come.
    std::ranges::sort(drawn);
    EXPECT_EQ(drawn, (std::vector{1, 3, 5}));
    // Throws because the first call entered its own numbers in `taken`, which leaves nothing
    // between 1 and 5.
    EXPECT_THROW(randomSomeUnique(1, 5, 1, &taken), ProgramError);
}

}  // namespace

}  // namespace ruxi::car
