/*
 * Runs motion helpers, counters and a snapping grid through known stretches of time or numbers of
 * calls, and compares the state they leave. The fixture lends the transitions an engine, a
 * registry and one group to move. Since the clock moves only through advance() and tick(),
 * positions half-way through a motion can be checked too. Cases that depend on chance seed the
 * random source first or accept any valid start.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "lib/math/base_grid.h"
#include "lib/math/counter.h"
#include "lib/motion/animation.h"
#include "lib/motion/floating.h"
#include "lib/motion/moves.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

struct MotionTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-motion"}};
    // Declared after the engine, the registry is destroyed before it.
    TransitionManager transMgr;
    Ref<Group> button = create<Group>();
};

TEST_F(MotionTest, AHintShrinksSoOftenAndABreathGoesOn) {
    hint(button, {.time = 200, .amount = 0.1, .delay = 50, .count = 3}, transMgr);
    engine.advance(200);
    // Reaching 0.9 at 200 ms leaves no room for the 50 ms delay ahead of the first shrinking.
    EXPECT_NEAR(button->xScale, 0.9, 0.01);
    engine.advance(800);
    EXPECT_LT(button->xScale, 1);
    engine.advance(500);
    EXPECT_EQ(button->xScale, 1);
    engine.advance(300);
    // Full size at both 1500 and 1800 ms shows that the hint has ended after its third round.
    EXPECT_EQ(button->xScale, 1);

    breath(button, 800, 0.05, transMgr);
    for (const double scale : {1.05, 0.95, 1.05, 0.95}) {
        engine.advance(805);
        EXPECT_NEAR(button->yScale, scale, 0.01);
    }
    transMgr.cancel(button);
    const double scale = button->yScale;
    engine.advance(500);
    // Cancelling leaves the scale where it was; it does not set it back to 1.
    EXPECT_EQ(button->yScale, scale);
}

TEST_F(MotionTest, APulseInStepsGoesRoundInSeventyTwo) {
    const Ref<Rect> button = create<Rect>(0, 0, 10, 10);
    std::vector<double> scales;
    // Steps 0 to 72 make 73 samples, one more than a full round, so the last must equal the first.
    // The local rectangle hides the fixture's group of the same name.
    for (int step = 0; step <= 72; ++step) {
        createBreatheEffect(*button);
        scales.push_back(button->yScale);
    }
    EXPECT_NEAR(std::ranges::min(scales), 0.9, 1e-9);
    EXPECT_NEAR(std::ranges::max(scales), 1.1, 1e-9);
    EXPECT_NEAR(scales.back(), scales.front(), 1e-9);
}

TEST_F(MotionTest, CountedLoopsEndWhereTheyShould) {
    int ends = 0;
    blink(button, {.time = 100, .delay = 200, .count = 1}, transMgr);
    animationUpAndDown(button,
                       {.time = 100, .first = 10, .second = 50, .count = 2, .onComplete = [&] { ++ends; }},
                       transMgr);
    engine.advance(250);
    // Neither number can be below 0, so a sum of 0 says that the group is dark and that the other
    // loop has not ended.
    EXPECT_EQ(button->alpha + ends, 0);
    engine.advance(1000);
    EXPECT_EQ(button->alpha, 1);
    // A counted loop comes to rest on its second place, 50 here and 30 for the sideways one.
    EXPECT_EQ(button->y, 50);
    EXPECT_EQ(ends, 1);
    animationLeftAndRight(button, {.time = 100, .first = 10, .second = 30, .count = 1}, transMgr);
    engine.advance(300);
    EXPECT_EQ(button->x, 30);

    animationRepeatTo(button, 200, {100, 50}, {-100, 50}, transMgr);
    engine.advance(250);
    EXPECT_LT(button->x, 0);
}

TEST_F(MotionTest, AFlipEndsMirrored) {
    button->xScale = -2;
    int ends = 0;
    flipX(button, 1, 200, transMgr, [&] { ++ends; });
    flipY(button, 3, 200, transMgr);
    engine.advance(200);
    // The 200 ms cover one half of the flip, down to a scale of 0; growing out on the other side
    // takes as long again. The sign turns and the size is the one given: -2 becomes 1, and 1
    // becomes -3.
    EXPECT_NEAR(button->xScale, 0, 0.1);
    engine.advance(250);
    EXPECT_EQ(Vec2(button->xScale, button->yScale), Vec2(1, -3));
    EXPECT_EQ(ends, 1);
}

TEST_F(MotionTest, AGroupLeavesOnceAndFindsItsWayBack) {
    const Ref<Group> other = create<Group>(0, 100);
    MoveGroup both({button, other}, transMgr);
    // The second call must not push the members out by another screen height.
    for (int i = 0; i < 2; ++i) {
        both.moveOut();
        engine.tick();
    }
    EXPECT_EQ(Vec2(button->y, other->y), Vec2(-screen().RH, 100 + screen().RH));
    both.moveIn();
    engine.advance(320);
    int ends = 0;
    both.moveOutComplex({0, 0}, 100, [&] { ++ends; });
    engine.advance(120);
    // Members leave by a screen width, away from the given point. The button stands on that point
    // and has no direction of its own, so it goes to the right, while the other, straight below,
    // goes down.
    EXPECT_EQ(button->x, screen().RW);
    EXPECT_NEAR(other->y, 100 + screen().RW, 0.001);
    both.moveInComplex(100);
    engine.advance(50);
    both.moveOutComplex({0, 0}, 100);  // half-way back
    engine.advance(120);
    both.moveInComplex(100, [&] { ++ends; });
    engine.advance(120);
    // The way back leads to the places held before the first departure, although the last one
    // began half-way.
    EXPECT_EQ(Vec2(button->x, other->y), Vec2(0, 100));
    // The callback runs once for a whole group, not once for each of its two members.
    EXPECT_EQ(ends, 2);
}

TEST_F(MotionTest, TheMiddleOfAGroupArrivesAtAPointOfTheScreen) {
    const Ref<Group> page = create<Group>(100, 100);
    page->scale(2, 2);
    page->insert(button);
    createIn<Rect>(*button, 30, 40, 10, 10);
    groupTransitionTo(button, {.time = 100, .x = 700, .y = 900, .xScale = 3}, transMgr);
    engine.advance(120);
    // The target is a place on the screen, so the button's own x and y must allow for the page's
    // offset and doubling, and for the content's distance from the button's origin at the new
    // xScale of 3.
    EXPECT_EQ(button->contentBounds().centre(), Vec2(700, 900));
}

TEST(Counters, FireAndGoRound) {
    ruxi::random().seed(1);
    CircularCounter counter(3, 50);
    counter.speedUp(100);  // to at most 5
    std::set<int> waits;
    for (int round = 0; round < 100; ++round) {
        // Counting starts at 1 because the call that fires ends the loop without adding to it.
        int runs = 1;
        while (!counter.run()) ++runs;
        waits.insert(runs);
    }
    EXPECT_EQ(waits, (std::set{3, 4, 5}));
    counter.trigger();
    EXPECT_TRUE(counter.run());
    CircularCounter five(5);
    five.setStartingPoint();
    // From its starting point the counter of 5 fires on the third call instead of the fifth.
    EXPECT_FALSE(five.run() || five.run());
    EXPECT_TRUE(five.run());

    RandomStartCounter<char> letters({'a', 'b', 'c'});
    std::string read;
    for (int i = 0; i < 4; ++i) read += letters.getCurrent();
    // Four reads from any start are a piece of "abcabc": abca, bcab or cabc.
    EXPECT_NE(std::string("abcabc").find(read), std::string::npos) << read;
}

TEST_F(MotionTest, ConfettiFallsOnceAndIsGone) {
    ruxi::random().seed(1);
    const auto confetti = create<Floating>("assets/images/scene/game/win/ribbon", 40);
    confetti->start();
    engine.advance(500);
    const int count = confetti->count();  // a few were blown off at the sides
    EXPECT_GT(count, 20);
    confetti->setPause(true);
    engine.advance(500);
    EXPECT_EQ(confetti->count(), count);
    confetti->setPause(false);
    engine.advance(10000);
    EXPECT_EQ(confetti->count(), 0);
}

TEST(BaseGrid, SnapsToTheMiddleOfACell) {
    const BaseGrid grid({0, 0}, 32, 32);
    const struct {
        // A point on a line between cells belongs to the cell before it: x = 32 gives 16, not 48.
        // A coordinate of exactly 0 stays 0, and negative ones mirror the positive.
        Vec2 point, snapped;
    } cases[] = {{{5, 40}, {16, 48}}, {{-5, -40}, {-16, -48}}, {{32, 10}, {16, 16}}, {{0, 10}, {0, 16}}};
    for (const auto& [point, snapped] : cases) EXPECT_EQ(grid.getGridPosition(point), snapped);
}

}  // namespace

}  // namespace ruxi
