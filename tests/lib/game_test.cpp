/*
 * Exercises the life cycle of a game, the queue of actions and the camera, each with a fixture of
 * its own. In the first two parts callbacks append short words to a log, and comparing the whole
 * log checks both what happened and in which order. The camera tests move a car, let frames pass
 * and compare where the layers end up on the screen. Time moves just when a test advances the
 * engine, so the waits are part of what is tested.
 */
#include "engine/device/events.h"
#include "lib/game/action_manager.h"
#include "lib/game/base_game.h"
#include "lib/game/camera.h"
#include "lib/media/sound_list.h"
#include "lib/start/set_up.h"
#include "test_run.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

struct BaseGameTest : UiTest {
    BaseGameTest() { setUpApp({}); }
};

TEST_F(BaseGameTest, ASuspendPausesTimersAndOwnSoundsAndNothingOutlivesTheExit) {
    BaseGame game(create<Group>(), "car");
    const Ref<GameContext> ctx = game.context();
    std::string log;
    // Added before create(), so that the first signal is heard as well. Each handler keeps its own
    // copy of the step.
    for (const std::string step : {"create", "start", "suspend", "pause", "resume", "exit"})
        ctx->signals["game_" + step].add([&log, step](const Values&) { log += step + " "; });
    game.create();
    game.start();
    ctx->timerMgr.setTimeout(300, [&] { log += "timer "; });
    ctx->timerMgr.setTimeout(900, [&] { log += "late "; });
    SoundLoader.play("car_jump");
    engine.advance(50);
    systemEvents().emit(SystemEvent::applicationSuspend);
    // The suspend event and this call together give one "pause", and the single resume event ends
    // it.
    game.pause();
    engine.advance(5000);
    EXPECT_TRUE(SoundLoader.isPlaying("car_jump"));
    systemEvents().emit(SystemEvent::applicationResume);
    // With the 50 ms from before the pause the timers have now run 350 ms. The one for 300 has
    // fired, and the one for 900 must be dropped by the exit.
    engine.advance(300);
    game.exit();
    systemEvents().emit(SystemEvent::applicationSuspend);
    engine.advance(1000);
    EXPECT_EQ(log, "create start suspend pause resume timer exit ");
    EXPECT_FALSE(SoundLoader.findSound("car_jump"));
}

// --- The queue

struct QueueTest : UiTest {
    // Declared before the queue and so destroyed after it, which keeps the log alive for notes
    // made while the queue goes down.
    std::string log;
    ActionManager queue;

    // Notes all that happens to it, and ends only by over().
    struct Noting : QueuedAction {
        // The queue creates the actions from their type alone, so the log reaches them through a
        // static pointer that each test sets anew.
        static inline std::string* log;
        void note(const std::string& what) { *log += params().values["id"].toText() + what + " "; }
        void start() override { note("+"); }
        void onInterrupt(const Value& interrupt) override { note("!" + interrupt.toText()); }
        void onDestroy() override { note("-"); }
    };
    QueueTest() {
        Noting::log = &log;
        queue.registerAction<Noting>("noting");
    }
    void request(const char* id, bool mustHappen = false, const Value& interrupt = false) {
        // Notes an "x" for a request that is thrown out before it became an action.
        const auto dropped = [this, id] { log += std::string(id) + "x "; };
        queue.setNextAction("noting", {.mustHappen = mustHappen, .onRemove = dropped, .values = {{"id", id}}},
                            interrupt);
    }
};

TEST_F(QueueTest, TheNewestRequestWinsAndTheRunningActionIsAskedOnce) {
    // "a" starts at once and "b" asks it to stop. "c" then replaces "b", and "d" replaces "c",
    // without "a" being asked again.
    for (const char* id : {"a", "b", "c", "d"}) request(id, false, id);
    EXPECT_THROW(queue.setNextAction("sys.empty"), ProgramError);
    const Ref<QueuedAction> first = queue.currentAction();
    first->over();
    // A second over() must have no effect. It must not end "d", which runs by now.
    first->over();
    EXPECT_THROW(queue.finishAction(first.get()), ProgramError);
    EXPECT_EQ(queue.previousAction(), first);
    EXPECT_EQ(log, "a+ a!b bx cx a- d+ ");
}

TEST_F(QueueTest, WhatMustHappenStartsAndIsInterruptedThen) {
    request("a");
    request("b", true);
    // "c" cannot push out "b", which must happen, so it waits behind it. Its interrupt is
    // delivered as soon as "b" starts, hence "b!true" right after "b+".
    request("c", false, true);
    queue.finishAction();
    const Ref<QueuedAction> running = queue.currentAction();
    // "c" never started, yet it is noted as "c-" and not as "cx" like a replaced request.
    queue.clearQueue();
    running->over();
    EXPECT_EQ(log, "a+ a!false a- b+ b!true c- b- ");
}

TEST_F(QueueTest, OnlyItsOwnWordCutsADelayShort) {
    // Cut short, the delay lets "a" start before the bar and skips onAfter, so the closing bracket
    // is missing. With any other word the full 500 ms pass first.
    for (const auto& [word, expected] : {std::pair{"stop_sys_delay", "( a+ | "}, {"stop", "( | ) a+ "}}) {
        log.clear();
        queue.setNextAction(
            "sys.delay",
            {.time = 500, .onBefore = [this] { log += "( "; }, .onAfter = [this] { log += ") "; }});
        request("a", false, word);
        log += "| ";
        engine.advance(600);
        EXPECT_EQ(log, expected);
        queue.clearQueue();
    }
}

TEST_F(QueueTest, AnActionThatThrowsDoesNotBlockTheQueue) {
    expectUnhandledErrors();
    const auto fail = [] { throw ProgramError("no such sound"); };
    for (const char* name : {"sys.async", "sys.delay", "sys.uninterruptable"}) {
        log.clear();
        // All three callbacks throw, so whichever of them an action uses, it fails and has to make
        // room for "a".
        queue.setNextAction(name, {.mainFunc = fail, .onExecute = fail, .onBefore = fail});
        request("a");
        EXPECT_EQ(log, "a+ ") << name;
        queue.clearQueue();
    }
}

// --- The camera

struct CameraTest : UiTest {
    Ref<Group> view = create<Group>(), far = createIn<Group>(*view), grounds = createIn<Group>(*view);
    Ref<Camera> camera = new Camera(view, CameraStyle::driving());
    Ref<DisplayObject> car = createIn<Rect>(*grounds, 0, 0, 10, 10);

    CameraTest() {
        view->scale(2, 2);
        // The far layer moves by a tenth sideways and, with no ratio given, fully up and down.
        camera->addLayer("far", far, {.moveRatioX = 0.1, .scaleRatio = 0.5});
        camera->addLayer("grounds", grounds);
        camera->setPosition({});
        camera->setFocus(car);
        camera->track();
    }
};

TEST_F(CameraTest, LayersFollowByTheirRatiosAndZoomAboutTheAnchor) {
    car->translate(500, 100);
    engine.tick();
    EXPECT_EQ(car->localToContent({}), Vec2());
    // The car's way of (500, 100) moves this layer by (-50, -100), which the view's scale of 2
    // doubles.
    EXPECT_EQ(far->localToContent({}), Vec2({-100, -200}));

    int reports = 0;
    camera->scaleBy(-0.5, 0.1, [&] { ++reports; });
    engine.advance(2000);
    EXPECT_EQ(reports, 1);
    EXPECT_NEAR(grounds->xScale, 0.5, 0.009);
    // The ratio works as an exponent: 0.5 to the power of 0.5 is about 0.71.
    EXPECT_NEAR(far->xScale, std::sqrt(0.5), 0.02);
    EXPECT_LT(distance(camera->screen2World({}, "far"), {50, 100}), 1e-6);
    EXPECT_LT(distance(camera->world2Screen({500, 100}, "grounds"), {}), 1e-6);
}

TEST_F(CameraTest, EveryGlideReportsAlsoOnALockedAxisAndAZoomWaitsForIt) {
    std::string log;
    camera->setFocus(createIn<Rect>(*grounds, 0, 0, 10, 10), 0.01, [&] { log += "here "; });
    // The new focus already stands at the anchor, so the glide reports within the call, before any
    // frame.
    EXPECT_EQ(log, "here ");
    camera->lockYTracking(true);
    // With the vertical locked the target's 900 in y is never reached. The glide must report all
    // the same, or the zoom behind it would wait for ever.
    camera->setFocus(createIn<Rect>(*grounds, 900, 900, 10, 10), 0.01, [&] { log += "there "; });
    camera->scaleBy(0, 0.03, [&] { log += "zoomed "; });
    engine.advance(3000);
    EXPECT_EQ(log, "here there zoomed ");
}

TEST_F(CameraTest, TheVerticalFollowFadesOutAndComesBack) {
    camera->lockYTracking(true);
    // The lock fades the following out over time, so the car may move just after the fade has
    // ended.
    engine.advance(600);
    car->y = -300;
    engine.advance(600);
    EXPECT_EQ(grounds->y, 0);
    camera->lockYTracking(false);
    engine.advance(100);
    EXPECT_LT(grounds->y, 100);
    engine.advance(3500);
    EXPECT_NEAR(grounds->y, 300, 1e-6);
}

TEST_F(CameraTest, AClampedLayerSlidesBackOverItsBand) {
    createIn<Rect>(*far, 0, 0, 100, 1000);
    camera->addLayer("far", far, {.clampInfo = {{-800, 800}}});
    car->y = -300;
    engine.advance(500);
    // Unclamped, the top edge would go from -1000 to -400. It comes to rest ten units beyond the
    // limit of -800.
    EXPECT_NEAR(far->contentBounds().yMin, -810, 1e-6);
}

TEST_F(CameraTest, APlainCameraFollowsUpButNotDown) {
    camera = new Camera(view);
    camera->addLayer("grounds", grounds);
    camera->setPosition({});
    camera->setFocus(car);
    // At y = 100 the car is lower and shows at 200, so the camera did not follow. At -100 it is
    // brought back to 0. Sideways it is followed both times.
    for (const auto& [y, onScreen] : {std::pair{100, 200}, {-100, 0}}) {
        car->translate(300, y - car->y);
        camera->update();
        EXPECT_EQ(car->localToContent({}), Vec2(0, onScreen));
    }
}

TEST_F(CameraTest, TheViewShiftsToItsBoundaryWithoutALayerThatWasRemoved) {
    camera->boundaryWidth = 1560;
    camera->moveToxMin(500);
    EXPECT_EQ(view->x, 1000);
    EXPECT_EQ(far->x, -100);
    camera->lockYTracking(true);  // its transition points into the layer's record
    camera->rmoveLayer("far");
    camera->moveToxMax(500);
    // Long enough for the lock's transition to have written into the removed record, had it been
    // left running.
    engine.advance(600);
    EXPECT_EQ(view->x, 0);
    EXPECT_TRUE(far->isRemoved());
    EXPECT_EQ(far->x, -100);
}

TEST_F(CameraTest, APauseDoesNotUndoALevelsLock) {
    camera->stopTrack();
    camera->pause();
    camera->resume();
    EXPECT_FALSE(camera->isTracking());
    camera->track();
    // Pauses are not counted, so one resume is enough. The second pause must not remember the
    // paused state as the one to return to.
    for (int i = 0; i < 2; ++i) camera->pause();
    camera->resume();
    EXPECT_TRUE(camera->isTracking());
}

}  // namespace

}  // namespace ruxi
