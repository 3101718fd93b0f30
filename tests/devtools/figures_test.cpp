/*
 * Checks the figures that levels put in place of placeholder objects: animated roles, paintings
 * that turn into roles, and vehicles driven by orders. The tests open a trial level or a road, let
 * its own onLoad orders create the figures, then give more orders or drive the car to a trigger
 * and wait. Results are read from positions, bodies, sounds and level variables. A figure has to
 * exist before a helper can fetch it, and most checks depend on the exact time that has passed
 * before them.
 */
#include "app/car/painting/spine_canvas.h"
#include "engine/display/capture.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "levels/runtime/role.h"
#include "lib/media/sound_list.h"
#include "yard_fixture.h"

namespace ruxi::levels {

namespace {

struct FiguresTest : devtools::YardFixture {
    // Once a role has taken an object's place, the object's name leads to the role; the old object
    // is reached through replacedObject.
    Ref<Role> role(const std::string& name) { return object(name).as<Role>(); }
    // Vehicles are filed under the id of their placeholder, and the record must already exist when
    // this is called.
    Ref<Cart> npc(const std::string& placeholder) {
        return ctx().npcs.find<VehicleRecord>(object(placeholder)->idText())->getCar().as<Cart>();
    }
    // How far an object moves to the right in some time.
    double wayOf(const Ref<DisplayObject>& moving, double time) {
        // The result is negative for a move to the left. Time passes during the call, so two calls
        // in a row measure two successive stretches.
        const double before = moving->x;
        wait(time);
        return moving->x - before;
    }
};

// --- Roles

TEST_F(FiguresTest, ARoleStandsInItsObjectsPlace) {
    open("trials/figures");
    const Ref<Role> greeter = role("greeter");
    ASSERT_TRUE(greeter);
    const Bounds box = greeter->contentBounds(), old = greeter->replacedObject()->contentBounds();
    EXPECT_NEAR(box.width(), old.width(), 1);
    EXPECT_NEAR(box.yMax, old.yMax, 1);
    // The figure is mirrored, while its bounds still match the size and foot of the object it
    // replaces.
    EXPECT_LT(greeter->xScale, 0);
    EXPECT_FALSE(greeter->replacedObject()->isVisible);
    EXPECT_EQ(role("giant")->spine->xScale, 0.6) << "a skeleton is never stretched to fit";
    EXPECT_EQ(ctx().spineObjects.all().size(), 4u);
    // The other orders of its onLoad run again, and whole.
    EXPECT_EQ(*ctx().parser().actionCounterValue(object("loads")), 2);
    EXPECT_EQ(ctx().parser().actionsOf(object("walker"), "onLoad").back()->extension["spine"].toText(),
              "kept");
}

TEST_F(FiguresTest, ARoleFeelsTheCarAndPlaysOneAnimationAfterAnother) {
    open("trials/figures");
    const Ref<SpineAnimation> spine = role("greeter")->spine;
    EXPECT_FALSE(spine->isPlaying());
    driveTo("greeter");
    wait(700);
    EXPECT_EQ(spine->getCurrentName(0), "wave");
    run("spine,play=wave", "greeter");  // does not start it anew
    // The variable is set when the wave ends. It is still unset here, and 700 ms later the wave
    // has ended and the walk has followed.
    EXPECT_TRUE(variable("waved").isNone());
    wait(700);
    EXPECT_EQ(variable("waved").toText(), "yes");
    EXPECT_EQ(spine->getCurrentName(0), "walk");
    run("spine", "greeter");
    EXPECT_FALSE(spine->isPlaying());
}

TEST_F(FiguresTest, ARoleMayRemoveItselfWhenItsAnimationEnds) {
    open("trials/figures");
    driveTo("giant");
    wait(1000);
    // The removal runs from within the animation's own completion call, so the role goes away
    // while its skeleton is being updated.
    run("spine,play=wave,track=1,after=walk,onComplete={remove}", "giant");
    wait(2000);
    EXPECT_FALSE(object("giant"));
    EXPECT_EQ(ctx().spineObjects.all().size(), 3u);
}

TEST_F(FiguresTest, ARoleWalksItsPathWhileItIsSeenAndTheGameRuns) {
    open("trials/figures");
    const Ref<Role> walker = role("walker");
    EXPECT_GT(wayOf(walker, 500), 50);
    ctx().onPause();
    EXPECT_EQ(wayOf(walker, 500), 0);
    ctx().onResume();
    driveTo("giant");
    // Leaves time for the view to move on with the car until the walker is out of sight.
    wait(1000);
    EXPECT_EQ(wayOf(walker, 500), 0);
    driveTo("start");
    wait(500);
    // By now the walker may be on its way back, so either direction will do.
    EXPECT_NE(wayOf(walker, 300), 0);
    // The path moves the role alone; the hidden original stays where it was.
    EXPECT_EQ(walker->replacedObject()->x, 700);
}

TEST_F(FiguresTest, ARoleTakesThePathOfAnExportedObject) {
    open("export/sublevels.json");
    EXPECT_GT(wayOf(role("beetle"), 1000), 100);
    EXPECT_EQ(role("beetle")->replacedObject()->x, 700);
}

TEST_F(FiguresTest, ABodyIsTracedOrMadeOfBoxes) {
    open("trials/figures");
    const Ref<Role> solid = role("solid");
    ASSERT_EQ(solid->fixturesMap.size(), 2u);
    EXPECT_GT(solid->fixturesMap[1].numElements, solid->fixturesMap[0].numElements);
    // Built beforehand and handed over as ext_role, so the order uses this role instead of making
    // one.
    const Ref<Role> own = newRole({"car", ctx()}, stage(), "walker");
    runAction(ctx(), "spine,physics=static,ext_grids={0,0,64,64,200,0,64,64}", object("easel"),
              {{"ext_role", own}});
    EXPECT_EQ(role("easel"), own);
    // Mass grows with the square of the scale, so dividing by it leaves density times area. The
    // eight grid numbers are two boxes, and each 64 by 64 box counts as an area of 1, hence the
    // factor 2.
    EXPECT_NEAR(physics::bodyOf(*own)->mass() / std::pow(own->spine->xScale, 2),
                2 * own->physicProperties->body.fixtures[0].density, 0.01);
    // Makes sure that the body which falls below comes from the order and was not there already.
    ASSERT_FALSE(physics::bodyOf(*object("picture")));
    runAction(ctx(), "spine,physics=dynamic,ext_grids={0,0,64,64}", object("picture"),
              {{"ext_role", newRole({"car", ctx()}, stage(), "walker")}});
    wait(3000);
    EXPECT_NEAR(solid->y, 1300, 80) << "it has fallen onto the road";
    EXPECT_NEAR(object("picture")->y, 1300, 100) << "and so has what had no body before";
}

TEST_F(FiguresTest, EventsOfAnAnimationActOnTheRole) {
    open("trials/figures");
    const Ref<Role> giant = role("giant");
    std::string passedOn;
    const Ref<TrackEntry> entry = giant->playAnim(
        "walk", {.loop = true, .onEvent = [&](TrackEntry&, const Event& event) { passedOn += event.name; }});
    // The events are raised by hand, so the test does not depend on what the animation contains.
    // The role handles the first three itself and passes on just the one it does not know.
    for (const char* name : {"action_hide", "audio_jump", "action_fade_out", "own"})
        entry->onEvent(*entry, {.name = name, .intValue = 100});
    EXPECT_TRUE(SoundLoader.isPlaying("car_jump"));
    wait(200);
    EXPECT_FALSE(giant->isVisible);
    EXPECT_EQ(giant->alpha, 0);
    EXPECT_EQ(passedOn, "own");
}

TEST_F(FiguresTest, ARoleEndsItsActionsAndItsStateWhileItsSkeletonIsStillThere) {
    struct Noting : RoleState {
        // The states write into the caller's log by reference, so the role must be removed while
        // that string still exists.
        Noting(std::string name, std::string& log) : RoleState(std::move(name)), log(log) {}
        void enter(const StateEvent&) override { log += role->name + " " + name + ", "; }
        void onDestroy() override { log += "no " + name + ", "; }
        std::string& log;
    };
    open("trials/figures");
    const Ref<SpineAnimation> skeleton = create<SpineAnimation>("walker");
    // The skeleton is moved before the role is built round it; this offset must not shift the role
    // away from the easel.
    skeleton->translate(500, 0);
    const Ref<Role> own = newRoleExt({"car", ctx()}, skeleton);
    own->name = "bug";
    addToLevel("easel", own, *ctx().host->levelLoader->loaders().front());
    // The new role lies directly beneath the object it was added for.
    EXPECT_EQ(own->parent()->child(own->parent()->indexOf(own.get()) + 1), object("easel"));
    EXPECT_LT(distance(own->worldPlace(), object("easel")->localToContent({})), 1);

    const Bounds atRest = own->contentBounds();
    own->playAnim("wave");
    skeleton->updateNow(500);
    EXPECT_NE(own->contentBounds().width(), atRest.width());
    // Has to undo the pose as well as stop the animation, or the bounds would stay those of the
    // wave at 500 ms.
    own->resetAnim();
    EXPECT_NEAR(own->contentBounds().width(), atRest.width(), 1e-6);

    std::string log;
    GameRole& mind = own->gameRole;
    for (const char* name : {"sit", "run"}) mind.registerState(new Noting(name, log));
    // The event leads to run from sit alone, so the second go below finds no transition and logs
    // nothing.
    mind.addStateEvents({{"go", {"sit"}, "run"}});
    mind.fsm.start("sit");
    mind.doStateEvent("go");
    mind.doStateEvent("go");
    const auto leave = [&](QueuedAction& action) {
        // Runs during the removal and still needs both the role and its skeleton.
        EXPECT_EQ(action.params().role, own.get());
        log += skeleton->isRemoved() ? "too late, " : "action, ";
    };
    mind.addAction("sys.async");
    mind.addAction("sys.interruptable", {.destroyFunc = leave});
    own->removeSelf();
    // The start logs "bug sit", the first go "no sit, bug run", and the removal "action, no run":
    // queued actions end before the current state does.
    EXPECT_EQ(log, "bug sit, no sit, bug run, action, no run, ");
}

TEST_F(FiguresTest, TheBouldersOfTheBeetlesSectionFallAndBlockNobody) {
    openRoad({.levelNames = {"road/levelstart", "road/level12", "road/levelend"}, .admitsAllActions = false});
    hold(1, 14000);
    EXPECT_FALSE(object("kite")->isVisible);
    paintKite();
    wait(500);
    const Ref<Role> kite = roleOf(object("kite"));
    ASSERT_TRUE(kite && kite->isVisible);
    // Every paintable part must hold at least one byte above zero, since an untouched canvas would
    // be blank.
    for (const auto& part : kite->spine.as<car::SpineCanvas>()->paintableParts())
        EXPECT_GT(
            std::ranges::count_if(capturePixels(*part->canvas)->rgba, [](int byte) { return byte > 0; }), 0)
            << "the one that flies is the one that was painted";
    EXPECT_GT(wayOf(kite, 1000), 50);
    hold(1, 8000);
    EXPECT_TRUE(ctx().game->gameFinished);
    for (const char* boulder : {"boulder1", "boulder2"}) EXPECT_NEAR(object(boulder)->y, 1350, 20) << boulder;
}

// --- Painting

TEST_F(FiguresTest, PaintingTakesTheCarUntilItIsConfirmed) {
    open("trials/figures");
    EXPECT_EQ(ctx().host->ui.drawLayerGroup->count(), 1);
    driveTo("easel");
    wait(1000);
    EXPECT_FALSE(host->isCarControllable());
    // The variable waits for the confirmation, not for the painting to open.
    EXPECT_TRUE(variable("painted").isNone());
    paintKite();
    wait(200);
    EXPECT_TRUE(host->isCarControllable());
    EXPECT_EQ(variable("painted").toText(), "yes");
}

TEST_F(FiguresTest, APaintingIsHeardOfThoughItsTagHasBecomeARole) {
    open("trials/figures");
    // Created here but executed later, so the tagged object turns into a role in between. This
    // order of steps is the point of the test.
    const Ref<Action> painting = createAction(ctx(), "pintamo,config=walker,tag=loads", object("start"));
    run("spine,name=walker", "loads");
    run("pintamo_complete,tag=loads,order={set,heard=yes}");
    painting->execute();
    wait(1000);
    press("next");  // the beetle has no part to paint
    press("confirm");
    wait(200);
    EXPECT_EQ(variable("heard").toText(), "yes");
}

// --- Vehicles

TEST_F(FiguresTest, AVehicleHasItsOwnEngineSoundAndStopsOverAnUnknownOne) {
    open("trials/vehicles");
    run("npc_train,status=start", "train");
    wait(100);
    EXPECT_TRUE(SoundLoader.isPlaying("car_minigame_train_move"));

    // The error does not come back through run, so it has to be announced before the order is
    // given.
    expectUnhandledErrors();
    run("npc_car,status=start,sound=unknown", "start");
    wait(100);
    EXPECT_FALSE(npc("start")->isPowering());
}

TEST_F(FiguresTest, AVehicleDrivesUntilItsTailHasPassedTheGoal) {
    open("trials/vehicles");
    EXPECT_NEAR(npc("truck")->contentBounds().xMin, object("truck")->contentBounds().xMin, 2);
    for (const auto& [sign, vehicle, goal] :
         {std::tuple{"go", "truck", "depot"}, {"whistle", "train", "halt"}}) {
        const Ref<Cart> driven = npc(vehicle);
        // A vehicle stands still until the car reaches its sign.
        EXPECT_NEAR(wayOf(driven->getBody(), 500), 0, 5) << vehicle;
        driveTo(sign);
        wait(6000);
        // It is the tail's left edge that has to reach the goal's right edge, so a long train
        // drives on after its front has passed.
        EXPECT_NEAR(driven->getTail()->contentBounds().xMin, object(goal)->contentBounds().xMax, 60)
            << vehicle;
        EXPECT_FALSE(driven->isPowering());
    }
    run("npc_car,status=start", "truck");
    EXPECT_GT(wayOf(npc("truck")->getBody(), 1000), 200) << "the goal is forgotten";
    EXPECT_EQ(ctx().npcs.all().size(), 3u);
}

TEST_F(FiguresTest, ACarIsControlledAndHidden) {
    open("trials/vehicles");
    const Ref<Cart> bus = npc("bus");
    const Ref<Action> control = runAction(ctx(), "npc_car,status=control,speed=200", object("bus"));
    EXPECT_EQ(bus->getMaxSpeed(), 450);
    EXPECT_GT(wayOf(bus->getBody(), 700), 100) << "mirrored, it still drives to the right";
    control->onControlUpdate({.speedScale = 0});
    // Zero exactly: a speed scale of 0 holds the vehicle at once, without letting it roll on.
    EXPECT_EQ(wayOf(bus->getBody(), 300), 0);
    control->onControlUpdate({.speedScale = 1});
    EXPECT_GT(wayOf(bus->getBody(), 700), 100);
    // A hidden vehicle does not drive, even when it is told to start.
    run("npc_car,status=hide;npc_car,status=start", "bus");
    EXPECT_FALSE(bus->isVisible);
    EXPECT_EQ(wayOf(bus->getBody(), 300), 0);
    // The level owns its vehicles and takes them along when it is removed.
    ctx().removeSelf();
    EXPECT_TRUE(bus->isRemoved());
}

}  // namespace

}  // namespace ruxi::levels
