/*
 * Drags a cup-shaped physics body with simulated fingers and writes what the dragger reports into
 * one string. Each report adds a letter for the touch phase and the number of joints at that
 * moment, so a single comparison checks the order of events and the life of the joints together.
 * The fixture builds the world, the cup and the listener. The last test runs once for each way in
 * which a drag can be cut off.
 */
#include "engine/physics/body.h"
#include "engine/physics/world.h"
#include "lib/physics/physic_helper.h"
#include "lib/physics/physic_mtouch_dragger.h"
#include "lib/physics/shape_helper.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

struct DraggerTest : UiTest {
    std::string heard;
    Ref<PhysicMtouchDragger> dragger = new PhysicMtouchDragger;
    Ref<Group> camera = create<Group>(100, 0);
    Ref<Rect> cup;
    ListenerId listener = 0;

    // A cup, open at the top, whose middle shows at (500, 500).
    DraggerTest() {
        // Without gravity the cup moves by the pull of the fingers alone.
        physics::start({.gravity = {}});
        // The camera stands at x = 100, so 400 in the camera shows at 500 on the screen.
        cup = createIn<Rect>(*camera, 400, 500, 300, 300);
        const Vec2 outline[] = {{-150, -150}, {-50, -150}, {-50, 50},  {50, 50},
                                {50, -150},   {150, -150}, {150, 150}, {-150, 150}};
        physics::addBody(*cup, {.fixtures = shape_helper::triangulate(outline)});
        dragger->addObject(cup);
        listener = dragger->addListener([this](const TouchEvent& event) {
            // The phase is the index into the letters, so their order must follow the values of
            // the enum.
            heard += "bmec"[static_cast<int>(event.phase)] + std::to_string(physics::jointCount()) + " ";
        });
    }
};

TEST_F(DraggerTest, TwoFingersCarryABodyButNotByItsGap) {
    // This point lies in the gap, 80 above the middle, inside the cup's box but outside its shape.
    tap({500, 420});
    EXPECT_EQ(heard, "");
    press(1, {400, 500});
    press(2, {600, 500});
    EXPECT_EQ(dragger->mtouchTimers(*cup), 2);
    moveBy(1, 0, 300);
    moveBy(2, 0, 300);
    engine.advance(1000);
    EXPECT_NEAR(cup->x, 400, 2);
    EXPECT_NEAR(cup->y, 800, 2);
    std::vector<int> fingersLeft;
    dragger->addListener([&](const TouchEvent&) { fingersLeft.push_back(dragger->mtouchTimers(*cup)); });
    lift(1);
    lift(2);
    // A finger's begin is reported before its joint exists and its end after the joint is gone:
    // hence b0, b1, and then e1, e0.
    EXPECT_EQ(heard, "b0 b1 m2 m2 e1 e0 ");
    EXPECT_EQ(fingersLeft, (std::vector{1, 0}));
}

TEST_F(DraggerTest, ARegionHoldsOnlyTheBodiesWhoseShapeLiesUnderThePoint) {
    const Ref<DisplayObject> egg = createIn<Rect>(*camera, 400, 440, 80, 160);
    physics::addBody(*egg, {.fixtures = shape_helper::newEllipse({}, 80, 160)});
    // The half-axes are 40 and 80, so the expected mass is pi * 3200 / 128 / 128, about 0.61.
    EXPECT_NEAR(physics::bodyOf(*egg)->mass(), pi * 40 * 80 / 128 / 128, 0.03);
    EXPECT_EQ(physic_helper::queryRegion({400, 400}), std::vector{egg});
    // The point is inside the egg's box, but (36/40)² + (75/80)² is about 1.69, beyond the
    // ellipse. It also falls into the cup's gap.
    EXPECT_TRUE(physic_helper::queryRegion({436, 365}).empty());
}

struct DragEndTest : DraggerTest, testing::WithParamInterface<void (*)(DraggerTest&)> {};

TEST_P(DragEndTest, IsCancelledOnce) {
    press(1, {400, 500});
    GetParam()(*this);
    engine.tick();
    // The finger is still down after the drag was cut off. Its move and its lift must add nothing
    // to the one cancel.
    moveBy(1, 0, 50);
    lift(1);
    EXPECT_EQ(heard, "b0 c0 ");
}

// The plus turns each lambda into the plain function pointer that the parameter type asks for.
// Some of these ways bypass the dragger and remove the camera above the cup, or just its body.
INSTANTIATE_TEST_SUITE_P(Removals, DragEndTest,
                         testing::Values(
                             +[](DraggerTest& test) { test.dragger->cancel(); },
                             +[](DraggerTest& test) { test.dragger->removeObject(*test.camera); },
                             +[](DraggerTest& test) { test.dragger->removeListener(test.listener); },
                             +[](DraggerTest& test) { test.dragger = nullptr; },
                             +[](DraggerTest& test) { test.camera->removeSelf(); },
                             +[](DraggerTest& test) { physics::dropBody(*test.cup); }));

}  // namespace

}  // namespace ruxi
