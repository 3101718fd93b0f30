/*
 * Simulated fingers move the controls, and the tests compare the events and positions with numbers
 * worked out beforehand. The first part covers components attached to a plain rectangle: joystick,
 * sliders, wheel, tabs, pinching and an endless strip. The second covers the slider widget and the
 * manager that ties it to the size of a selected object. The last part checks motions that block
 * touches, and a panel that hides when something else is touched. Springs and fades need
 * engine.advance before their end can be seen.
 */
#include "lib/config/app.h"
#include "lib/ui/component/endless_moving.h"
#include "lib/ui/component/joystick.h"
#include "lib/ui/component/multitouch.h"
#include "lib/ui/component/slider.h"
#include "lib/ui/component/steer.h"
#include "lib/ui/component/tab_control.h"
#include "lib/ui/slider_scale_manager.h"
#include "lib/ui/widget_helper.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

struct ControlsTest : UiTest {
    Ref<Rect> knob = create<Rect>(500, 500, 200, 200);

    // To a place at an angle around the knob, in degrees.
    static Vec2 around(double angle) {
        // The distance of 90 lies within the half width of 100, so a press at 0 or near 180
        // degrees hits the knob.
        return {500 + 90 * std::cos(radians(angle)), 500 + 90 * std::sin(radians(angle))};
    }
};

TEST_F(ControlsTest, AJoystickTellsOfEveryFiveDegrees) {
    std::vector<double> turns;
    double arc = 0;
    component::add<component::Joystick>(
        *knob, {.base = knob, .radius = 100, .onControl = [&](component::JoystickEvent& event) {
                    turns.push_back(std::round(event.deltaAngle));
                    arc += event.deltaArcLength;
                }});
    press(1, around(177));
    for (const double angle : {180, 183, 267}) move(1, around(angle));
    // From 177 to 180 is only 3 degrees and too little. At 183 the 6 degrees since the press are
    // told, though the angle crosses the half turn there, and 267 adds 84.
    EXPECT_EQ(turns, (std::vector<double>{6, 84}));
    // Together 90 degrees at a radius of 100, which is 100 * pi / 2.
    EXPECT_NEAR(arc, 157.08, 0.01);
    EXPECT_NEAR(knob->rotation, 90, 0.001);
}

TEST_F(ControlsTest, AKnobStaysOnItsTrackAndAStickSpringsToItsSteps) {
    double value = 0, way = 0;
    std::vector<int> levels;
    component::add<component::Slider>(
        *knob, {.region = {400, 500, 600, 500}, .onControl = [&](component::SliderEvent& event) {
                    value = event.value;
                    way = event.deltaDistance;
                }});
    press(1, {500, 500});
    // The finger goes 250 to the right and 70 down, but the track ends at 600 and is level. The
    // event tells the 100 the knob really moved.
    moveBy(1, 250, 70);
    EXPECT_EQ(knob->x, 600);
    EXPECT_EQ(knob->y, 500);
    EXPECT_EQ(value, 1);
    EXPECT_EQ(way, 100);

    const Ref<Rect> stick = create<Rect>(1000, 1000, 100, 100);
    component::add<component::SliderStick>(
        *stick,
        {.region = {1000, 1000, 1000, 1400}, .level = 4, .onControl = [&](component::SliderEvent& event) {
             levels.push_back(event.level);
             EXPECT_EQ(event.value, event.level / 4.0);
         }});
    press(2, {1000, 1000});
    // Four levels on a way of 400 make steps of 100. 1049 is nearer to level 0 and says nothing,
    // 1050 reaches level 1, 1100 is the same level again, and 1180 is nearest to level 2.
    for (const double y : {1049, 1050, 1100, 1180}) move(2, {1000, y});
    lift(2);
    engine.advance(320);
    EXPECT_EQ(levels, (std::vector<int>{1, 2}));
    // Let go at 1180, the stick springs on to 1200, the place of level 2.
    EXPECT_EQ(stick->y, 1200);

    press(2, {1000, 1200});
    move(2, {1000, 1240});
    lift(2);
    // Taken away while the stick is springing back from 1240. The spring has to end too, or it
    // would overwrite the position set in the next line.
    component::disable<component::SliderStick>(*stick);
    stick->y = 1000;
    engine.advance(320);
    EXPECT_EQ(stick->y, 1000);
}

TEST_F(ControlsTest, AWheelStopsOnBothSidesAndComesBack) {
    // Both start at 5, a number the wheel is not expected to tell, so a 0 below can only have come
    // from an event.
    int direction = 5;
    double value = 5;
    component::add<component::Steer>(*knob, {.onControl = [&](component::SteerEvent& event) {
        direction = event.direction;
        value = event.value;
    }});
    press(1, around(0));
    move(1, around(7));
    move(1, around(35));
    EXPECT_EQ(value, 0);  // in the middle there is some play
    move(1, around(36));
    // One degree more leaves the play, and the value jumps to 0.5 where it does not grow slowly
    // from 0.
    EXPECT_NEAR(value, 0.5, 0.001);
    // The wheel follows to 80 degrees and stays there, although the finger goes on to 100 and 170.
    for (const double angle : {80, 100, 170}) move(1, around(angle));
    EXPECT_NEAR(knob->rotation, 80, 0.001);
    lift(1);
    // Letting go tells direction 0 at once, while the rotation itself needs time to return.
    EXPECT_EQ(direction, 0);
    engine.advance(320);
    EXPECT_EQ(knob->rotation, 0);
}

TEST_F(ControlsTest, TheLimitsOfAWheelLieAboutItsFirstAngle) {
    double value = 0;
    component::add<component::Steer>(
        *knob, {.initAngle = 20, .onControl = [&](component::SteerEvent& event) { value = event.value; }});
    press(1, around(0));
    // With a first angle of 20 the wheel follows as far as 95 degrees, and the finger's way on to
    // 120 changes nothing more.
    for (const double angle : {80, 95, 120}) move(1, around(angle));
    EXPECT_NEAR(knob->rotation, 95, 0.001);
    EXPECT_NEAR(value, 95.0 / 50, 0.001);
}

TEST_F(ControlsTest, OneTabIsAlwaysSelected) {
    const Ref<Group> group = create<Group>();
    for (int i = 0; i < 3; ++i) createIn<Rect>(*group, 1000 + 100 * i, 100, 80, 80)->name = std::to_string(i);
    std::string heard;
    const Ref<component::TapControl> tabs = component::add<component::TapControl>(
        *group, {.onTriggered =
                     [&](const component::TabEvent& event) {
                         // The mark "!" tells a choice made by code from one made by a finger.
                         heard += event.tab->name + (event.isFake ? "! " : " ");
                         return true;
                     },
                 .otherTabsCall =
                     [&](const component::TabEvent& event) { heard += "not " + event.tab->name + " "; }});
    // Adding the component selects the first tab by itself and tells the others that they are not
    // selected.
    EXPECT_EQ(std::exchange(heard, ""), "0! not 1 not 2 ");
    tap({1200, 100});
    tap({1200, 100});
    // The second tap falls on the tab that is already selected and is not reported.
    EXPECT_EQ(std::exchange(heard, ""), "2 not 0 not 1 ");
    EXPECT_EQ(tabs->getPreviousTab()->name, "0");
    tabs->selectTab(group->child(1));
    EXPECT_EQ(heard, "1! not 0 not 2 ");
}

TEST_F(ControlsTest, FingersDragTurnAndPinch) {
    // A mirrored object has to stay mirrored: the pinch must change the size and keep the sign.
    knob->xScale = -1;
    component::add<component::Multitouch>(*knob, {.scaleRange = component::ScaleRange{0.5, 3}});
    press(1, {450, 500});
    moveBy(1, 0, 20);
    EXPECT_EQ(knob->y, 520);
    press(2, {550, 520});
    move(1, {400, 520});
    move(2, {600, 520});
    // The fingers were 100 apart and are now 200 apart, which doubles both scales. Their middle
    // stays at 500, 520.
    EXPECT_NEAR(knob->xScale, -2, 0.001);
    EXPECT_NEAR(knob->yScale, 2, 0.001);
    // Both fingers circle that middle at a distance of 100, so the scale keeps its value. The turn
    // goes beyond 180 degrees to see that the rotation does not jump back there.
    for (int angle = 10; angle <= 200; angle += 10) {
        const Vec2 arm{100 * std::cos(radians(angle)), 100 * std::sin(radians(angle))};
        move(1, Vec2{500, 520} - arm);
        move(2, Vec2{500, 520} + arm);
    }
    EXPECT_NEAR(knob->rotation, 200, 2);
    move(1, {0, 0});
    // The fingers are now more than 600 apart, over six times the first distance, so the upper
    // limit of 3 holds.
    EXPECT_EQ(knob->yScale, 3);
}

TEST_F(ControlsTest, InTheSimulatorAMousePinchesWithDots) {
    app().pf.isSimulator = true;
    const int before = stage().count();
    component::add<component::Multitouch>(*knob);
    // A tap leaves a dot that acts as the first finger. The mouse then goes from 100 to 200 away
    // from it, so the scale becomes 2.
    tap({450, 500});
    press(1, {550, 500});
    move(1, {650, 500});
    lift(1);
    EXPECT_EQ(knob->xScale, 2);
    // The press takes hold of the dot left at 650 and moves it. No third dot appears, as the count
    // of two shows.
    press(1, {640, 500});  // on a dot that lies there
    move(1, {550, 500});
    lift(1);
    EXPECT_EQ(stage().count(), before + 2);
    tap({550, 500});
    tap({550, 500});
    EXPECT_EQ(stage().count(), before);
    // This setting does not belong to the fixture, so the test puts it back itself.
    app().pf.isSimulator = false;
}

TEST_F(ControlsTest, PiecesOfAnEndlessStripWrapAround) {
    const Ref<Group> strip = create<Group>();
    for (int i = 0; i < 4; ++i) createIn<Rect>(*strip, 50 + 100 * i, 0, 100, 50);
    // Four pieces of 100 cover 0 to 400, and 0 to 200 must always be filled. When a piece wraps
    // around, the total width has to stay 400, or there would be a gap or an overlap.
    component::add<component::EndlessMoving>(*strip, {.speed = -10, .limit = Span{0, 200}});
    for (int frame = 0; frame < 1000; ++frame) {
        engine.tick();
        const Bounds all = strip->contentBounds();
        ASSERT_EQ(all.width(), 400);
        ASSERT_LE(all.xMin, 0);
        ASSERT_GE(all.xMax, 200);
    }
    strip->removeSelf();
    // The strip has just been removed. One more frame shows that its motion copes with that.
    engine.tick();
}

// --- The slider widget

class Toy : public Rect, public ScaleTarget {
  public:
    explicit Toy(bool isWheel) : Rect(300, 300, 100, 100), isWheel_(isWheel) {}
    double size = 0;
    bool isOutlined = false;

    void setScaleValue(double value) override {
        size = value;
        // The scale follows from the size: -0.5 gives 0.75 and 1 gives 1.5. As the toy is 100
        // high, a test can work out where its lower edge lies.
        xScale = yScale = 1 + value / 2;
    }
    double getScaleValue() const override { return size; }
    void setOutlineVisible(bool isVisible) override { isOutlined = isVisible; }
    bool isWheel() const override { return isWheel_; }

  private:
    bool isWheel_;
};

struct SliderTest : UiTest {
    const std::string folder = "assets/images/scene/draw/tabs/images/";
    Ref<Slider> slider =
        create<Slider>({.top = folder + "top.png", .bottom = folder + "bottom.png", .isHorizontal = true});
    // Measured by setting the value to 1 and reading the knob's place. The whole way is twice
    // this, so moving by half / 2 changes the value by 0.25.
    double half = 0;  // of the knob's way

    SliderTest() {
        slider->x = slider->y = 800;
        slider->setSliderValue(1);
        half = slider->top->x;
        slider->setSliderValue(0.5);
    }
};

TEST_F(SliderTest, AFingerMovesTheKnobFromItsSecondMoveOn) {
    std::string heard;
    slider->onPress.add([&](Slider&) { heard += "press "; });
    slider->onMove.add([&](Slider& moved) { heard += moved.isFake() ? "set " : "move "; });
    slider->onRelease.add([&](Slider&) { heard += "release "; });
    press(1, {800, 800});
    // The first move only starts the drag and leaves the value alone. The 500 downwards in the
    // next one have no influence on a horizontal slider.
    moveBy(1, 30, 0);
    EXPECT_EQ(slider->value(), 0.5);
    moveBy(1, half / 2, 500);
    EXPECT_NEAR(slider->value(), 0.75, 1e-9);
    moveBy(1, 2 * half, 0);
    moveBy(1, 2 * half, 0);
    EXPECT_EQ(slider->value(), 1);
    lift(1);
    slider->setSliderValue(0);
    // Four moves are made, but only two are heard: the first starts the drag, and the last finds
    // the knob already at its end. A value set by code is reported as fake.
    EXPECT_EQ(heard, "press move move release set ");
}

TEST_F(SliderTest, APressOnTheTrackTakesTheKnobThere) {
    std::string heard;
    slider->onPress.add([&](Slider&) { heard += "press "; });
    slider->onRelease.add([&](Slider&) { heard += "release "; });
    press(1, {800 + half / 2, 800});
    // The knob jumps to the finger on the press itself, and from here on the very first move
    // counts: a quarter of half is 0.125 less.
    EXPECT_NEAR(slider->value(), 0.75, 1e-9);
    moveBy(1, -half / 4, 0);
    EXPECT_NEAR(slider->value(), 0.625, 1e-9);
    press(2, {800 - half, 800});  // a second finger takes nothing from the first
    lift(2);
    EXPECT_NEAR(slider->value(), 0.625, 1e-9);
    lift(1);
    // 30 below the track the press is not taken, so the notes hold a single press and release.
    press(1, {800 - half, 830});  // beside the track, where a child draws
    lift(1);
    EXPECT_EQ(heard, "press release ");
}

TEST_F(SliderTest, ItResizesWhatIsSelected) {
    TransitionManager transMgr;
    const Ref<Toy> sticker = create<Toy>(false), wheel = create<Toy>(true);
    sticker->size = -0.5;
    int checks = 0;
    SliderScaleManager manager(transMgr, slider, [&] { ++checks; });
    EXPECT_EQ(slider->alpha, 0);
    manager.setCurrentScaleTarget(sticker);
    engine.advance(200);
    EXPECT_EQ(slider->alpha, 1);
    // The size runs from -1 to 1 and the slider from 0 to 1, so -0.5 lies at 0.25. Showing it
    // there must not write anything back to the sticker.
    EXPECT_EQ(slider->value(), 0.25);
    EXPECT_EQ(sticker->size, -0.5);

    // Drags the knob from where it is to a value.
    const auto drag = [&](double value) {
        press(1, slider->top->localToContent({}));
        // The slider ignores the first move of a drag, so a small one is spent before the real
        // one.
        moveBy(1, 0, 1);
        moveBy(1, (value - slider->value()) * 2 * half, 0);
        lift(1);
    };
    drag(0.8);
    EXPECT_NEAR(sticker->size, 0.6, 1e-6);
    EXPECT_EQ(checks, 1);

    manager.prepareToWheel(wheel);
    EXPECT_FALSE(sticker->isOutlined);
    // Unlike a sticker, a wheel gets its size in steps: 0.55 gives 0 where a sticker would get
    // 0.1. The four sizes are sixteenths, which a double holds exactly, so they can be compared
    // without a tolerance.
    for (const auto& [value, size] : {std::pair(0.1, -0.6875), {0.55, 0.0}, {0.99, 0.9375}, {0.6, 0.1875}}) {
        drag(value);
        EXPECT_EQ(wheel->size, size);
        // The lower edge at scale 1 is 300 + 50. A scale grows on both sides of the centre, so the
        // manager has to move the wheel as well.
        EXPECT_NEAR(wheel->contentBounds().yMax, 350, 1e-6);  // it stays on the ground
    }
    manager.prepareToDraw();
    EXPECT_FALSE(wheel->isOutlined);
    // While drawing, the slider no longer belongs to the wheel, whose size stays as the last drag
    // left it.
    drag(0.2);
    EXPECT_EQ(wheel->size, 0.1875);

    manager.prepareToWheel(nullptr);
    engine.advance(200);
    EXPECT_EQ(slider->alpha, 0);
    manager.prepareToAttach(sticker);
    manager.prepareToSave();
    EXPECT_FALSE(sticker->isOutlined);
    // Attaching nothing keeps the slider visible, in contrast to prepareToWheel(nullptr) above,
    // and it must win over the fade that saving has begun.
    manager.prepareToAttach(nullptr);  // while it fades
    engine.advance(200);
    EXPECT_EQ(slider->alpha, 1);
}

// --- Motions

TEST_F(ControlsTest, NothingCanBeTouchedWhileButtonsBounce) {
    Context owner;
    int touched = 0;
    const Ref<Rect> other = create<Rect>(1000, 1000, 100, 100);
    other->addTouchListener([&](TouchEvent&) { return ++touched > 0; });
    // Tries a real tap and looks at the counter, so the cover is judged by its effect.
    const auto isTouchable = [&] {
        const int before = touched;
        tap({1000, 1000});
        return touched > before;
    };
    int done = 0;
    const Ref<Rect> second = create<Rect>(100, 100, 50, 50), third = create<Rect>(100, 100, 50, 50);
    releaseAnimate(owner, knob, [&] { ++done; });
    engine.advance(200);
    releaseAnimate(owner, second, [&] { ++done; });
    engine.advance(200);
    EXPECT_EQ(done, 1);
    // The first bounce is over and the second, begun 200 ms later, is not. The end of one must not
    // lift the cover of the other.
    EXPECT_FALSE(isTouchable());
    engine.advance(170);
    EXPECT_EQ(done, 2);
    EXPECT_TRUE(isTouchable());
    // A screen that is left in the middle takes its cover along.
    releaseAnimate(owner, third, [&] { ++done; });
    EXPECT_FALSE(isTouchable());
    // Cancelling lifts the cover although the bounce never finishes, so its callback does not run
    // and the count stays at 2.
    owner.transMgr.cancelAll();
    EXPECT_TRUE(isTouchable());
    EXPECT_EQ(done, 2);
}

TEST_F(ControlsTest, ATabBringsThePanelAndAnyOtherTouchSendsItAway) {
    Context owner;
    int left = 0, drawn = 0;
    knob->addTouchListener([&](TouchEvent&) { return ++drawn > 0; });
    const Ref<Group> panel = create<Group>(150, 150);
    createIn<ui::Button>(*panel, {.image = "assets/images/buttons/back.png", .onRelease = [&] { ++left; }});
    const Ref<LeftTopHiddenTrigger> trigger =
        create<LeftTopHiddenTrigger>({.panel = panel, .startsHidden = true}, owner);
    // Touches on the panel or its tab do not send the panel away; all others do. The detector goes
    // on working after the panel has gone, which the second round needs.
    int ended = 0;
    const auto detector = addScreenHiddenDetect(
        {panel, &trigger->tab()}, [&] { trigger->hide(); }, [&] { ++ended; });
    trigger->hide();
    engine.advance(700);
    const auto tapTab = [&] { tap({trigger->tab().x, 10}); };
    for (int round = 1; round <= 2; ++round) {
        tapTab();
        // A second quick tap while the panel is on its way must not send it back.
        tapTab();
        engine.advance(700);
        EXPECT_EQ(panel->y, 150);
        tap({150, 150});
        EXPECT_EQ(left, round);
        drawn = 0;
        tap({500, 500});
        // The touch that sends the panel away still reaches what lies under the finger.
        EXPECT_GT(drawn, 0);
        engine.advance(700);
        EXPECT_LT(panel->contentBounds().yMin, 0);
    }
    ended = 0;
    press(1, {500, 500});
    EXPECT_TRUE(detector->handTouch);
    // The finger is still down, so releasing the detector has to end that touch itself: the ending
    // is told once and the touch is forgotten.
    detector->release();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(detector->handTouch);
}

}  // namespace

}  // namespace ruxi
