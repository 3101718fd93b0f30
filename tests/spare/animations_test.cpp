/*
 * Drives an animated eye and two countdown displays through simulated touches and engine time,
 * then reads the positions of their child objects. An eye test builds its eyes with the fixture,
 * sends finger events, lets time pass and compares the offsets of lids or eyeball. Eyes influence
 * each other only along the ties a test sets up, so the direction of a tie decides which one
 * squints. The countdowns count the ticks that the tests hand them until they report that they
 * have stopped.
 */
#include "lib/ui_fixture.h"
#include "spare/animations/countdowns.h"
#include "spare/animations/eye.h"

namespace ruxi::spare {
namespace {

// The white and the lids are 320 high, the eyeball 160.
struct SpareEyeTest : UiTest {
    Ref<Eye> addEye(Group& parent, Vec2 place, const Ref<DisplayObject>& topLid = nullptr) {
        const std::string folder = "assets/images/ui/eye/";
        const Ref<Eye> eye = createIn<Eye>(parent, {.eyeBase = folder + "white.png",
                                                    .eye = folder + "ball.png",
                                                    .eyelid = folder + "lid.png",
                                                    .mask = folder + "mask.png",
                                                    .tEyelid = topLid,
                                                    .touchable = true});
        eye->translate(place.x, place.y);
        return eye;
    }
    // Top lid in x, bottom lid in y. They are found as children 2 and 3, so the order in which the
    // eye adds its children matters here. A lid rests at its own height times (1 - ratio) from the
    // centre: 320 is open, and at ratio 0.5 it stands at 160, where the edges meet in the middle.
    static Vec2 lids(const Eye& eye) { return {eye.child(2)->y, eye.child(3)->y}; }
};

TEST_F(SpareEyeTest, LooksAtTheFingerAlsoWhenTurned) {
    const Ref<Group> head = create<Group>(500, 500);
    head->rotation = 90;
    const Ref<DisplayObject> ball = addEye(*head, {})->getEye();
    // Right on the screen is straight up inside a head turned by 90, hence x 0 and a negative y.
    // The ball goes as far as the white allows: 320 / 2 - 160 / 2 = 80.
    press(1, {1200, 500});
    EXPECT_NEAR(ball->x, 0, 1e-9);
    EXPECT_NEAR(ball->y, -80, 1e-9);
    lift(1);
    engine.advance(200);
    EXPECT_NEAR(ball->y, -80, 1e-9);
    engine.advance(100);
    EXPECT_EQ(ball->y, 0);
}

TEST_F(SpareEyeTest, ATouchedEyeClosesAndThoseTiedToItSquint) {
    const Ref<Eye> first = addEye(stage(), {300, 500}), second = addEye(stage(), {900, 500});
    first->tiedEyes(second);
    press(1, {900, 500});
    engine.advance(200);
    EXPECT_EQ(lids(*second), (Vec2{-160, 160}));
    EXPECT_EQ(lids(*first), (Vec2{-320, 320})) << "tied one way only";
    lift(1);
    engine.advance(650);
    EXPECT_FALSE(first->anyTiedEyesClosed());

    second->tiedEyes(first);
    press(1, {300, 500});
    engine.advance(400);
    // Squinting closes the top lid by a quarter and the bottom one by 0.15: 320 * 0.75 = 240 and
    // 320 * 0.85 = 272.
    EXPECT_EQ(lids(*second), (Vec2{-240, 272}));
    EXPECT_TRUE(first->anyTiedEyesSquinting());
    EXPECT_FALSE(second->anyTiedEyesSquinting());
    // The finger leaves the eye without lifting, and that alone has to open both.
    moveBy(1, 0, 600);
    engine.advance(200);
    EXPECT_EQ(lids(*first), (Vec2{-320, 320}));
    EXPECT_EQ(lids(*second), (Vec2{-320, 320}));
}

TEST_F(SpareEyeTest, ABlinkMovesTheTopLidOnly) {
    const Ref<Eye> eye = addEye(stage(), {300, 500});
    eye->blink();
    // y grows downwards, so the largest value is the lowest point the lid reaches.
    double lowest = -320;
    for (int i = 0; i < 15; ++i) {
        engine.tick();
        lowest = std::max(lowest, lids(*eye).x);
        EXPECT_EQ(lids(*eye).y, 320);
    }
    EXPECT_EQ(lowest, 0);
    EXPECT_EQ(lids(*eye).x, -320);
}

TEST_F(SpareEyeTest, RatiosShapeItsLidsAndGazeAlsoWithAReadyLid) {
    const Ref<Eye> eye = addEye(stage(), {300, 500}, create<Rect>(0, 0, 320, 200));
    eye->setEyelidRatio(0.25, 0.5);
    // The ready lid is 200 high and its ratio applies to that height: -200 * 0.75 = -150. The lid
    // from the picture gives 320 * 0.5 = 160.
    EXPECT_EQ(lids(*eye), (Vec2{-150, 160}));
    eye->setBlinkRatio(0, 1);
    eye->blink();
    engine.advance(100);
    EXPECT_EQ(lids(*eye), (Vec2{-150, 0}));

    eye->setMoveRangeRatio(0.5, 1);
    eye->enterFrameStare({900, 500});
    EXPECT_NEAR(eye->getEye()->x, 40, 1e-9);
}

TEST_F(SpareEyeTest, ItOpensWhenTheTouchedEyeIsRemoved) {
    const Ref<Eye> first = addEye(stage(), {300, 500}), second = addEye(stage(), {900, 500});
    first->tiedEyes(second);
    second->tiedEyes(first);
    press(1, {300, 500});
    first->removeSelf();
    moveBy(1, 10, 0);
    engine.advance(200);
    EXPECT_FALSE(second->isSquinting());
}

using CountdownTest = UiTest;

TEST_F(CountdownTest, TheBarEmptiesAtItsLimitAndStops) {
    const Ref<ClockBar> bar = create<ClockBar>(2);
    bar->run(60);
    EXPECT_NEAR(bar->child("clock")->x, 0, 1e-9);
    bar->run(70);
    EXPECT_NEAR(bar->child("clock")->x, 389, 1e-9);
    EXPECT_FALSE(bar->isStoped());
    bar->run(1);
    // 60 + 70 + 1 + 1 is 132, yet the time past ends at 131: a stopped bar counts no further.
    bar->run(1);
    EXPECT_TRUE(bar->isStoped());
    EXPECT_EQ(bar->timePast(), 131);
}

TEST_F(CountdownTest, TheFuseExplodesOnceAfterItsLastTick) {
    const Ref<TimeLine> fuse = create<TimeLine>(1);
    std::vector<int> exploding;
    for (int tick = 1; tick <= 200; ++tick) {
        fuse->clock(1);
        if (fuse->child("bomb")->isVisible) exploding.push_back(tick);
        engine.tick();
    }
    // This has to be an assertion, because front() on an empty vector is undefined. A second
    // explosion within the 200 ticks would raise the count well above 30.
    ASSERT_NEAR(exploding.size(), 30, 1);
    EXPECT_EQ(exploding.front(), 61);
    EXPECT_TRUE(fuse->isStoped());
}

}  // namespace
}  // namespace ruxi::spare
