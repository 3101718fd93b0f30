/*
 * Drives timers and transitions by hand: time passes only through tick() and advance(), in ticks
 * of about 16.7 ms, so the tests can name the tick in which something is due. Timers are judged by
 * how often and in which order they call, transitions by the values they leave on a shape before,
 * during and after their run. The fixture's engine has to live while either is used.
 */
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "engine/display/transitions.h"
#include "engine/time/clock.h"
#include "engine/time/easing.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {

struct TimeTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-time"}};
    std::vector<double> calls;
    // Records the time of each call; the size of calls is the number of firings.
    auto note() {
        return [this](const TimerEvent& event) { calls.push_back(event.time); };
    }
};

TEST_F(TimeTest, TimersNeverFireInTheTickThatStartedThem) {
    int calls = 0;
    // The inner timer is also due at once but has to wait for the next tick, so timers that start
    // each other can't keep one tick going forever.
    timers().start(0, [&] {
        ++calls;
        timers().start(0, [&] { ++calls; });
    });
    EXPECT_EQ(calls, 0);
    engine.tick();
    EXPECT_EQ(calls, 1);
    engine.tick();
    EXPECT_EQ(calls, 2);
}

TEST_F(TimeTest, ShortPeriodsCatchUpButOweNothing) {
    // The period is shorter than a tick, so some ticks fire it twice: 34 calls need 340 of the 350
    // ms.
    timers().start(10, note(), 34);
    engine.advance(350);
    EXPECT_EQ(calls.size(), 34u);
    calls.clear();
    // About 16 calls would be due in each tick, but 5 are made and the rest is dropped: the second
    // tick adds 5 again, no backlog.
    const Ref<Timer> hasty = timers().start(1, note(), endless);
    engine.tick();
    EXPECT_EQ(calls.size(), 5u);
    engine.tick();
    EXPECT_EQ(calls.size(), 10u);
    hasty->cancel();
}

TEST_F(TimeTest, DueTimesDecideTheOrder) {
    std::string order;
    // All three fall due in the same tick. The earlier due time goes first, and equal times keep
    // the order of their start.
    timers().start(12, [&] { order += 'b'; });
    timers().start(5, [&] { order += 'a'; });
    timers().start(12, [&] { order += 'c'; });
    engine.tick();
    EXPECT_EQ(order, "abc");
}

TEST_F(TimeTest, AResumedTimerWaitsOnlyWhatWasLeft) {
    const Ref<Timer> timer = timers().start(100, note());
    engine.advance(50);
    timer->pause();
    // A second pause must not change the 50 ms that are left.
    timer->pause();
    engine.advance(1000);
    EXPECT_TRUE(calls.empty());
    timer->resume();
    engine.advance(50);
    EXPECT_EQ(calls.size(), 1u);
    EXPECT_TRUE(timer->isOver());
    // Calls on a timer that is over are allowed.
    timer->resume();
    timer->cancel();
}

TEST_F(TimeTest, ATimerMayCancelItselfAndOthers) {
    Ref<Timer> other = timers().start(20, note(), endless);
    Ref<Timer> own;
    int rounds = 0;
    // Captures own by reference, because it is assigned only after the lambda has been made. It
    // fires at 16, 32 and 48 ms, while the other can reach 20 and 40 before it is cancelled.
    own = timers().start(
        16,
        [&] {
            if (++rounds < 3) return;
            own->cancel();
            other->cancel();
        },
        endless);
    engine.advance(500);
    EXPECT_EQ(rounds, 3);
    EXPECT_LE(calls.size(), 3u);
}

TEST(Easing, CurvesKeepTheirEndsAndMeetInTheMiddle) {
    for (int curve = 0; curve <= static_cast<int>(Easing::inOutBounce); ++curve) {
        const Easing easing = static_cast<Easing>(curve);
        EXPECT_EQ(ease(easing, 0), 0);
        EXPECT_EQ(ease(easing, 1), 1);
        // Relies on the order of the enum: after value 0 the curves come in threes, and the third
        // of each is the mirrored one that passes 0.5 halfway. A new curve has to keep to this.
        const bool isMirrored = curve > 0 && curve % 3 == 0;
        EXPECT_NEAR(isMirrored ? ease(easing, 0.5) : 0.5, 0.5, 1e-9) << curve;
    }
    EXPECT_NEAR(ease(Easing::outQuad, 0.5), 0.75, 1e-9);
    // Gives about -0.088: the curve first swings back below its start.
    EXPECT_NEAR(ease(Easing::inBack, 0.5), 0.25 * (2.70158 * 0.5 - 1.70158), 1e-9);
    EXPECT_GT(ease(Easing::outElastic, 0.15), 1);
    EXPECT_NEAR(ease(Easing::outBounce, 1 / 2.75), 1, 1e-9);
}

TEST_F(TimeTest, TransitionsEndExactlyAndOnce) {
    const Ref<Rect> card = create<Rect>(10, 20, 100, 50);
    int ends = 0;
    transitions().add(card, {.time = 300,
                             .delay = 100,
                             .transition = Easing::outElastic,
                             .x = 0.1,
                             .width = 200,
                             .onComplete = [&] { ++ends; }});
    // With the delay the move runs from 100 to 400 ms. At 450 the values must equal the targets
    // exactly, so they can't be left to the rounding of the curve.
    engine.advance(100);
    EXPECT_EQ(card->x, 10);
    engine.advance(150);
    EXPECT_NE(card->x, 10);
    engine.advance(200);
    EXPECT_EQ(card->x, 0.1);
    EXPECT_EQ(card->width(), 200);
    EXPECT_EQ(ends, 1);
}

TEST_F(TimeTest, TheLaterTransitionWinsAValue) {
    const Ref<Rect> card = create<Rect>(0, 0, 100, 50);
    transitions().add(card, {.time = 1000, .x = 1000, .y = 1000});
    engine.advance(100);
    // Takes x away from the older transition, which keeps y and must not touch x again.
    transitions().add(card, {.time = 100, .x = -50});
    engine.advance(200);
    EXPECT_EQ(card->x, -50);
    engine.advance(1000);
    EXPECT_EQ(card->x, -50);
    EXPECT_EQ(card->y, 1000);
}

TEST_F(TimeTest, FromJumpsBeforeTheNextPictureAndComesBack) {
    const Ref<Rect> card = create<Rect>(100, 0, 10, 10);
    transitions().add(card, {.time = 100, .x = 500, .kind = TransitionKind::from});
    // Already there before any tick; 100 is where it ends.
    EXPECT_EQ(card->x, 500);
    engine.advance(120);
    EXPECT_EQ(card->x, 100);
}

TEST_F(TimeTest, PausedTransitionsGoOnWithTheRest) {
    const Ref<Rect> card = create<Rect>(0, 0, 10, 10);
    // One unit per millisecond, so x shows how much time the transition has counted: 200 before
    // the pause and 400 after another 200.
    const Ref<Transition> way = transitions().add(card, {.time = 600, .x = 600});
    engine.advance(200);
    way->pause();
    engine.advance(1000);
    EXPECT_NEAR(card->x, 200, 1e-6);
    way->resume();
    engine.advance(200);
    EXPECT_NEAR(card->x, 400, 1e-6);
}

TEST_F(TimeTest, TheAlphaOutlivesABlinkThatWasStartedTwice) {
    const Ref<Rect> card = create<Rect>(0, 0, 10, 10);
    card->alpha = 0.8;
    // The second blink starts while the first has lowered alpha. It must not take that value for
    // the object's own, or cancel() would restore less than 0.8.
    for (int i = 0; i < 2; ++i) {
        transitions().add(card, {.time = 400, .kind = TransitionKind::blink});
        engine.advance(130);
        EXPECT_LT(card->alpha, 0.5);
    }
    transitions().cancel(card.get());
    EXPECT_EQ(card->alpha, 0.8);
}

TEST_F(TimeTest, ACallbackMayLetGoOfTheObjectThatMoves) {
    for (const TransitionKind kind : {TransitionKind::to, TransitionKind::blink}) {
        const auto remove = [](DisplayObject& object) {
            object.removeSelf();
            EXPECT_TRUE(object.isRemoved());
        };
        TransitionOptions options{.time = 50, .alpha = 0, .kind = kind};
        (kind == TransitionKind::to ? options.onStart : options.onRepeat) = remove;
        // The test keeps no Ref, so after removal something in the running call must still hold
        // the object while the callback asks it isRemoved().
        transitions().add(create<Rect>(0, 0, 10, 10), options);
        engine.advance(100);
        EXPECT_EQ(stage().count(), 0);
    }
}

TEST_F(TimeTest, ARemovedObjectEndsItsTransitionsInSilenceAndIsLetGo) {
    // Called before counting, so that whatever it creates on first use is already included.
    stage();
    const int before = RefCounted::liveObjects();
    bool isTold = false;
    {
        const Ref<Rect> card = create<Rect>(0, 0, 10, 10);
        // Holds its own object: removal has to break the circle.
        transitions().add(card, {.time = 100, .x = 5, .onComplete = [card, &isTold] { isTold = true; }});
        transitions().add(card, {.time = 100, .kind = TransitionKind::blink});
        engine.advance(50);
        card->removeSelf();
        // A transition for a removed object is over from the start.
        EXPECT_TRUE(transitions().add(card, {.x = 9})->isOver());
    }
    engine.advance(200);
    EXPECT_FALSE(isTold);
    // Were one callback kept, the Ref it holds would keep the card alive.
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

}  // namespace

}  // namespace ruxi
