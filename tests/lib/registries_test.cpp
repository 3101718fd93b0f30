/*
 * Checks how the timer and transition registries pause, resume and cancel what they hold, and how
 * they behave when a callback clears the registry it runs from. Time passes in engine ticks of a
 * sixtieth of a second, which sets the tolerances. The last cases look at ownership: a popup kept
 * alive by its own transition, and cancelling by object.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "lib/system/timer_manager.h"
#include "lib/system/transition_manager.h"

namespace ruxi {

namespace {

struct RegistriesTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-registries"}};
    TimerManager timerMgr;
    TransitionManager transMgr;
    Ref<Rect> card = create<Rect>(0, 0, 10, 10);

    // Turns the clock until the value is there; answers after how many ms.
    template <class Test>
    int msUntil(Test test) {
        // The test is asked before the first tick, so a value already there gives 0. Three ticks
        // give 50, and after 600 ticks, ten seconds, the answer is -1.
        for (int ticks = 0; ticks < 600; ++ticks, engine.tick())
            if (test()) return static_cast<int>(ticks * 1000 / 60);
        return -1;
    }
};

TEST_F(RegistriesTest, TimersWaitOnlyForWhatWasLeft) {
    int calls = 0;
    timerMgr.setTimeout(100, [&] { ++calls; });
    engine.advance(50);
    timerMgr.pauseAll();
    engine.advance(1000);
    // A second pause must not count the idle second against the 50 ms that were left.
    timerMgr.pauseAll();
    EXPECT_EQ(calls, 0);
    timerMgr.resumeAll();
    EXPECT_NEAR(msUntil([&] { return calls == 1; }), 50, 1);
}

TEST_F(RegistriesTest, PausedTransitionsEndAfterTheRestOfTheirTime) {
    struct Case {
        const char* what;
        TransitionOptions params;
        double playedBefore;
        int msAfter;
        double end;
    };
    // In the second case the 100 ms spent in the delay come off the duration, and the delay runs
    // again in full: 500 + 200 = 700. In the third nothing of the duration is left, so 500 remain.
    // The "from" motion has come from 90 down to 60 when it is paused, and 60 becomes its end. The
    // delta one has covered 30 and goes the other 60, not another 90.
    const Case cases[] = {
        {"plain", {.time = 300, .x = 90}, 100, 200, 90},
        {"time in the delay is lost, and the delay begins anew",
         {.time = 300, .delay = 500, .x = 90},
         100,
         700,
         90},
        {"longer in the delay than it lasts", {.time = 100, .delay = 500, .x = 90}, 200, 500, 90},
        {"from: ends where it was paused",
         {.time = 300, .x = 90, .kind = TransitionKind::from},
         100,
         200,
         60},
        {"delta: goes no further than it should", {.time = 300, .x = 90, .delta = true}, 100, 200, 90},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.what);
        card->x = 0;
        bool isDone = false;
        TransitionOptions params = test.params;
        // The flag belongs to this round, so the callback is set on a copy of the shared case.
        params.onComplete = [&] { isDone = true; };
        transMgr.add(card, params);
        engine.advance(test.playedBefore);
        transMgr.pauseAll();
        const double paused = card->x;
        engine.advance(1000);
        EXPECT_EQ(card->x, paused);
        transMgr.pauseAll();
        transMgr.resumeAll();
        // The tolerance of 17 ms is one tick.
        EXPECT_NEAR(msUntil([&] { return isDone; }), test.msAfter, 17);
        EXPECT_NEAR(card->x, test.end, 1e-6);
    }
}

TEST_F(RegistriesTest, ACompletionMayClearItsOwnRegistry) {
    int calls = 0;
    transMgr.add(card, {.time = 100, .x = 5, .onComplete = [&, held = card] {
                            // This drops the records while a callback of one of them is still
                            // running, so the captured values must last until it returns.
                            transMgr.cancelAll();
                            held->y = ++calls;
                            transMgr.add(held, {.time = 100, .x = 9});
                        }});
    transMgr.add(card, {.time = 200, .alpha = 0, .onComplete = [&] { ++calls; }});
    timerMgr.setInterval(10, [&] { timerMgr.cancelAll(); });
    engine.advance(500);
    // The fading that would have ended at 200 ms was cancelled, or the count would be 2. The move
    // added after the clearing still runs, to x = 9.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(card->x, 9);
    EXPECT_EQ(card->y, 1);
}

// A popup that owns its registries and is held by what it started.
struct Popup : Group {
    TimerManager timerMgr;
    TransitionManager transMgr;
    void start() {
        // The completion takes the popup off while its own registry is calling it, and both
        // callbacks use the bare pointer, so neither may run once the popup is gone.
        transMgr.add(this, {.time = 50, .alpha = 0, .onComplete = [this] { removeSelf(); }});
        timerMgr.setInterval(10, [this] { rotation += 1; });
    }
};

TEST_F(RegistriesTest, WhatAnOwnerStartedGoesWithIt) {
    const int before = RefCounted::liveObjects();
    // The temporary reference ends with this statement; from here the running transition has to
    // keep the popup alive until it completes.
    create<Popup>()->start();
    engine.advance(200);
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

TEST_F(RegistriesTest, CancelTakesAllOfOneObject) {
    const Ref<Rect> other = create<Rect>(0, 0, 10, 10);
    const Ref<TransitionRecord> one = transMgr.add(card, {.time = 100, .x = 5});
    transMgr.add(card, {.time = 100, .y = 5});
    transMgr.add(other, {.time = 100, .x = 5});
    transMgr.pauseAll();
    transMgr.cancel(card);
    EXPECT_TRUE(one->isOver());
    transMgr.resumeAll();
    engine.advance(200);
    // Both moves of the card would raise the sum, so 0 shows that neither came back with
    // resumeAll().
    EXPECT_EQ(card->x + card->y, 0);
    EXPECT_EQ(other->x, 5);
}

}  // namespace

}  // namespace ruxi
