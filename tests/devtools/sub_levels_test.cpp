/*
 * Tests levels that grow and change while they are played: pieces inserted into placeholders,
 * sections loaded in place of others, cutting scenes, and games framed by the camera. Orders are
 * given as text through `run`, or are set off by driving the car to a named object. The tests then
 * read the loaders, the sub-levels' contexts, their variables and the loading overlay. Many of
 * them hold to one rule: an order that takes the car or puts up the overlay has to give it back,
 * even when its load fails or its owner goes first.
 */
#include "engine/app/play.h"
#include "levels/games/mini_games.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "lib/scenes/loading.h"
#include "test_run.h"
#include "yard_fixture.h"

namespace ruxi::levels {

namespace {

struct SubLevelsTest : devtools::YardFixture {
    LoaderManager& road() { return *ctx().host->levelLoader; }
    Camera& camera() { return *ctx().host->camera; }
    // Searches from the first loader, the level that was opened. The answer is null as long as the
    // placeholder has no sub-level, which some tests rely on.
    Ref<LevelContext> subLevel(const std::string& placeholder) {
        return findContext(ctx(), placeholder, road().loaders().front().get());
    }
    Ref<MiniGameBase> inserted(const std::string& id) { return findMiniGameByLoaderID(ctx(), nullptr, id); }
    // How far the object's origin lies on the stage from the place where the camera holds its
    // focus. Near zero means that the camera is on this object.
    double fromHeldPoint(const Ref<DisplayObject>& object) {
        return distance(object->localToContent({}), camera().position());
    }
    // A fixed body is not moved by physics, so the car stays put however it stood when it was
    // taken.
    bool isCartHeld() { return physics::bodyOf(*cart().getBody())->type() == physics::BodyType::fixed; }
};

// --- Pieces in placeholders

TEST_F(SubLevelsTest, AnInsertedPieceIsSortedAroundItsRoadAndComesToLife) {
    open("export/sublevels.json");
    EXPECT_FALSE(object("sequel")->isVisible);
    EXPECT_EQ(object("sun")->parent(), road().behind.get());
    // Two parents up, because the hill sits in a group of its own within the grounds.
    EXPECT_EQ(object("hill")->parent()->parent(), road().grounds.get());
    EXPECT_EQ(object("box")->parent(), road().front.get());
    EXPECT_EQ(object("cargo")->parent(), road().front.get()) << "its piece has no road";
    EXPECT_EQ(road().endPosMark, object("goal"));
    EXPECT_EQ(object("sun")->alpha, 0.8) << "names are found in the inserted piece";
    wait(2000);
    EXPECT_NEAR(object("box")->y, 1280 - 64, 5);
    // Without parameters the order does not say what to insert, which counts as an error in the
    // level.
    EXPECT_THROW(run("level_insert", "halt"), ProgramError);
}

TEST_F(SubLevelsTest, AUnitTravelsWithItsPlaceholder) {
    open("export/sublevels.json");
    wait(3000);
    EXPECT_GT(object("unit")->x, 1000);
    EXPECT_LT(distance(object("cloud")->worldPlace(), object("unit")->localToContent({})), 1);
}

TEST_F(SubLevelsTest, ASubLevelHasItsOwnVariablesAndGame) {
    open("export/sublevels.json");
    const Ref<LevelContext> ferry = subLevel("ferry");
    const Ref<MiniGameBase> game = ferry->game.as<MiniGameBase>();
    ASSERT_TRUE(game);
    // The game is found from any piece of its sub-level, here through the bell, and must be the
    // same object.
    EXPECT_EQ(findMiniGameByLoaderID(*ferry, pieceOf(object("bell"))), game);
    EXPECT_EQ(game->id->extension["ui"].toText(), "joystick");
    EXPECT_EQ(game->id->extension["ext_speed"].toNumber(), 7);
    EXPECT_EQ(ferry->variables["inside"].toText(), "yes");
    // A variable set in the sub-level stays there and is not seen by the main level.
    EXPECT_TRUE(variable("inside").isNone());

    driveTo("bell");
    wait(200);
    EXPECT_GT(game->playNumber(), 0);
    game->playerTrigger(object("pier"));
    // The leading $ stands for a variable: after this, `rung` reads as none in the sub-level.
    game->clear({"$rung"});
    EXPECT_EQ(ferry->variables["ended"].toText(), "yes");
    EXPECT_TRUE(ferry->variables["rung"].isNone());

    Ref<DisplayObject> messenger;
    game->signals()["REGISTER_STOP_NPC"].add(
        [&](const Values& given) { messenger = given["target"].object(); });
    // The order itself stops nothing. It hands the game the object that is to stop it, here
    // `halt`, and the game goes on until the car gets there.
    run("stop_npc_car,id=ferry,trigger=box;stop_npc_car,id=sequel", "halt");
    EXPECT_EQ(messenger, object("halt"));
    EXPECT_FALSE(game->isStopped);
    driveTo("halt");
    wait(200);
    EXPECT_TRUE(game->isStopped);

    // Reset by hand, or the stop from before would let the next check pass without the event.
    game->isStopped = false;
    run("event_register,game=ferry,event=halt,listener=game:stop");
    game->signals().emit("halt", {});
    EXPECT_TRUE(game->isStopped);
}

TEST_F(SubLevelsTest, AGamePausesAndGoesWithTheLevel) {
    open("export/sublevels.json");
    const Ref<MiniGameBase> game = subLevel("ferry")->game.as<MiniGameBase>();
    int ticks = 0;
    game->timerMgr.setInterval(100, [&] { ++ticks; });
    ctx().onPause();
    wait(500);
    EXPECT_EQ(ticks, 0);
    ctx().onResume();
    wait(150);
    ctx().removeSelf();
    wait(500);
    // At an interval of 100 ms one tick falls into the 150 ms between resuming and removal. The
    // 500 ms of pause before it and the 500 ms after it must add none.
    EXPECT_EQ(ticks, 1);
    EXPECT_TRUE(game->view->isRemoved());
}

TEST_F(SubLevelsTest, TheOverlayComesAndGoesAroundALateSubLevel) {
    open("export/sublevels.json");
    // This moment lies between the rise of the overlay and the arrival of the sub-level. 1500 ms
    // later the sub-level is there and the overlay gone.
    wait(10200);
    EXPECT_TRUE(loading::isShown());
    EXPECT_FALSE(subLevel("late"));
    wait(1500);
    EXPECT_FALSE(loading::isShown());
    EXPECT_TRUE(subLevel("late"));
}

TEST_F(SubLevelsTest, APlaceholderThatGoesBehindTheOverlayGetsNoSubLevel) {
    open("export/sublevels.json");
    wait(10200);
    const std::size_t pieces = road().loaders().size();
    // The placeholder goes while its piece is on the way. The piece must then be dropped, which
    // the unchanged number of loaders shows, and the overlay still has to come down.
    object("late")->removeSelf();
    wait(1500);
    EXPECT_EQ(road().loaders().size(), pieces);
    EXPECT_FALSE(loading::isShown());
}

// --- Loaded documents

TEST_F(SubLevelsTest, ALoadedSectionReplacesTheOneBefore) {
    open("trials/loading");
    driveTo("quick");
    wait(200);
    // Held by a Ref, so that the oak can still be asked whether it was removed after its section
    // has been replaced.
    const Ref<DisplayObject> oak = object("oak");
    // Places in a loaded section are moved by its offset: the oak stands at 3330 in its own
    // document and at 6930 on the road.
    EXPECT_EQ(oak->x, 3600 + 3330);
    EXPECT_EQ(object("post")->parent()->parent(), road().grounds.get());

    driveTo("slow");
    wait(200);
    EXPECT_TRUE(loading::isShown());
    EXPECT_FALSE(host->isCarControllable());
    wait(1500);
    EXPECT_FALSE(loading::isShown());
    EXPECT_TRUE(host->isCarControllable());
    EXPECT_TRUE(oak->isRemoved());
    // The level itself and one section: the section before has gone with its loader.
    EXPECT_EQ(road().loaders().size(), 2u);
    EXPECT_EQ(ctx().subLevels().size(), 1u);
    // The beetle moves about, so it may be anywhere from 4730 to 5550.
    EXPECT_NEAR(object("beetle")->x, 3600 + 1540, 410);

    // From within, it replaces the sub-level that it runs in.
    const Ref<LevelContext> old = ctx().subLevels().front();
    runActions(*old, "load,name=level1,offsetX=3600,loading=false", object("rumble"));
    EXPECT_TRUE(old->isRemoved());
    EXPECT_TRUE(physics::bodyOf(*object("seesaw")));
    // With clear=false the section before stays, which makes three loaders. The end mark moves to
    // that of the section loaded last, at 9300.
    run("load,name=levelend,offsetX=7800,loading=false,clear=false", "slow");
    EXPECT_EQ(road().loaders().size(), 3u);
    EXPECT_EQ(road().endPosMark->x, 7800 + 1500);
}

TEST_F(SubLevelsTest, AFailedLoadLeavesNoOverlayAndGivesTheCarBack) {
    open("trials/loading");
    expectUnhandledErrors();
    // The bad order is met only when the load completes, after `run` has returned. The error thus
    // reaches the engine and not this call, and the overlay and the car must be given back all the
    // same.
    run("load,name=level1,offsetX=3600,onComplete={no_such_order}", "slow");
    wait(1500);
    EXPECT_FALSE(loading::isShown());
    EXPECT_TRUE(host->isCarControllable());
}

TEST_F(SubLevelsTest, WithoutPhysicsALoadedSectionIsOnlyMoved) {
    open("trials/loading");
    ctx().host->hasPhysics = false;
    run("load,name=levelend,offsetX=3600,loading=false", "quick");
    EXPECT_EQ(road().endPosMark->x, 3600 + 1500);
    for (const Ref<DisplayObject>& sprite : road().loaders().back()->allLevelSprites())
        EXPECT_FALSE(physics::bodyOf(*sprite)) << sprite->name;
}

TEST_F(SubLevelsTest, AMissingDocumentReplacesNothing) {
    open("trials/loading");
    // The old section is given up only when there is a new one to take its place, so the oak
    // stays.
    run("load,name=level1,offsetX=3600,loading=false;load,name=nowhere", "slow");
    wait(1500);
    EXPECT_TRUE(object("oak"));
    EXPECT_TRUE(host->isCarControllable());
}

TEST_F(SubLevelsTest, ALoadWhoseSubLevelGoesBehindTheOverlayGivesTheCarBack) {
    open("trials/loading");
    run("load,name=level1,offsetX=3600,loading=false", "quick");
    // This load waits behind its overlay and has taken the car. The next line replaces the very
    // sub-level it was started from, so it can no longer finish and has to hand the car back on
    // its way out.
    runActions(*subLevel("quick"), "load,name=level2,offsetX=3600", object("oak"));
    run("load,name=level12,offsetX=3600,loading=false", "slow");
    wait(1500);
    EXPECT_TRUE(object("beetle"));
    EXPECT_TRUE(host->isCarControllable());
}

TEST_F(SubLevelsTest, ASubLevelThatGoesGivesBackTheCarOnlyIfItTookIt) {
    for (const bool isOwn : {true, false}) {
        open("trials/loading");
        run("load,name=level1,offsetX=3600,loading=false", "quick");
        // Control taken by the sub-level's own order ends with it, so the car is free after the
        // next load. Control taken by the main level is not the sub-level's to return and stays
        // off.
        runActions(isOwn ? *subLevel("quick") : ctx(), "disable_ctrl", object("oak"));
        run("load,name=level2,offsetX=3600,loading=false", "slow");
        EXPECT_EQ(host->isCarControllable(), isOwn);
    }
}

TEST_F(SubLevelsTest, ASectionThatCannotBeSetUpLeavesTheOneBefore) {
    open("trials/loading");
    run("load,name=level1,offsetX=3600,loading=false", "quick");
    // It has no train for this game.
    EXPECT_THROW(run("load,name=level12,offsetX=3600,loading=false,script=train_match", "slow"),
                 ProgramError);
    // A section that throws during its setup must leave no trace, and the one before is removed
    // only after that setup has succeeded.
    EXPECT_TRUE(object("seesaw"));
    EXPECT_FALSE(object("beetle"));
    EXPECT_EQ(ctx().subLevels().size(), 1u);
}

TEST_F(SubLevelsTest, ASectionThatArrivesInAPauseWaitsForItsEnd) {
    open("trials/loading");
    run("load,name=level12,offsetX=3600", "slow");
    // Paused right after the order, so the section arrives during the pause: the beetle is there,
    // but neither its place nor its pose may change.
    host->togglePause();
    wait(600);
    const Ref<DisplayObject> beetle = object("beetle");
    cart().setPosition({beetle->x, 1000});
    camera().setFocusNow(beetle);
    const double x = beetle->x;
    const Bounds pose = beetle->contentBounds();
    wait(900);
    EXPECT_EQ(beetle->x, x);
    EXPECT_EQ(beetle->contentBounds().centre(), pose.centre());
    host->togglePause();
    wait(500);
    EXPECT_NE(beetle->x, x);
}

TEST_F(SubLevelsTest, AnOverlayThatIsUpStays) {
    open("trials/loading");
    // This overlay belongs to someone else. The load then works at once, without one of its own,
    // so the section is there right after `run`, and it must not take down what it did not put up.
    loading::start();
    run("load,name=level1,offsetX=3600", "slow");
    EXPECT_EQ(road().loaders().size(), 2u);
    wait(1500);
    EXPECT_TRUE(loading::isShown());
    loading::destroy();
    wait(1000);
}

TEST_F(SubLevelsTest, NamesPickFromTablesAndStayInTheirFolders) {
    open("trials/loading");
    // Each order has one fault: a path that climbs out of its folder, a name that is in no table,
    // or a parameter that is missing or does not fit. All must be refused before an overlay or a
    // sub-level comes into being.
    for (const char* order :
         {"load,name=../trials/camera", "load,name=level1,script=../x", "make,type=cut,name=../x",
          "set_shooting_config,name=other", "insert_game,id=a,list=gun,script=x",
          "insert_game,id=a,list=nobody", "insert_game,list=gun", "spine,name=../walker",
          "pintamo,config=../walker", "npc_car,id=3", "npc_train,id=0", "level_insert_game"})
        EXPECT_THROW(run(order, "gun"), ProgramError) << order;
    EXPECT_FALSE(loading::isShown());
    EXPECT_TRUE(ctx().subLevels().empty());
}

TEST_F(SubLevelsTest, CuttingEndsWithItsResultOrIsCancelled) {
    open("trials/loading");
    run("make,type=cut,name=animal,onCancel={set,cut=no;enable_ctrl}", "scissors");
    EXPECT_EQ(variable("cut").toText(), "no") << "this role has no pictures to cut along";

    driveTo("scissors");
    wait(200);
    // The finger goes over the sheet in five rows, 60 apart, from y 400 to 640.
    for (const char* line : {"drag 500,400 1100,400 1100,460 500,460 500,520 1100,520 1100,580 500,580 "
                             "500,640 1100,640 over 3000ms",
                             "tap \"confirm\""})
        Play(engine).line(line);
    EXPECT_EQ(variable("cut").toText(), "yes");
    // Set back, so that the "yes" expected at the end can come only from the last cutting.
    run("set,cut=no", "scissors");

    Ref<CuttingScene> scene;
    // The host's maker is swapped for one that keeps hold of the scene, so that the test can send
    // its signals itself.
    ctx().host->newCuttingScene = [&](LevelContext&, const CuttingOptions& options) {
        EXPECT_TRUE(options.fits);
        return scene = create<CuttingScene>();
    };
    run("make,type=cut_fit,name=animal", "scissors");
    EXPECT_FALSE(host->isCarControllable());
    scene->cancelled.emit();
    EXPECT_TRUE(host->isCarControllable());
    EXPECT_TRUE(scene->isRemoved());

    run("make,type=cut_fit,name=animal,onComplete={set,cut=yes}", "scissors");
    // The cut piece is made inside the scene, which is removed on completion. It has to be moved
    // to the level's interface to outlive it.
    const Ref<Group> cutoff = createIn<Group>(*scene);
    scene->completed.emit(cutoff);
    EXPECT_EQ(variable("cut").toText(), "yes");
    EXPECT_TRUE(scene->isRemoved());
    EXPECT_EQ(cutoff->parent(), ctx().host->ui.view.get());
}

// --- The camera, and games that it frames

TEST_F(SubLevelsTest, TheCameraLocksAndShifts) {
    open("trials/camera");
    const Vec2 held = camera().position();
    driveTo("shift");
    wait(200);
    EXPECT_EQ(camera().position(), held + Vec2({200, -60}));
    run("camera,lock=true", "lock");
    EXPECT_FALSE(camera().isTracking());
    // Only the x axis is locked now, so a car moved far along the road is no longer where the
    // camera holds its focus. The order without parameters lifts the lock.
    run("camera,lockx=true", "lock");
    cart().setPosition({1500, 1300});
    wait(1000);
    EXPECT_GT(fromHeldPoint(cart().getFocusObject()), 200);
    run("camera", "lock");
    wait(3000);
    EXPECT_LT(fromHeldPoint(cart().getFocusObject()), 10);
}

TEST_F(SubLevelsTest, WhatHasGoneStillGivesTheCameraAndTheCarBack) {
    open("trials/camera");
    run("game_camera_transform,auto_scale=false,id=sheep;event_register,event=gone,listener={set,heard=yes}");
    EXPECT_FALSE(host->isCarControllable());
    // `destroy` removes the crate, the object for which these orders run. The delayed ones behind
    // it must still be carried out, or neither the camera nor the car would come back.
    run("camera,lock=true;destroy;event_dispatcher,event=gone,delay=100;camera,delay=100;"
        "game_camera_transform,auto_scale=false,resume=true,delay=100",
        "crate");
    wait(3000);
    EXPECT_EQ(variable("heard").toText(), "yes");
    EXPECT_TRUE(camera().isTracking());
    EXPECT_TRUE(host->isCarControllable());
}

TEST_F(SubLevelsTest, TheCameraTurnsToAnObjectAndComesBack) {
    open("trials/camera");
    const double scale = object("balloon")->worldXScale();
    driveTo("look");
    wait(200);
    // Asks every 100 ms, for ten seconds at most, as the length of the camera's move is not fixed
    // here.
    for (int step = 0; step < 100 && variable("looked").toText() != "yes"; ++step) wait(100);
    EXPECT_LT(fromHeldPoint(object("balloon")), 10);
    EXPECT_NEAR(object("balloon")->worldXScale(), scale + 0.4, 0.02);
    wait(6000);
    EXPECT_LT(fromHeldPoint(cart().getFocusObject()), 10);
    EXPECT_NEAR(object("balloon")->worldXScale(), scale, 0.02);

    // Without scaling the camera jumps, so the result can be checked with no wait in between.
    run("camera_transform,target=crate,auto_scale=false,onComplete={set,jumped=yes}", "look");
    EXPECT_EQ(variable("jumped").toText(), "yes");
    EXPECT_LT(fromHeldPoint(object("crate")), 1);
}

TEST_F(SubLevelsTest, TheCameraStartsAnInsertedGameAndHandsTheCarBack) {
    open("trials/camera");
    driveTo("enter");
    wait(200);
    EXPECT_FALSE(host->isCarControllable());
    EXPECT_TRUE(isCartHeld());
    // The game may begin only when the camera has arrived; until then the car is held.
    EXPECT_EQ(inserted("sheep")->playNumber(), 0);
    wait(6000);
    EXPECT_GT(inserted("sheep")->playNumber(), 0);

    int fed = 0;
    inserted("sheep")->signals()["fed"].add([&](const Values&) { ++fed; });
    press("sheep");
    EXPECT_EQ(fed, 1);
    EXPECT_TRUE(inserted("sheep")->isStopped) << "the one started last, not the one made last";
    EXPECT_FALSE(inserted("crate")->isStopped);
    // The camera stays on the sheep for a moment after the game has ended, and only then goes back
    // and frees the car.
    wait(600);
    EXPECT_LT(fromHeldPoint(object("sheep")), 10);
    wait(7000);
    EXPECT_TRUE(host->isCarControllable());
    EXPECT_FALSE(isCartHeld());
    EXPECT_EQ(variable("playing").toText(), "no");
}

TEST_F(SubLevelsTest, DrivingStraightThroughTheCameraYardEndsAtTheGame) {
    open("trials/camera");
    // One second at a time: drive if the car can be driven, otherwise just let time pass. So the
    // run gets through each place where the car is taken for a while.
    for (int second = 0; second < 25; ++second) host->isCarControllable() ? hold(1, 1000) : wait(1000);
    EXPECT_EQ(variable("playing").toText(), "yes");
    EXPECT_LT(fromHeldPoint(object("sheep")), 10);
}

TEST_F(SubLevelsTest, WithoutAnIdOrAStartTheGameMadeLastIsMeant) {
    open("trials/camera");
    // Neither game has started yet, so the stop without an id falls to the crate, made last, and
    // the sheep is left alone. The id "none" makes no game at all.
    run("insert_game,id=none;mini_game_stop,id=unknown;mini_game_stop", "enter");
    EXPECT_FALSE(inserted("none"));
    EXPECT_TRUE(inserted("crate")->isStopped);
    EXPECT_FALSE(inserted("sheep")->isStopped);

    GameObjects sorted;
    for (const char* name : {"sheep", "exit", "crate"}) sorted.add(object(name));
    // The exit is set apart as the end object and not kept with the rest, so three added objects
    // leave two in the list.
    EXPECT_EQ(sorted.endObject, object("exit"));
    EXPECT_EQ(sorted.objects.size(), 2u);
}

}  // namespace

}  // namespace ruxi::levels
