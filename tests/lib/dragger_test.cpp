#include "engine/physics/body.h"
#include "engine/physics/world.h"
#include "lib/physics/physic_mtouch_dragger.h"
#include "lib/physics/shape_helper.h"
#include "ui_fixture.h"

using namespace ruxi;

namespace {

struct DraggerTest : UiTest {
    std::string heard;
    Ref<PhysicMtouchDragger> dragger = new PhysicMtouchDragger;
    Ref<Group> camera = create<Group>(100, 0);
    Ref<Rect> cup;
    ListenerId listener = 0;

    // A cup, open at the top, whose middle shows at (500, 500).
    DraggerTest() {
        physics::start({.gravity = {}});
        cup = createIn<Rect>(*camera, 400, 500, 300, 300);
        const Vec2 outline[] = {{-150, -150}, {-50, -150}, {-50, 50},  {50, 50},
                                {50, -150},   {150, -150}, {150, 150}, {-150, 150}};
        physics::addBody(*cup, {.fixtures = shape_helper::triangulate(outline)});
        dragger->addObject(cup);
        listener = dragger->addListener([this](const TouchEvent& event) {
            heard += "bmec"[static_cast<int>(event.phase)] + std::to_string(physics::jointCount()) + " ";
        });
    }
};

TEST_F(DraggerTest, TwoFingersCarryABodyButNotByItsGap) {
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
    lift(1);
    lift(2);
    EXPECT_EQ(heard, "b0 b1 m2 m2 e1 e0 ");
    EXPECT_EQ(dragger->mtouchTimers(*cup), 0);
}

struct DragEndTest : DraggerTest, testing::WithParamInterface<void (*)(DraggerTest&)> {};

TEST_P(DragEndTest, IsCancelledOnce) {
    press(1, {400, 500});
    GetParam()(*this);
    engine.tick();
    moveBy(1, 0, 50);
    lift(1);
    EXPECT_EQ(heard, "b0 c0 ");
}

INSTANTIATE_TEST_SUITE_P(Removals, DragEndTest,
                         testing::Values(
                             +[](DraggerTest& test) { test.dragger->cancel(); },
                             +[](DraggerTest& test) { test.dragger->removeObject(*test.camera); },
                             +[](DraggerTest& test) { test.dragger->removeListener(test.listener); },
                             +[](DraggerTest& test) { test.dragger = nullptr; },
                             +[](DraggerTest& test) { test.camera->removeSelf(); },
                             +[](DraggerTest& test) { physics::dropBody(*test.cup); }));

}  // namespace
