/*
 * Puts fingers on buttons, draggable things and scrolling lists and checks who gets a finger that
 * several could claim. Buttons and cells append what happens to a string called heard, so the
 * order of events is compared as text. Lists are built by makeCells, and start() tells how far
 * they have scrolled. Glides, rolls and transitions take time, so the tests advance the engine
 * before they look at where things came to rest.
 */
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/draggable.h"
#include "lib/ui/component/horizontal_drag.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/component/tap.h"
#include "lib/ui/picker_view.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

struct ButtonsTest : UiTest {
    std::string heard;

    Ref<Rect> button(const std::string& name, Vec2 place, Filter filter = {}) {
        const Ref<Rect> rect = create<Rect>(place.x, place.y, 100, 100);
        // A press heard as missed was let go without counting, either outside the button or
        // because a conflicting button was let go first.
        component::add<component::Button>(*rect, {.filter = filter,
                                                  .onPress = [=, this] { heard += name + " pressed "; },
                                                  .onRelease = [=, this] { heard += name + " released "; },
                                                  .onEnsure = [=, this] { heard += name + " missed "; },
                                                  .onCancel = [=, this] { heard += name + " cancelled "; }});
        return rect;
    }
    // Empties heard, so that each check sees only what happened since the one before.
    std::string take() { return std::exchange(heard, ""); }
};

TEST_F(ButtonsTest, OfButtonsThatConflictTheFirstOneLetGoWins) {
    struct Case {
        Filter a, b;
        bool conflict;
    };
    // Equal negative groups do not conflict, equal positive ones do whatever the masks say, and
    // otherwise the masks decide. In the last case a's mask 1 and b's category 4 share no bit, so
    // both buttons are released.
    const Case cases[] = {
        {{}, {}, true},
        {{.groupIndex = -1}, {.groupIndex = -1}, false},
        {{.groupIndex = -1}, {}, true},
        {{.groupIndex = 2, .maskBits = 0}, {.groupIndex = 2, .maskBits = 0}, true},
        {{.categoryBits = 2, .maskBits = 1}, {.categoryBits = 4}, false},
    };
    for (const Case& one : cases) {
        const Ref<Rect> a = button("a", {100, 100}, one.a), b = button("b", {300, 100}, one.b);
        press(1, {100, 100});
        press(2, {300, 100});
        lift(1);
        lift(2);
        EXPECT_EQ(take(), std::string("a pressed b pressed a released ") +
                              (one.conflict ? "b missed " : "b released "));
        // The next case puts its buttons in the same places.
        a->removeSelf();
        b->removeSelf();
    }
}

TEST_F(ButtonsTest, ACardComesOutOfItsListUpwards) {
    int pulls = 0;
    const auto pull = [&](TouchEvent&) { return ++pulls > 0; };
    component::add<component::HorizontalDrag>(*create<Rect>(500, 500, 100, 100), {.onDragUp = pull});
    // The check at the top of a round covers the rounds before it: sideways, flat and downward
    // moves give no pull, and the steep one upwards gives the only one.
    for (const Vec2 way : {Vec2{100, 0}, Vec2{-100, -50}, Vec2{0, 100}, Vec2{50, -100}}) {
        EXPECT_EQ(pulls, 0);
        press(1, {500, 500});
        move(1, Vec2{500, 500} + way);
        lift(1);
    }
    EXPECT_EQ(pulls, 1);
}

TEST_F(ButtonsTest, AFingerMayLeaveAButtonAndComeBack) {
    const Ref<Rect> a = button("a", {100, 100});
    // At scale 2 the button reaches from 0 to 200, so 150 is inside and 500 is out. A press
    // shrinks it relative to its own scale: 2 * 0.96 = 1.92.
    a->xScale = a->yScale = 2;
    std::string looks;
    component::get<component::Button>(*a)->onViewChange.add(
        [&](bool isPressed) { looks += isPressed ? 'v' : '^'; });
    press(1, {100, 100});
    move(1, {101, 100});
    EXPECT_DOUBLE_EQ(a->xScale, 1.92);
    move(1, {500, 100});
    EXPECT_DOUBLE_EQ(a->xScale, 2);
    move(1, {150, 100});
    EXPECT_DOUBLE_EQ(a->xScale, 1.92);
    lift(1);
    press(1, {100, 100});
    move(1, {500, 100});
    lift(1);
    press(1, {100, 100});
    // No tick follows, so the cancellation has to be heard within this call.
    touches().cancel(1);
    EXPECT_EQ(take(), "a pressed a released a pressed a missed a pressed a cancelled ");
    EXPECT_DOUBLE_EQ(a->xScale, 2);
    // The first press gives four changes, as the finger leaves and returns. In the second the
    // button has already turned back when the finger is lifted outside, so the lift adds none.
    EXPECT_EQ(looks, "v^v^v^v^");
}

TEST_F(ButtonsTest, AButtonWhoseFingerIsTakenIsCancelled) {
    const Ref<Rect> pedal = button("pedal", {100, 100}), thief = create<Rect>(900, 900, 10, 10);
    press(1, {100, 100});
    const TouchId id = touches().touchesOf(*pedal).front();
    touches().setFocus(*thief, id);
    engine.tick();
    EXPECT_EQ(take(), "pedal pressed pedal cancelled ");
    EXPECT_EQ(pedal->xScale, 1);
    // The button gives up its press but must leave the finger to its new owner.
    EXPECT_EQ(touches().owner(id), thief);
    lift(1);
    tap({100, 100});
    EXPECT_EQ(take(), "pedal pressed pedal released ");
}

TEST_F(ButtonsTest, AButtonPressedWhileItPopsInEndsAtItsOwnSize) {
    const Ref<Rect> popping = button("popping", {100, 100});
    // The scale grows from 0.1 to 1 in 200 ms, so the press at 100 ms finds it in between. If the
    // button took that for its resting size, it would stay too small after the lift.
    transitions().add(popping, {.time = 200, .xScale = 0.1, .yScale = 0.1, .kind = TransitionKind::from});
    engine.advance(100);
    press(1, {100, 100});
    engine.advance(200);
    lift(1);
    EXPECT_EQ(Vec2(popping->xScale, popping->yScale), Vec2(1, 1));
}

TEST_F(ButtonsTest, AButtonMayRemoveItselfAndLeavesNothingBehind) {
    // Counted before anything is created, so a reference that is kept too long shows as a higher
    // number at the end.
    const int before = RefCounted::liveObjects();
    component::add<component::Button>(*create<Rect>(100, 100, 50, 50),
                                      {.onRelease = [](TouchEvent& event) { event.target->removeSelf(); }});
    component::add<component::Draggable>(*create<Rect>(300, 100, 50, 50), {});
    press(2, {300, 100});
    tap({100, 100});
    EXPECT_EQ(stage().count(), 1);
    // Finger 2 still holds the draggable here and is lifted only after its target has gone.
    clearStage();
    lift(2);
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

TEST_F(ButtonsTest, ACoverEndsAManagedButtonAndItWorksAgainAfterwards) {
    const Ref<Rect> cell = create<Rect>(100, 100, 100, 100);
    int released = 0;
    component::add<component::ManagedButton>(*cell, {.onRelease = [&] { ++released; }});
    press(1, {100, 100});
    press(2, {110, 100});  // a second finger is not heard
    lift(2);
    EXPECT_EQ(released, 0);
    {
        // The cover lasts as long as this pointer, so the end of the block takes it away.
        const std::shared_ptr<void> cover = coverScreen();
        lift(1);
        EXPECT_EQ(released, 0);
        EXPECT_EQ(cell->xScale, 1);
    }
    press(1, {100, 100});
    touches().clearAllFocus();  // as when a screen changes its tabs
    lift(1);
    tap({100, 100});
    // The press that lost its focus and the tap after it give one release between them.
    EXPECT_EQ(released, 1);
}

// --- Lists

// Five cells of 100 by 100 in a strip that shows three of them, from 100 to 400.
// Pulled out, they become smaller things on a layer that is scaled by 2.
class Cells : public PickerView {
  public:
    // A virtual call made in the PickerView constructor would not reach the overrides below, and
    // direction_ and layer_ are not set until it is done, so the cells have to be made later.
    explicit Cells(PickerViewOptions options) : PickerView(5, options), direction_(options.direction) {
        layer_->xScale = layer_->yScale = 2;
    }
    Ref<Rect> pulled;
    // Makes onNewItem return null, upon which the list keeps the finger and scrolls.
    bool isRefusing = false;
    std::string heard;

    // The near edge of the first cell along the list: 100 at rest, less once it has scrolled on.
    double start() { return along(picker().cells().front()->contentBounds(), direction_).low; }

  protected:
    Ref<DisplayObject> onCellRender(int index) override {
        const Ref<Rect> cell = create<Rect>(0, 0, 100, 100);
        placeAlong(*cell, direction_) = index * 100;
        component::add<component::Tap>(*cell, {.onTapEnded = [this] { heard += "tapped "; },
                                               .onTapCancelled = [this] { heard += "no tap "; }});
        return cell;
    }
    Ref<DisplayObject> onNewItem(DisplayObject&) override {
        if (isRefusing) return nullptr;
        return pulled = createIn<Rect>(*layer_, 0, 0, 20, 20);
    }
    void onDragEnded(DisplayObject&, TouchEvent&) override { heard += "dropped "; }

  private:
    Direction direction_;
    Ref<Group> layer_ = create<Group>();
};

struct ListsTest : UiTest {
    Ref<Cells> makeCells(PickerViewOptions options) {
        const bool isRow = options.direction == Direction::horizontal;
        // A width of 0 counts as not given, while the height is replaced in any case.
        if (!options.width) options.width = isRow ? 300 : 100;
        options.height = isRow ? 100 : 300;
        const Ref<Cells> cells = create<Cells>(options);
        cells->x = cells->y = 250;
        return cells;
    }
};

TEST_F(ListsTest, WhereAPullGoesDecidesWhoGetsTheFinger) {
    enum Outcome { undecided, pulledOut, scrolled };
    struct Case {
        Direction direction;
        Vec2 pull;
        Outcome outcome;
        bool isRefused = false;
    };
    constexpr Direction row = Direction::horizontal, column = Direction::vertical;
    // Upwards out of a row 70 is too little and 100 enough; to the right out of a column 30 will
    // do. A column pulled to the left scrolls instead.
    const Case cases[] = {
        {row, {0, -70}, undecided},   {row, {0, -100}, pulledOut},      {row, {50, -100}, pulledOut},
        {row, {-100, -20}, scrolled}, {row, {0, -100}, scrolled, true}, {column, {0, -20}, undecided},
        {column, {30, 0}, pulledOut}, {column, {0, -30}, scrolled},     {column, {-30, 0}, scrolled},
    };
    for (const Case& one : cases) {
        const std::string pull = std::to_string(one.pull.x) + "," + std::to_string(one.pull.y);
        const Ref<Cells> cells = makeCells({.direction = one.direction, .draggable = true});
        cells->isRefusing = one.isRefused;
        press(1, {250, 250});
        moveBy(1, one.pull.x, one.pull.y);
        EXPECT_EQ(static_cast<bool>(cells->pulled), one.outcome == pulledOut) << pull;
        EXPECT_EQ(cells->start(), 100) << pull;
        if (one.outcome != undecided) {
            moveBy(1, -1, -1);
            moveBy(1, -30, -30);
            // The move that decides does not shift the list. Of the two after it the 30 counts in
            // full, and the tolerance leaves open whether the 1 does.
            EXPECT_NEAR(cells->start(), one.outcome == scrolled ? 70 : 100, 1.001) << pull;
        }
        if (one.outcome == pulledOut) {
            // The layer is scaled by 2, so the item's own x and y differ from the finger's place
            // and have to be converted.
            EXPECT_EQ(cells->pulled->localToContent({}), touches().placeOf(1)) << pull;
        }
        lift(1);
        EXPECT_EQ(cells->heard.find("dropped") != std::string::npos, one.outcome == pulledOut) << pull;
        cells->removeSelf();
    }
}

TEST_F(ListsTest, TwoChildrenPullAndScrollAtOnce) {
    const Ref<Cells> cells = makeCells({.draggable = true});
    const Ref<Rect> toy = create<Rect>(800, 800, 100, 100);
    component::add<component::Draggable>(*toy, {});
    press(1, {250, 250});
    press(2, {800, 800});
    press(3, {350, 250});
    moveBy(3, -90, 0);
    moveBy(3, -1, 0);
    moveBy(1, 0, -90);
    moveBy(3, -40, 0);
    moveBy(1, 60, -60);
    moveBy(2, 10, 10);
    const Ref<Rect> first = cells->pulled;
    lift(1);
    press(1, {250, 250});
    moveBy(2, 10, 10);
    moveBy(3, -20, 0);
    EXPECT_EQ(toy->x, 820);
    // Finger 3 spent its first 91 on starting the scroll; then 40 and 20 count, and 100 - 60 = 40.
    // If the new finger 1 had a share in the scroll, the last 20 would have moved the middle by
    // only 10.
    EXPECT_NEAR(cells->start(), 40, 0.001);
    // 250 + 60 and 250 - 90 - 60: the item stays where it was dropped, although finger 1 is down
    // again.
    EXPECT_EQ(first->localToContent({}), (Vec2{310, 100}));
}

TEST_F(ListsTest, ATapCountsUnlessTheListMovedOrTheFingerIsGone) {
    const Ref<Cells> cells = makeCells({.dragDisabled = true});
    const auto heardAfter = [&] {
        // Allows 50 ms, so that an outcome reported some ticks after the lift is heard too.
        engine.advance(50);
        return std::exchange(cells->heard, "");
    };
    tap({250, 250});
    EXPECT_EQ(heardAfter(), "tapped ");
    press(1, {250, 250});
    moveBy(1, -50, 0);
    lift(1);
    EXPECT_EQ(heardAfter(), "no tap ");
    // Lets the glide end before the next finger comes down.
    engine.advance(1000);
    press(1, {250, 250});
    touches().cancel(1);
    // A finger cancelled on a list that stands still counts as a tap.
    EXPECT_EQ(heardAfter(), "tapped ");
    // The list cannot move now, so the finger's place far outside the cell is what rules out the
    // tap.
    cells->picker().setListScrollable(false);
    press(1, {250, 250});
    move(1, {900, 900});
    EXPECT_EQ(heardAfter(), "");
    lift(1);
    EXPECT_EQ(heardAfter(), "no tap ");
}

// A strip so long that no fling reaches its ends.
struct FlingTest : UiTest {
    Ref<Container> window = create<Container>(500, 500, 1000, 100);
    // It can go (21000 - 1000) / 2 = 10000 either way before one of its ends comes into the
    // window.
    Ref<Rect> strip = createIn<Rect>(*window, 0, 0, 21000, 100);

    void listen(component::Padding padding) {
        component::add<component::Scrollable>(*strip, {.padding = padding, .initW = 20000});
    }
};

TEST_F(FlingTest, AStripGlidesOnByItsLastMoveUnlessAClickSlipped) {
    listen({});
    for (const auto& [first, last, speed] :
         {std::tuple(0, 50, 40), {50, 5, 10}, {0, -300, -180}, {0, 0, 0}, {0, 1, 0}, {-25, 25, 0}}) {
        strip->x = 0;
        press(1, {500, 500});
        // A step of 0 is left out, because moveBy would still spend a tick on it.
        if (first) moveBy(1, first, 0);
        if (last) moveBy(1, last, 0);
        lift(1);
        engine.advance(1000);
        // After a single move of 50 the strip rests at 50 + 17.17 * 40 = 736.8. With 50 and then 5
        // the speed is only 10, so the end of the drag weighs most. A slip of 1, or -25 and back
        // again, starts no glide.
        EXPECT_NEAR(strip->x, first + last + 17.17 * speed, 0.01);
    }
}

TEST_F(FlingTest, AStripResistsAtItsEndsAndComesBack) {
    strip->x = 10000;
    listen({20, 30});
    press(1, {500, 500});
    moveBy(1, 100, 0);
    moveBy(1, 100, 0);
    // With the padding the ends are at 10020 and -10030. Beyond them the strip resists: of the 200
    // pulled, 140 arrive.
    EXPECT_EQ(strip->x, 10140);
    lift(1);
    engine.advance(250);
    EXPECT_EQ(strip->x, 10020);

    strip->x = -9900;
    press(1, {500, 500});
    // This leads to -9980, 50 short of the end. The glide covers the rest and must not come to
    // rest beyond it.
    moveBy(1, -80, 0);
    lift(1);
    engine.advance(1000);
    EXPECT_EQ(strip->x, -10030);
}

TEST_F(FlingTest, SeveralFingersMoveAStripByTheirMiddle) {
    listen({});
    press(1, {200, 500});
    press(2, {800, 500});
    moveBy(1, 40, 0);
    moveBy(2, 20, 0);
    // (40 + 20) / 2 = 30. Once finger 1 is lifted the middle is finger 2 itself; the strip must
    // not jump there, and from then on finger 2 counts in full.
    EXPECT_EQ(strip->x, 30);
    lift(1);
    engine.advance(100);
    EXPECT_EQ(strip->x, 30);
    moveBy(2, 10, 0);
    EXPECT_EQ(strip->x, 40);
}

TEST_F(ListsTest, ARollShowsTheWholeRowAndThenItScrollsAgain) {
    const Ref<Cells> cells = makeCells({.padding = {10, 20}, .dragDisabled = true});
    cells->roll(500, 1000, RollDirection::right);
    engine.advance(100);
    // A roll to the right starts at the far end: the last cell ends at 400 - 20 = 380, so the
    // first begins at 380 - 500 = -120. It finishes at 100 + 10 = 110.
    EXPECT_EQ(cells->start(), -120);
    cells->roll(500, 1000, RollDirection::right);  // another one before the first is over
    press(1, {250, 250});
    moveBy(1, 50, 0);
    // A finger does not move the list while it rolls.
    EXPECT_EQ(cells->start(), -120);
    lift(1);
    engine.advance(1600);
    EXPECT_EQ(cells->start(), 110);
    press(1, {250, 250});
    moveBy(1, -50, 0);
    EXPECT_LT(cells->start(), 110);
    lift(1);
    cells->roll(500, 1000, RollDirection::left);  // while it glides
    engine.advance(400);
    // A roll to the left starts at 110, and what is left of the glide must not carry the list away
    // from there.
    EXPECT_EQ(cells->start(), 110);
}

TEST_F(ListsTest, ARowThatFitsLiesInTheMiddle) {
    const Ref<Cells> cells = makeCells({.width = 800, .padding = {10, 20}, .dragDisabled = true});
    cells->roll(0, 100, RollDirection::left);
    engine.advance(200);
    // Cells and padding take 530 around the window's middle at 250, so they begin at -15 and the
    // first cell at -15 + 10 = -5.
    EXPECT_EQ(cells->start(), -5);  // but for its padding
}

TEST_F(ListsTest, AColumnThatStandsStillIsPulledFromInAnyDirectionButNotWhileItRolls) {
    const Ref<Cells> cells = makeCells({.direction = Direction::vertical, .draggable = true});
    const auto pullsOut = [&](Vec2 way) {
        press(1, {250, 250});
        moveBy(1, way.x, way.y);
        lift(1);
        // Emptied and removed, so that the next pull cannot mistake this item for its own.
        const Ref<DisplayObject> pulled = std::exchange(cells->pulled, nullptr);
        if (pulled) pulled->removeSelf();
        return pulled != nullptr;
    };
    cells->picker().setListScrollable(false);
    EXPECT_TRUE(pullsOut({-30, 0}));
    cells->picker().setListScrollable(true);
    EXPECT_FALSE(pullsOut({-30, 0}));
    cells->roll(500, 100, RollDirection::left);
    EXPECT_FALSE(pullsOut({30, 0}));
    // Longer than the 500 and 100 of the roll together.
    engine.advance(700);
    EXPECT_TRUE(pullsOut({30, 0}));
}

TEST_F(ListsTest, ASpecialDragGetsTheNewObjectInPlaceOfThePlainOne) {
    const Ref<Group> row = create<Group>();
    createIn<Rect>(*row, 0, 0, 100, 100);
    Ref<DisplayObject> toy;
    const auto takeOver = [&](DisplayObject& object, TouchEvent& began) {
        toy = &object;
        // The real press came before the object existed, so the handler is given a made-up one to
        // start its drag from.
        EXPECT_TRUE(began.isFake && began.phase == TouchPhase::began);
    };
    const Ref<DragableScrollView> list =
        createIn<DragableScrollView>(stage(),
                                     {.width = 100,
                                      .height = 100,
                                      .newItem = [](DisplayObject&) { return create<Rect>(0, 0, 50, 50); },
                                      .specialDrag = takeOver},
                                     row);
    list->x = list->y = 900;
    press(1, {900, 900});
    moveBy(1, 0, -100);
    moveBy(1, 0, -100);
    ASSERT_TRUE(toy);
    // The finger is at 700 by now: with specialDrag the list leaves the movement to the handler,
    // which does none here.
    EXPECT_EQ(Vec2(toy->x, toy->y), Vec2(900, 900));
}

TEST_F(ListsTest, CellsCanBeRemovedAndSpacedAnew) {
    const Ref<Cells> cells = makeCells({});
    DragableScrollView& list = cells->picker();
    list.removeOneObject(4);
    // Only indexes 0 to 3 are left, so this call removes nothing.
    list.removeOneObject(4);
    list.setSeparate(50);
    list.setSeparate(20);
    // Four cells remain, and 3 * (100 + 20) = 360: the second spacing replaces the first instead
    // of adding to it.
    EXPECT_EQ(list.cells().back()->x - list.cells().front()->x, 360);
    list.setPadding({0, 30});
    list.roll(0, 100, RollDirection::left);
    engine.advance(200);
    // This reference keeps the cell alive, so that it can still be asked after destroy().
    const Ref<DisplayObject> last = list.cells().back();
    EXPECT_EQ(last->contentBounds().xMax, 370);
    const Ref<Rect> paper = create<Rect>(0, 0, 10, 10);
    list.addListBkg(paper, true);
    EXPECT_EQ(paper->contentBounds(), list.contentBounds());
    EXPECT_EQ(list.indexOf(paper.get()), 0);
    list.destroy();
    EXPECT_TRUE(last->isRemoved() && list.cells().empty());
}

TEST_F(ListsTest, AListEndsWhereItsCellsDo) {
    const Ref<Cells> cells = makeCells({});
    DragableScrollView& list = cells->picker();
    // Where its first cell begins and its last one ends, after a finger has pulled it all the way.
    const auto restsAt = [&](double way) {
        press(1, {250, 250});
        // The finger travels 140, less than the 200 that five cells can scroll in a window of 300,
        // so the glide has to do the rest.
        for (int i = 0; i < 14; ++i) moveBy(1, way, 0);
        lift(1);
        engine.advance(1500);
        return Vec2{list.cells().front()->contentBounds().xMin, list.cells().back()->contentBounds().xMax};
    };
    EXPECT_EQ(restsAt(-10), Vec2(-100, 400));
    list.removeOneObject(0);
    EXPECT_EQ(restsAt(-10), Vec2(0, 400));
    EXPECT_EQ(restsAt(10), Vec2(100, 500));
    while (list.cells().size() > 1) list.removeOneObject(1);
    // A single cell is shorter than the window and rests at its start, whichever way it is pulled.
    for (const double way : {-10, -10, 10}) EXPECT_EQ(restsAt(way), Vec2(100, 200));
}

TEST_F(ListsTest, APlainObjectFollowsTheFingerThatPulledItAndNoOther) {
    const Ref<Group> row = create<Group>();
    createIn<Rect>(*row, 0, 0, 100, 100);
    Ref<Rect> toy;
    const Ref<DragableScrollView> list = createIn<DragableScrollView>(
        stage(),
        {.width = 100,
         .height = 100,
         .newItem = [&](DisplayObject&) { return toy = create<Rect>(0, 0, 50, 50); }},
        row);
    list->x = list->y = 900;
    const auto drag = [&](Vec2 from) {
        press(1, from);
        moveBy(1, 0, -100);
        moveBy(1, 0, -100);
        lift(1);
    };
    list->setItemDragable(false);
    drag({900, 900});
    EXPECT_FALSE(toy);
    list->setItemDragable(true);
    drag({900, 900});
    // This press lands where the object was dropped. It is a new touch, so the object must stay at
    // 700.
    drag({900, 700});
    ASSERT_TRUE(toy);
    EXPECT_EQ(Vec2(toy->x, toy->y), Vec2(900, 700));
    list->destroyDragObject(toy, {900, 900});
    // By then the object has travelled to the given place and left the stage, while toy keeps it
    // alive for the check.
    engine.advance(220);
    EXPECT_TRUE(toy->isRemoved() && toy->y == 900);
}

}  // namespace

}  // namespace ruxi
