/*
 * Feeds finger events to the touch components and checks the places, counts and callbacks that
 * follow. It covers strokes that leave stamps, a list that glides on after a flick, pieces dragged
 * into slots or onto a twin, and gestures named by their shape. Many cases break off a touch by a
 * cancel, a removal or a second finger, because shared state such as closed canvases or shown
 * slots must be restored then too. Where something slides or fades after the release, engine time
 * has to move on before its resting state is read.
 */
#include "engine/display/container.h"
#include "lib/system/screen.h"
#include "lib/ui_fixture.h"
#include "spare/touch/gesture.h"
#include "spare/touch/inertial_scroll.h"
#include "spare/touch/pair_drag.h"
#include "spare/touch/stroke_listeners.h"

namespace ruxi::spare {
namespace {

// Member order matters: options copies own and other, so both must be built before it. Its
// callbacks go through this and read size when called, so a test can change the brush after
// attaching a listener.
struct StrokeListenerTest : UiTest {
    Ref<Rect> pad = create<Rect>(500, 500, 1000, 1000);
    Ref<CanvasGate> own = new CanvasGate, other = new CanvasGate;
    std::vector<Vec2> stamps;
    double size = 50;
    int moves = 0, ends = 0;
    StrokeListenerOptions options{.onDrawEvent = [this](Vec2 point) { stamps.push_back(point); },
                                  .getBrushSize = [this] { return size; },
                                  .canvasList = {own, other},
                                  .tiedCanvas = own,
                                  .onMove = [this] { ++moves; },
                                  .onEnd = [this] { ++ends; }};
};

TEST_F(StrokeListenerTest, TheSmoothOneRunsToTheMidpointAndClosesOtherCanvases) {
    const Ref<SmoothStroke> listener = component::add<SmoothStroke>(*pad, options);
    press(1, {100, 100});
    move(1, {104, 104});
    press(2, {800, 800});
    lift(2);
    // The move by 4, 4 is too short to draw and finger 2 is not the drawing one, so the press
    // alone has left a stamp.
    EXPECT_EQ(stamps.size(), 1u);
    EXPECT_EQ(moves + ends, 0);
    // The stroke closes the listed canvases except the tied one, and they open again when it ends.
    EXPECT_TRUE(other->stopReceiveTouchEvent && !own->stopReceiveTouchEvent);

    move(1, {160, 100});  // 30 units to the midpoint, 10 apart: 4 steps and one past the end
    ASSERT_EQ(stamps.size(), 6u);
    // The midpoint is (100 + 160) / 2 = 130; counted from the ignored move to 104 it would be 132.
    // Stamps 1 to 4 lie at 100, 110, 120 and 130.
    EXPECT_EQ(stamps[4], (Vec2{130, 100}));
    lift(1);
    EXPECT_EQ(stamps.size(), 6u);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(other->stopReceiveTouchEvent);

    listener->quadraticBezier1({130, 200}, {230, 200});
    EXPECT_GT(stamps.size(), 100u);
    EXPECT_EQ(stamps.back(), (Vec2{230, 200}));
    stamps.clear();
    // The curve goes on from 230, where the last one ended, and starts halfway to the control
    // point: (230 + 280) / 2 = 255. Four steps make five stamps because both ends count.
    listener->quadraticBezier({280, 200}, {330, 200}, 4);
    ASSERT_EQ(stamps.size(), 5u);
    EXPECT_EQ(stamps[0], (Vec2{255, 200}));
    EXPECT_EQ(listener->interpolation({0, 0}, {0, 26}), (Vec2{0, 10}));

    stamps.clear();
    listener->canDraw = false;
    tap({100, 100});
    EXPECT_TRUE(stamps.empty());
}

TEST_F(StrokeListenerTest, TheChasingOneTrailsWithAFineBrush) {
    component::add<ChasingStroke>(*pad, options);
    // Stamps lie a fifth of the size apart. Size 50 gives ten from 110 to 200, the last one past
    // the finger at 195. Size 5 gives steps of 1 but covers only 0.4 of the 95 units, so 38 stamps
    // end at 138. Size 0 gives the same as 5, so the spacing never reaches zero here.
    const struct {
        double size;
        std::size_t count;
        double lastX;
    } cases[] = {{5, 38, 138}, {50, 10, 200}, {0, 38, 138}};
    for (const auto& c : cases) {
        size = c.size;
        press(1, {90, 100});
        // Cleared after the press, so that the count covers the moves alone.
        stamps.clear();
        move(1, {100, 100});  // the first move only sets the start
        move(1, {195, 100});
        lift(1);
        ASSERT_EQ(stamps.size(), c.count) << size;
        EXPECT_NEAR(stamps.back().x, c.lastX, 1e-9) << size;
    }
}

TEST_F(StrokeListenerTest, AStrokeThatLosesItsFingerStillEnds) {
    const Ref<Rect> button = create<Rect>(900, 900, 100, 100);
    component::add<PlainDrag>(*button);
    // pad was created before button and would lie below it. In front, it gets the press first and
    // then loses the finger to the button's drag.
    stage().bringToFront(pad.get());
    const Ref<SmoothStroke> listener = component::add<SmoothStroke>(*pad, options);
    const struct {
        const char* name;
        Vec2 place;
        Callback<> meanwhile;
    } cases[] = {
        {"taken by what lies below", {900, 900}, {}},
        {"switched off", {100, 100}, [&] { listener->canDraw = false; }},
        {"removed", {100, 100}, [&] { pad->removeSelf(); }},
    };
    // The removal has to stay the last case, as pad does not come back. canDraw is set again each
    // round because the case before may have switched it off.
    for (const auto& [name, place, meanwhile] : cases) {
        ends = 0;
        listener->canDraw = true;
        press(1, place);
        meanwhile();
        lift(1);
        EXPECT_EQ(ends, 1) << name;
        EXPECT_FALSE(other->stopReceiveTouchEvent) << name;
    }
}

struct InertialScrollTest : UiTest {
    Ref<Container> window = create<Container>(500, 500, 1000, 1000);
    Ref<Group> list = createIn<Group>(*window);
    // In the list, paper runs from -500 to 2500 while the window shows -500 to 500, so list->y can
    // rest between -2000 and 0.
    Ref<Rect> paper = createIn<Rect>(*list, 0, 1000, 1000, 3000);
    Ref<InertialScroll> scroll = component::add<InertialScroll>(*list);

    // Times are passed by hand because they set the glide's speed: -100 in 50 ms is -2 per ms. The
    // release repeats the last place and time and so adds no distance.
    void flick(double way, double milliseconds) {
        touches().press(1, {500, 500}, 0);
        touches().move(1, {500, 500 + way}, milliseconds);
        touches().release(1, {500, 500 + way}, milliseconds);
    }
};

TEST_F(InertialScrollTest, GlidesAndEndsWithinItsLimits) {
    // The first case rests at the dragged place plus 157.5 ms of travel at the release speed: -100
    // - 157.5 * 2 = -415.
    const struct {
        double start, way, time, rest;
    } cases[] = {
        {0, -100, 50, -100 - 157.5 * 2},
        {0, -100, 0, -100},       // no time between the two events
        {-1800, -100, 1, -2000},  // glides into the end
        {0, 300, 50, 0},          // released beyond the start
    };
    for (const auto& [start, way, time, rest] : cases) {
        list->y = start;
        flick(way, time);
        for (int i = 0; i < 45; ++i) {
            engine.tick();
            // Checked on each tick because the list may run past its end before settling at -2000,
            // though by no more than a fifth of RH.
            ASSERT_GE(list->y, -2000 - 0.2 * screen().RH);
        }
        EXPECT_NEAR(list->y, rest, 1e-6) << start << " " << way << " " << time;
    }
}

TEST_F(InertialScrollTest, AFingerStopsTheGlideAndAMoveFreesThePressedChild) {
    flick(-100, 50);
    engine.advance(100);
    press(1, {500, 500});
    const double caught = list->y;
    engine.advance(500);
    EXPECT_EQ(list->y, caught);

    int resets = 0, taps = 0;
    // The first move must stop the timer before its 200 ms are over and call the reset; the second
    // move must not call it again.
    scroll->focusChild = {timers().start(200, [&] { ++taps; }), [&] { ++resets; }};
    moveBy(1, 0, -caught);
    // The list is at 0 by now, and travel beyond the start counts half, so 80 gives 40.
    moveBy(1, 0, 80);
    engine.advance(500);
    EXPECT_NEAR(list->y, 40, 1e-6);
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(taps, 0);
}

using DragsTest = UiTest;

TEST_F(DragsTest, APieceFallsBackOrSnapsIntoItsSlotOnce) {
    const Ref<SlotHolder> holder = create<SlotHolder>();
    holder->edgeByName["a"] = {600, 600, 800, 800};
    holder->count = 1;
    const Ref<Group> board = create<Group>(100, 100);
    board->scale(2, 2);
    // On the scaled board the piece stands at 100 + 2 * 100 = 300 on the stage and is 200 wide
    // there, the size given to SlotDrag.
    const Ref<Rect> piece = createIn<Rect>(*board, 100, 100, 100, 100);
    piece->name = "a";
    int finished = 0;
    component::add<SlotDrag>(
        *piece, {.holder = holder, .originalW = 200, .originalH = 200, .onAllPlaced = [&] { ++finished; }});
    const auto dragTo = [&](Vec2 place) {
        // Grabbed at its own centre, the piece follows without an offset, so place is where its
        // centre goes.
        press(1, piece->worldPlace());
        move(1, place);
        lift(1);
        engine.advance(250);
    };
    dragTo({10, 500});
    // Dropped outside its slot, the piece falls to the bottom and is kept half its size, 100,
    // inside the screen edges.
    EXPECT_EQ(piece->worldPlace(), (Vec2{screen().L + 100, screen().B - 100}));
    EXPECT_EQ(holder->alpha, 0);
    dragTo({600, 800});  // the edge counts
    // A placed piece no longer follows the finger, so it stays at the slot's centre, 700, 700, and
    // is not counted twice.
    dragTo({100, 100});
    EXPECT_EQ(piece->worldPlace(), (Vec2{700, 700}));
    EXPECT_EQ(finished, 1);
}

TEST_F(DragsTest, TheSlotsShowWhileAnyPieceIsHeld) {
    const Ref<SlotHolder> holder = create<SlotHolder>();
    Ref<Rect> piece;
    for (const int finger : {1, 2}) {
        piece = create<Rect>(300 * finger, 300, 100, 100);
        piece->name = std::to_string(finger);
        holder->edgeByName[piece->name] = {600, 600, 800, 800};
        component::add<SlotDrag>(*piece, {.holder = holder});
        press(finger, piece->worldPlace());
    }
    // Finger 2 still holds its piece, so the slots must stay visible. Removing that piece has to
    // count as letting go, although its finger is never lifted.
    lift(1);
    EXPECT_EQ(holder->alpha, 1);
    piece->removeSelf();
    EXPECT_EQ(holder->alpha, 0);
}

TEST_F(DragsTest, APlainDragIsNotReleasedByACancelAndCanBeLocked) {
    const Ref<Rect> toy = create<Rect>(300, 300, 100, 100);
    int releases = 0;
    const Ref<PlainDrag> drag = component::add<PlainDrag>(*toy, {.onRelease = [&] { ++releases; }});
    // The grab is 10 off the centre and the toy keeps that offset: it ends at 300 + 200 = 500, not
    // at 510.
    press(1, {310, 300});
    moveBy(1, 200, 0);
    touches().cancel(1);
    drag->lock = true;
    // While locked, neither the 20 units nor the lift get through, so the toy stays at 500 and no
    // release is counted.
    press(1, {500, 300});
    moveBy(1, 20, 0);
    lift(1);
    EXPECT_EQ(toy->x, 500);
    EXPECT_EQ(releases, 0);
    drag->lock = false;
    tap({500, 300});
    EXPECT_EQ(releases, 1);
}

struct PairDragTest : UiTest {
    Ref<Group> layer = create<Group>();
    PairDragOptions options{.garbageGroup = create<Group>(), .counter = create<PairCounter>({.text = "x0"})};

    // Creatures in a test are given the same options and so share one counter and one
    // garbageGroup. The child rectangle gives the creature its extent of 100 by 100.
    Ref<Creature> add(const std::string& kind, double x) {
        const Ref<Creature> creature = createIn<Creature>(*layer, x, 500);
        createIn<Rect>(*creature, 0, 0, 100, 100);
        creature->nameId = kind;
        creature->speed = {3, 4};
        creature->clampBoundary = {0, 0, 1000, 1000};
        component::add<PairDrag>(*creature, options);
        return creature;
    }
};

TEST_F(PairDragTest, TwinsAreCountedOnceAlsoWhenBothAreHeld) {
    const Ref<Creature> first = add("ant", 100), second = add("ant", 300), third = add("ant", 500);
    press(1, {100, 500});
    press(2, {300, 500});
    move(1, {310, 500});
    // first is dropped 10 away from second while finger 2 still holds that one: the pair counts
    // and both leave the layer. The later drop on third must do nothing, or the counter would
    // reach x2 and third would go too.
    lift(1);
    move(2, {500, 500});
    lift(2);
    EXPECT_EQ(options.counter->text(), "x1");
    EXPECT_EQ(layer->children(), std::vector<Ref<DisplayObject>>{third});
    EXPECT_FALSE(first->isVisible || second->isVisible);
}

TEST_F(PairDragTest, CaughtOnItsWayBackItStillGetsItsSpeedAgain) {
    const Ref<Creature> ant = add("ant", 100), bee = add("bee", 1000);
    press(1, {100, 500});
    move(1, {1000, 500});
    lift(1);
    EXPECT_EQ(ant->speed, Vec2{});
    // The speed is already zero while the ant slides back. A second press that stored this zero as
    // the speed to restore would leave the ant standing for good.
    tap(ant->worldPlace());
    engine.advance(250);
    // Half the width of 50 inside the boundary of 1000 would be 950; the ant comes to rest 5
    // further in.
    EXPECT_NEAR(ant->x, 945, 1e-6);
    EXPECT_EQ(ant->speed, (Vec2{3, 4}));
    EXPECT_FALSE(ant->loseTheFreedom);
    EXPECT_EQ(options.counter->count, 0);
}

// Both ends are included, which makes 21 points. As y grows downwards, positive angles run
// clockwise on screen. 70 degrees lead from 100, 0 to about 34, 94, hence leftDown.
std::vector<Vec2> arc(double degreesInAll) {
    std::vector<Vec2> points;
    for (int i = 0; i <= 20; ++i) {
        const double angle = radians(degreesInAll * i / 20);
        points.push_back({100 * std::cos(angle), 100 * std::sin(angle)});
    }
    return points;
}

TEST(GestureShapeTest, NamesStrokes) {
    // About 26.8, exactly on the border between a straight and a slanted direction, which belongs
    // to neither and gives stay. An offset of 20 (11 degrees) is still right, and 40 (22 degrees)
    // is rightUp.
    const double at15 = 100 * std::tan(radians(15));
    const std::pair<std::vector<Vec2>, std::string_view> cases[] = {
        {{{0, 0}, {100, 0}}, "right"},
        {{{0, 0}, {100, -20}}, "right"},
        {{{0, 0}, {100, -40}}, "rightUp"},
        {{{0, 0}, {0, -100}}, "up"},
        {{{0, 0}, {-20, -100}}, "up"},
        {{{0, 0}, {-60, -100}}, "leftUp"},
        {{{0, 0}, {-100, 20}}, "left"},
        {{{0, 0}, {-100, 100}}, "leftDown"},
        {{{0, 0}, {20, 100}}, "down"},
        {{{0, 0}, {40, 100}}, "rightDown"},
        {{{0, 0}, {100, at15}}, "stay"},
        {{{0, 0}, {-at15, -100}}, "stay"},
        {{{0, 0}, {-50, -50}, {-90, -10}, {0, 0}}, "stay"},
        {{{0, 0}, {-3, 3}, {50, 0}, {100, 0}}, "right"},  // a tremble at the start is no bend
        {arc(340), "CW"},
        {arc(-340), "CCW"},
        {arc(70), "leftDown"},
    };
    for (const auto& [points, name] : cases)
        EXPECT_EQ(nameOf(classifyGesture(points)), name) << points.back().x << ", " << points.back().y;
}

using GestureTest = UiTest;

TEST_F(GestureTest, ACancelledStrokeJoinsTheNextAndAPauseHearsNothing) {
    const Ref<Gesture> gesture = create<Gesture>({.openGestureTail = true});  // a tail without objects
    tap({900, 900});                                                          // leaves nothing behind
    press(1, {100, 100});
    moveBy(1, 100, 0);
    // The cancel leaves the points at 100 and 200 waiting, and the tap at 300 completes them to
    // one run to the right. A tap alone gives no result.
    touches().cancel(1);
    tap({300, 100});
    gesture->pause();
    press(1, {100, 100});
    // This downward stroke would add a second tag if the paused gesture heard it.
    moveBy(1, 0, 100);
    lift(1);
    EXPECT_EQ(gesture->resultList, std::vector{GestureTag::right});
}

TEST_F(GestureTest, TheTailUsesItsObjectsInTurnAndFades) {
    const Ref<GestureTail> tail = create<GestureTail>();
    for (int i = 0; i < 3; ++i) createIn<Circle>(*tail, 0, 0, 5);
    tail->begin({100, 0});
    tail->drawTail({108, 0});
    // 8 units are too few to draw, so the first object has not moved yet.
    EXPECT_EQ(tail->child(0)->x, 0);
    // The distance still counts from 100: 10 units give marks at 101, 103, 105, 107 and 109. Three
    // objects serve in turn, so 0 and 1 are used again for 107 and 109 while 2 stays at 105.
    tail->drawTail({110, 0});
    for (const auto& [index, x] : {std::pair(0, 107), {1, 109}, {2, 105}})
        EXPECT_NEAR(tail->child(index)->x, x, 1e-9);
    engine.advance(350);
    EXPECT_EQ(tail->child(0)->alpha, 0);
}

}  // namespace
}  // namespace ruxi::spare
