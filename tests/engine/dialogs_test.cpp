/*
 * Tries alerts and toasts in a headless engine, where the tests move the clock with advance() and
 * put in taps and keys as lines of text for Play. Alerts queue up: one is shown at a time, and its
 * answer brings up the next. The fixture's ask() gathers the answers in one string, so a single
 * comparison checks which buttons were taken and in what order. The size tests set the window's
 * viewport apart from the layout's, as the two can differ once a window has been resized.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/dialogs/alert.h"
#include "engine/dialogs/toast.h"
#include "engine/display/shape.h"

namespace ruxi {

namespace {

struct DialogsTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-dialogs"}};
    Play play{engine};
    std::string answers;  // the buttons in the order they came, "x" for cancelled

    // Buttons are named from 1 but answered from 0: a tap on "alert-1" adds "0" and one on
    // "alert-2" adds "1".
    Ref<DisplayObject> ask(const std::string& message, bool isCancellable = true) {
        return showAlert({.message = message,
                          .buttons = {"❌", "✔️"},
                          .isCancellable = isCancellable,
                          .onAnswer = [this](std::optional<int> button) {
                              answers += button ? std::to_string(*button) : "x";
                          }});
    }
    // The 600 ms carry the alert past its first half second, in which a press would not count.
    void answer(const std::string& button) {
        engine.advance(600);
        play.line("tap \"" + button + "\"");
    }
};

// It comes up under a finger that is drawing dots.
TEST_F(DialogsTest, AnAlertTakesNoPressThatBeganInItsFirstHalfSecond) {
    ask("first");
    ask("second");
    for (const char* sum : {"", "1"}) {
        for (int dots = 0; dots < 3; ++dots) play.line("tap \"alert-2\"");
        // This press begins too early and is let go a second later, so it is the beginning that
        // decides, not the release.
        play.line("press \"alert-2\"");
        engine.advance(1000);
        play.line("release");
        EXPECT_EQ(answers, sum);
        answer("alert-2");
    }
    EXPECT_EQ(answers, "11");
}

TEST_F(DialogsTest, AlertsAnswerOneAfterTheOther) {
    ask("first");
    ask("second");
    const Ref<DisplayObject> third = ask("third");
    ask("fourth");
    EXPECT_TRUE(isTextShown("first"));
    EXPECT_FALSE(isTextShown("second"));
    answer("alert-2");
    EXPECT_TRUE(isTextShown("second"));
    // Taken out of the queue it gives no answer at all, not even "x", which is why the sum below
    // has three signs for four alerts.
    third->removeSelf();  // while it waits
    EXPECT_TRUE(isTextShown("second"));
    answer("alert-1");
    EXPECT_TRUE(isTextShown("fourth"));
    // The back key needs no waiting time: "fourth" has only just come up and is cancelled at once.
    play.line("key back");
    EXPECT_EQ(answers, "10x");
    EXPECT_FALSE(findShown("alert"));
}

TEST_F(DialogsTest, AnOpenAlertMakesWayForOneThatComesFirst) {
    ask("first");
    ask("second");
    engine.advance(100);
    // Without buttons of its own the alert still has an "alert-1" to tap. "first" is put back, not
    // cancelled, so it leaves no "x" and is answered later.
    showAlert({.message = "urgent",
               .onAnswer = [this](std::optional<int>) { answers += "!"; },
               .comesFirst = true});
    EXPECT_TRUE(isTextShown("urgent"));
    EXPECT_FALSE(isTextShown("first"));
    answer("alert-1");
    EXPECT_TRUE(isTextShown("first"));
    answer("alert-1");
    EXPECT_TRUE(isTextShown("second"));
    EXPECT_EQ(answers, "!0");
}

TEST_F(DialogsTest, AnAnswerMayAskAgain) {
    // The handler runs while the first alert is closing, so the queue has to bear a new entry at
    // that moment.
    showAlert({.message = "one", .onAnswer = [&](std::optional<int>) { ask("two"); }});
    answer("alert-1");
    EXPECT_TRUE(isTextShown("two"));
}

TEST_F(DialogsTest, NothingBelowAnAlertHearsOfFingersOrKeys) {
    int heard = 0;
    const Ref<Rect> below = create<Rect>(768, 1024, 1536, 2048);
    // Both listeners count and return true, as a listener does that takes the event.
    below->addTouchListener([&](TouchEvent&) { return ++heard > 0; });
    keyListeners().add([&](const KeyEvent&) { return ++heard > 0; });
    const Ref<DisplayObject> alert = ask("stay", false);
    engine.advance(600);
    play.line("tap 100,100");
    play.line("key back");
    EXPECT_EQ(heard, 0);
    EXPECT_TRUE(isTextShown("stay"));
    // Removal by code closes the alert without calling onAnswer, and fingers and keys reach what
    // lies below again.
    alert->removeSelf();
    EXPECT_EQ(answers, "");
    play.line("tap 100,100");
    play.line("key back");
    EXPECT_GT(heard, 2);
}

TEST_F(DialogsTest, ALongTextStaysOnTheScreenWithItsButtons) {
    std::string text;
    // 60 words of 35 characters, space included, make 2100 characters.
    for (int i = 0; i < 60; ++i) text += "Donaudampfschifffahrtsgesellschaft ";
    ask(text);
    engine.advance(500);
    const Bounds area = viewport().visibleArea();
    for (const char* name : {"alert", "alert-1", "alert-2"}) {
        const Bounds box = findShown(name)->contentBounds();
        // Two opposite corners inside a rectangle mean that the whole box is inside.
        EXPECT_TRUE(area.contains({box.xMin, box.yMin}) && area.contains({box.xMax, box.yMax})) << name;
    }
}

// As beside a second window.
TEST_F(DialogsTest, AnAlertIsAsLargeInAWindowThatHasShrunkAsInANewOne) {
    const Viewport wide = Viewport::forWindow(1366, 720), half = Viewport::forWindow(683, 720);
    // Measures the second button in pixels of the half window, whatever layout it was made in.
    // Answering before the return clears the alert away, so that the next call finds its own.
    const auto pixels = [&](const Viewport& layout) {
        detail::setViewport(layout);
        ask("question");
        engine.advance(600);
        const double width = layout.toWindow(683, 720).apply(findShown("alert-2")->contentBounds()).width();
        answer("alert-2");
        return width;
    };
    detail::setWindowViewport(half);
    EXPECT_NEAR(pixels(wide), pixels(half), 1);
    EXPECT_EQ(answers, "11");
}

TEST_F(DialogsTest, AnAlertOnATallSheetInAWideWindowIsNoWiderThanTheSheet) {
    detail::setWindowViewport(Viewport::forWindow(1366, 768));
    // Fitted to the 768 pixels of height, such a sheet would be about 346 pixels wide in a window
    // of 1366.
    detail::setViewport(windowViewport().showing({1536, 3413}));
    ask("question");
    engine.advance(600);
    const Bounds box = findShown("alert")->contentBounds(), sheet = viewport().visibleArea();
    EXPECT_GE(box.xMin, sheet.xMin);
    EXPECT_LE(box.xMax, sheet.xMax);
}

TEST_F(DialogsTest, AnOpenAlertHasItsOldSizeOnceTheWindowHas) {
    const Viewport wide = Viewport::forWindow(1366, 720), half = Viewport::forWindow(683, 720);
    detail::setViewport(wide);
    detail::setWindowViewport(wide);
    ask("question");
    engine.advance(600);
    const double width = findShown("alert-2")->contentBounds().width();
    // Only the width after the way back to the wide window is compared; the alert learns of each
    // change through resized().
    for (const Viewport& window : {half, wide}) {
        detail::setWindowViewport(window);
        resized().emit();
    }
    EXPECT_NEAR(findShown("alert-2")->contentBounds().width(), width, 1);
}

TEST_F(DialogsTest, AToastGoesByItselfAndInTheWayOfNothing) {
    int touched = 0;
    create<Rect>(768, 1024, 1536, 2048)->addTouchListener([&](TouchEvent&) { return ++touched > 0; });
    showToast("old");
    engine.advance(1000);
    showToast("new", 3000);
    EXPECT_FALSE(isTextShown("old"));
    // 2500 of its 3000 ms are over, so the toast still stands; the 1000 ms further down take it
    // past its end.
    engine.advance(2500);
    const Vec2 middle = findShown("toast")->contentBounds().centre();
    play.line("tap " + std::to_string(middle.x) + "," + std::to_string(middle.y));
    EXPECT_GT(touched, 0);
    engine.advance(1000);
    EXPECT_FALSE(findShown("toast"));
}

}  // namespace

}  // namespace ruxi
