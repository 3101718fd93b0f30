/*
 * System events, resizes and simulated time are sent into a headless engine to check how the
 * program starts, rests, comes back and closes. The start gate lets the program pass once, the
 * logo covers the first screen until it is told to go, and the close button asks when a screen
 * holds unsaved work. Further tests cover the resume callback, the usable area and the shared
 * touch cover. The order matters throughout: a gate or a program is opened first, and the start
 * event is sent afterwards.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/dialogs/alert.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "lib/config/app.h"
#include "lib/scenes/my_scene.h"
#include "lib/start/logo.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "lib/start/start_gate.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace {

const auto start = SystemEvent::applicationStart, suspend = SystemEvent::applicationSuspend,
           resume = SystemEvent::applicationResume;

struct StartTest : testing::Test {
    // The landscape size of 4:3 is what the test of the usable area relies on.
    Engine engine{
        {.headless = true, .width = 1024, .height = 768, .home = testing::TempDir() + "ruxi-start"}};
    int passed = 0;
    void open(bool isMobile) {
        openStartGate(isMobile, [this] { ++passed; });
    }
};

TEST_F(StartTest, ADesktopPassesTheGateAtOnce) {
    open(false);
    EXPECT_EQ(passed, 0);
    systemEvents().emit(start);
    EXPECT_EQ(passed, 1);
    // Neither a resize nor a resume may let the program pass a second time, so the count stays at
    // 1.
    resized().emit();
    systemEvents().emit(resume);
    engine.advance(1000);
    EXPECT_EQ(passed, 1);
}

TEST_F(StartTest, APhonePassesTheGateOnceWithAResizeOrWithoutOne) {
    open(true);
    systemEvents().emit(start);
    resized().emit();
    EXPECT_EQ(passed, 1);
    resized().emit();
    engine.advance(1000);
    EXPECT_EQ(passed, 1);
    // The second gate begins with a count of 1. Without a resize it passes on its own, between 480
    // and 520 ms after the start event.
    clearEvents();

    open(true);
    systemEvents().emit(start);
    engine.advance(480);
    EXPECT_EQ(passed, 1);
    engine.advance(40);
    EXPECT_EQ(passed, 2);
}

TEST_F(StartTest, ARestDisarmsTheGateUntilTheProgramIsBack) {
    open(true);
    systemEvents().emit(start);
    engine.advance(400);
    // The gate has waited 400 ms here. During the rest neither the passing time nor a resize opens
    // it.
    systemEvents().emit(suspend);
    engine.advance(1000);
    resized().emit();
    EXPECT_EQ(passed, 0);
    systemEvents().emit(resume);
    // The wait begins anew on resume: 400 + 480 ms would have been enough if the time before the
    // rest still counted.
    engine.advance(480);
    EXPECT_EQ(passed, 0);
    engine.advance(40);
    EXPECT_EQ(passed, 1);
}

// Fills the usable area and never calls destroyLogo, so the test alone decides when the logo goes.
struct First : Scene {
    void create() override {
        createIn<Rect>(view(), screen().CX, screen().CY, screen().RW, screen().RH)->name = "first";
    }
};

TEST_F(StartTest, TheLogoStaysUntilTheFirstScreenEndsIt) {
    scenes().enter("first", [] { return Ref<Scene>(new First); });
    ASSERT_TRUE(startProgram({}, "first"));
    EXPECT_FALSE(findShown("logo"));
    systemEvents().emit(start);
    engine.tick();  // the free storage is known
    EXPECT_TRUE(findShown("logo"));
    engine.advance(2000);
    EXPECT_EQ(scenes().currentName(), "first");
    // The first screen is current by now, yet the logo still lies over it and takes the touches.
    EXPECT_TRUE(findTouchable("logo"));

    destroyLogo();  // only lets the screen appear
    engine.advance(1000);
    EXPECT_FALSE(findShown("logo"));
    bool isGone = false;
    // A later call with a callback ends the logo for good, but not within the call itself. The
    // callback comes during the following second.
    destroyLogo([&] { isGone = true; });
    EXPECT_FALSE(isGone);
    engine.advance(1000);
    EXPECT_TRUE(isGone);
    // The flag is still true here, so finding it false right after the call proves that the
    // callback ran at once, there being nothing left to wait for.
    destroyLogo([&] { isGone = false; });
    EXPECT_FALSE(isGone);
}

TEST_F(StartTest, TheCloseButtonAsksWhereWorkWouldBeLost) {
    struct Lesson : MyScene {
        bool hasStrokes = false;
        bool holdsUnsavedWork() const override { return hasStrokes; }
    };
    const Ref<Lesson> lesson(new Lesson);
    // The factory hands out the same object each time, so the test can change hasStrokes on the
    // screen that is open.
    scenes().enter("lesson", [lesson] { return lesson; });
    ASSERT_TRUE(startProgram({.scene = "lesson"}, "home"));
    systemEvents().emit(start);
    engine.advance(500);
    // True as soon as one close listener claims the close for its question. Without unsaved work
    // none does.
    const auto isAsked = [] { return closeListeners().any([](const CloseListener& ask) { return ask(); }); };
    EXPECT_FALSE(isAsked());
    lesson->hasStrokes = true;
    const Ref<DisplayObject> other = showAlert({.message = "other"});
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(isTextShown("other"));  // the question does not wait behind it
    other->removeSelf();
    // The first answer keeps the program running, as the check at the top of the second round
    // shows. The second answer ends it.
    for (const char* answer : {"alert-1", "alert-2"}) {
        EXPECT_FALSE(engine.isEnding());
        EXPECT_TRUE(isAsked());
        EXPECT_TRUE(isAsked());  // pressed again, it is still one question
        engine.advance(600);
        Play(engine).line(std::string("tap \"") + answer + '"');
        // One tap has to clear everything, although the close button was pressed twice.
        EXPECT_FALSE(findShown("alert"));
    }
    EXPECT_TRUE(engine.isEnding());
}

TEST_F(StartTest, AScreenHearsThatTheProgramIsBack) {
    ASSERT_TRUE(setUpApp({}));
    int calls = 0;
    // The handler empties its own slot while it runs. It counts first, because the assignment may
    // destroy the lambda together with its captures.
    app().onResumeCustom = [&] {
        ++calls;
        app().onResumeCustom = nullptr;
    };
    systemEvents().emit(resume);
    systemEvents().emit(resume);
    EXPECT_EQ(calls, 1);
}

TEST_F(StartTest, TheUsableAreaIsWhatIsSeen) {
    const Screen area = screen();
    EXPECT_NEAR(area.RW / area.RH, 4.0 / 3, 1e-9);
    EXPECT_EQ(Vec2(area.T, area.B), Vec2(0, 2048));
    // The horizontal middle is 768 both as CX and as the left edge plus half the width, so the
    // area spreads evenly to both sides of it.
    EXPECT_EQ(Vec2(area.CX, area.L + area.RW / 2), Vec2(768, 768));
}

TEST_F(StartTest, TheScreenIsCoveredAsLongAsSomebodyHoldsTheCover) {
    int touched = 0;
    create<Rect>(768, 1024, 500, 500)->addTouchListener([&](TouchEvent& event) {
        // Only the beginning of a touch counts, so a press with its release adds exactly 1.
        touched += event.phase == TouchPhase::began;
        return true;
    });
    const auto tap = [&] {
        touches().press(1, {768, 1024}, engineTime());
        touches().release(1, {768, 1024}, engineTime());
    };
    // Each holder has a share of its own. Dropping the first must leave the screen covered, and
    // only dropping the second opens it.
    std::shared_ptr<void> first = coverScreen(), second = coverScreen();
    first.reset();
    tap();
    EXPECT_EQ(touched, 0);
    second.reset();
    tap();
    EXPECT_EQ(touched, 1);
}

}  // namespace

}  // namespace ruxi
