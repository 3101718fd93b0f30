#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "engine/display/group.h"
#include "lib/math/base_grid.h"
#include "lib/motion/animation.h"
#include "lib/motion/floating.h"

using namespace ruxi;

namespace {

struct MotionTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-motion"}};
    TransitionManager transMgr;
    Ref<Group> button = create<Group>();
};

TEST_F(MotionTest, AHintShrinksSoOftenAndABreathGoesOn) {
    hint(button, {.time = 200, .amount = 0.1, .delay = 50, .count = 3}, transMgr);
    engine.advance(200);
    EXPECT_NEAR(button->xScale, 0.9, 0.01);
    engine.advance(800);
    EXPECT_LT(button->xScale, 1);
    engine.advance(500);
    EXPECT_EQ(button->xScale, 1);
    engine.advance(300);
    EXPECT_EQ(button->xScale, 1);

    breath(button, 800, 0.05, transMgr);
    for (const double scale : {1.05, 0.95, 1.05, 0.95}) {
        engine.advance(805);
        EXPECT_NEAR(button->yScale, scale, 0.01);
    }
    transMgr.cancel(button);
    const double scale = button->yScale;
    engine.advance(500);
    EXPECT_EQ(button->yScale, scale);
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
        Vec2 point, snapped;
    } cases[] = {{{5, 40}, {16, 48}}, {{-5, -40}, {-16, -48}}, {{32, 10}, {16, 16}}, {{0, 10}, {0, 16}}};
    for (const auto& [point, snapped] : cases) EXPECT_EQ(grid.getGridPosition(point), snapped);
}

}  // namespace
