/*
 * Tests the tree of display objects: coordinates through nested groups, bounds, the order of
 * children, removal, touches and moves between parents. Each test builds a small tree on the
 * stage, or loose, and compares numbers worked out by hand or a log of what was called. The
 * fixture counts the living reference-counted objects before and after, so a test here also fails
 * if an object in it keeps itself alive. Much of the removal code is tried from inside hooks and
 * listeners, where the tree changes while it is being walked.
 */
#include <gtest/gtest.h>

#include <functional>
#include <span>

#include "engine/display/helpers.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "engine/time/frames.h"
#include "test_run.h"

namespace ruxi {
namespace {

class DisplayTreeTest : public testing::Test {
  protected:
    DisplayTreeTest() {
        touches().objectsUnder({0, 0});  // what lives for the whole run is made now
        objectsBefore = RefCounted::liveObjects();
    }
    // The test's own references are gone by now, as its body has returned. The stage and the
    // touches have to let go before the count, or what they hold would pass for a leak. Witnesses
    // still on the stage write into the log here, which is destroyed only after this body.
    ~DisplayTreeTest() override {
        clearStage();
        touches().clear();
        EXPECT_EQ(RefCounted::liveObjects(), objectsBefore) << "something holds itself alive";
    }

    int objectsBefore;
    std::string log;
};

void expectNear(Vec2 actual, Vec2 expected, const std::string& what = "") {
    EXPECT_NEAR(actual.x, expected.x, 1e-9) << what;
    EXPECT_NEAR(actual.y, expected.y, 1e-9) << what;
}

TEST_F(DisplayTreeTest, ConvertsThroughTurnedScaledAndMirroredParents) {
    const auto outer = create<Group>(100, 200);
    outer->rotation = 90;
    outer->xScale = 2;
    const auto inner = createIn<Group>(*outer, 10, 0);
    inner->xScale = -1;
    const auto box = createIn<Rect>(*inner, 5, 0, 20, 10);

    // 5 to the left of the inner group, which lies 20 below the outer one.
    expectNear(box->localToContent({0, 0}), {100, 210});
    // Step by step: 10, 5 in the box is 15, 5 in the inner group, mirrored -15, 5, then -5, 5 in
    // the outer one. Doubled in x that is -10, 5, and the quarter turn makes it -5, -10, which
    // added to 100, 200 gives 95, 190.
    expectNear(box->localToContent({10, 5}), {95, 190});
    expectNear(box->contentToLocal({95, 190}), {10, 5});
    const Bounds bounds = box->contentBounds();
    expectNear({bounds.xMin, bounds.yMin}, {95, 190});
    expectNear({bounds.xMax, bounds.yMax}, {105, 230});
    EXPECT_EQ(box->worldXScale(), -2);
    EXPECT_EQ(box->worldRotation(), 90);

    for (int x = -3; x < 3; ++x)
        EXPECT_EQ(roundHalfUp(box->contentToLocal(box->localToContent({x + 0.0, 7})).x), x);

    // Nothing can be converted back through a scale of 0, so the result is the origin and not a
    // division by zero.
    inner->yScale = 0;
    EXPECT_EQ(box->contentToLocal({95, 190}), (Vec2{0, 0}));
}

TEST_F(DisplayTreeTest, BoundsCountHiddenObjectsAndLeaveOutEmptyGroups) {
    const auto group = create<Group>(10, 20);
    // An empty group is a point at its own position, but inside another group it adds nothing, or
    // the one at 500 would stretch the bounds below.
    EXPECT_EQ(group->contentBounds(), (Bounds{10, 20, 10, 20}));
    createIn<Group>(*group, 500, 500);
    const auto ruler = createIn<Rect>(*group, 0, 0, 40, 20);
    ruler->isVisible = false;
    ruler->strokeWidth = 10;
    EXPECT_EQ(group->contentBounds(), (Bounds{-10, 10, 30, 30}));
    ruler->anchorX = 0;
    EXPECT_EQ(group->contentBounds(), (Bounds{10, 10, 50, 30}));
    ruler->anchorX = 0.5;

    // The union of the children's own boxes on screen, not a box around a box.
    ruler->rotation = -45;
    group->rotation = 45;
    EXPECT_NEAR(group->contentWidth(), 40, 1e-9);
}

TEST_F(DisplayTreeTest, ChildrenKeepTheOrderTheyAreGiven) {
    const auto group = create<Group>();
    std::vector<Ref<DisplayObject>> made;
    for (const char* name : {"a", "b", "c", "d"}) {
        made.push_back(createIn<Group>(*group));
        made.back()->name = name;
    }
    const auto order = [&] {
        std::string names;
        for (const auto& child : group->children()) names += child->name;
        return names;
    };
    const auto [a, b, c, d] = std::tie(made[0], made[1], made[2], made[3]);
    // The moves build on each other, so their order matters. An index counts without the moved
    // child: b leaves "bacd", and place 2 of "acd" gives "acbd". An index past the end means the
    // end, and a removed object can't be put back.
    const struct {
        std::function<void()> move;
        std::string order;
    } cases[] = {
        {[&] { group->insert(a); }, "bcda"},     {[&] { group->insert(1, a); }, "bacd"},
        {[&] { group->insert(2, b); }, "acbd"},  {[&] { group->insert(99, c); }, "abdc"},
        {[&] { group->sendToBack(c); }, "cabd"}, {[&] { group->bringToFront(a); }, "cbda"},
        {[&] { stage().insert(b); }, "cda"},     {[&] { group->insert(0, b); }, "bcda"},
        {[&] { d->removeSelf(); }, "bca"},       {[&] { group->insert(d); }, "bca"},
    };
    for (const auto& each : cases) {
        each.move();
        EXPECT_EQ(order(), each.order);
    }
    EXPECT_EQ(group->indexOf(c.get()), 1);
    EXPECT_EQ(group->indexOf(d.get()), -1);
    EXPECT_EQ(group->child("a"), a);
    // Either insertion would close a circle of parents.
    EXPECT_THROW(static_cast<Group&>(*a).insert(group), ProgramError);
    EXPECT_THROW(group->insert(group), ProgramError);
}

// Writes down when it goes.
class Witness : public Group {
  public:
    Witness(std::string label, std::string& log) : label_(std::move(label)), log_(log) {}

  protected:
    void onRemove() override { log_ += label_ + " "; }

  private:
    std::string label_;
    std::string& log_;
};

TEST_F(DisplayTreeTest, RemovalRunsOnceDeepestFirst) {
    const auto top = create<Witness>("top", log);
    const auto middle = createIn<Witness>(*top, "middle", log);
    const auto leaf = createIn<Witness>(*middle, "leaf", log);
    leaf->addRemovalHook([&] { log += "first-hook "; });
    const ListenerId dropped = leaf->addRemovalHook([&] { log += "never "; });
    // Hooks run from the newest to the oldest, so this one can still drop the "never" hook. The
    // calls to removeSelf() come in the middle of a removal and must not start it again.
    leaf->addRemovalHook([&] {
        log += "last-hook ";
        leaf->dropRemovalHook(dropped);
        leaf->removeSelf();
        top->removeSelf();
    });
    top->removeSelf();
    top->removeSelf();
    EXPECT_EQ(log, "last-hook first-hook leaf middle top ");
    EXPECT_TRUE(leaf->isRemoved());
    EXPECT_EQ(leaf->parent(), nullptr);
    EXPECT_FALSE(top->isOnDisplay());

    // A removed group takes no more children.
    top->insert(create<Group>());
    EXPECT_EQ(top->count(), 0);
}

TEST_F(DisplayTreeTest, HooksMayTurnTheTreeUpsideDown) {
    expectUnhandledErrors();
    const auto top = create<Witness>("top", log);
    const auto saved = createIn<Witness>(*top, "saved", log);
    const auto other = createIn<Witness>(*top, "other", log);
    const auto last = createIn<Witness>(*top, "last", log);
    // Children go from the last to the first, so this hook runs while the others are still in
    // place. "other" is removed from within it and is logged before "last"; "saved" has a new
    // parent and is spared; and the error does not stop the rest of the removal.
    last->addRemovalHook([&] {
        stage().insert(saved);  // taken to safety
        other->removeSelf();
        top->insert(create<Witness>("late", log));
        throw std::runtime_error("a hook that fails");
    });
    top->removeSelf();
    EXPECT_EQ(log, "other last top ");
    EXPECT_TRUE(saved->isOnDisplay());

    // Without a group the last holder's letting go is the end as well.
    Ref<Group> loose = new Witness("loose", log);
    createIn<Witness>(*loose, "inside", log);
    loose = nullptr;
    EXPECT_EQ(log, "other last top inside loose ");
}

TEST_F(DisplayTreeTest, RemovalTakesAllThatWouldCallTheObject) {
    const auto button = create<Rect>(100, 100, 50, 50);
    int calls = 0, moves = 0;
    button->addTouchListener([&calls, button](TouchEvent& event) {  // a circle, which removal breaks
        ++calls;
        // With the focus on the button its finger keeps reporting to it.
        touches().setFocus(*button, event.id);
        if (event.phase == TouchPhase::moved) button->removeSelf();
        return true;
    });
    // Given the button as owner, the frame listener goes when the button is removed.
    enterFrame().add([&](const FrameEvent&) { ++moves; }, button.get());
    transitions().add(button, {.time = 100, .x = 500.0, .onComplete = [button] { ADD_FAILURE(); }});
    enterFrame().emit({0});
    touches().press(1, {100, 100}, 0);
    touches().move(1, {110, 100}, 10);
    touches().move(1, {120, 100}, 20);
    touches().release(1, {120, 100}, 30);
    enterFrame().emit({0});
    transitions().tick(1000);
    // The press and the first move are heard. That move removes the button, so the second move,
    // the release, the later frame and the transition's end find nobody.
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(button->x, 100);
}

TEST_F(DisplayTreeTest, AListenerTakenAwayHearsThatItsFingersAreLost) {
    const auto button = create<Rect>(100, 100, 50, 50);
    std::string heard;
    const char owners[2] = {};
    // Only the addresses of the two characters matter, as names for the two listeners.
    for (const char& owner : owners)
        button->addTouchListener(
            [&](TouchEvent& event) {
                heard += event.phase == TouchPhase::cancelled ? "x" : "o";
                touches().setFocus(*button, event.id);
                return true;
            },
            {.owner = &owner});
    touches().press(1, {100, 100}, 0);
    touches().press(2, {100, 100}, 0);
    // Two fingers heard by two listeners make four signs. Taking one listener away cancels both of
    // its fingers, and taking the rest away cancels the other two.
    EXPECT_EQ(heard, "oooo");
    button->removeTouchListener(&owners[0]);
    EXPECT_EQ(heard, "ooooxx");
    removeAllEvent(*button);
    EXPECT_EQ(heard, "ooooxxxx");
}

TEST_F(DisplayTreeTest, ChangeParentKeepsThePictureInPlace) {
    struct Frame {
        double rotation, xScale, yScale;
    };
    const Frame frames[] = {{0, 1, 1}, {90, 2, 2}, {30, -1, 1}, {-200, -0.5, 0.5}, {90, 3, 1}};
    // Turned inside the stretched frame a card could not look the same elsewhere.
    const auto targets = std::span(frames).first(4);
    const auto place = [](DisplayObject& object, const Frame& frame) {
        object.rotation = frame.rotation;
        object.xScale = frame.xScale;
        object.yScale = frame.yScale;
    };
    for (const Frame& from : frames)
        for (const Frame& to : targets)
            for (const Frame& own : {Frame{0, 1, 1}, Frame{-90, -2, 2}}) {
                const auto old = create<Group>(10, 20), target = create<Group>(-50, 300);
                place(*old, from);
                place(*target, to);
                const auto card = createIn<Rect>(*old, 7, 8, 30, 20);
                place(*card, own);
                // Two corners are compared, as one alone would not show a wrong turn or a wrong
                // height.
                const Vec2 corner = card->localToContent({15, 10}), other = card->localToContent({15, -10});
                changeParent(card, *target);
                const std::string what = std::to_string(from.rotation) + " to " + std::to_string(to.rotation);
                expectNear(card->localToContent({15, 10}), corner, what);
                expectNear(card->localToContent({15, -10}), other, what);
            }

    const auto left = create<Group>(10, 20), right = create<Group>(1, 2);
    left->rotation = right->rotation = 33;
    const auto card = createIn<Rect>(*left, 7, 8, 30, 20);
    card->rotation = 370;
    // The last step, 99, is odd and ends in the left group. The angle has to be exactly 370 still,
    // neither brought down to 10 nor worn by a hundred conversions.
    for (int i = 0; i < 100; ++i) changeParent(card, i % 2 ? *left : *right);
    EXPECT_EQ(card->rotation, 370);
    EXPECT_EQ(card->xScale, 1);
    EXPECT_NEAR(card->x, 7, 1e-9);
}

TEST_F(DisplayTreeTest, GroupsAreCentredOnTheirContents) {
    const auto group = create<Group>(100, 100);
    group->xScale = group->yScale = 2;
    const auto box = createIn<Rect>(*group, 30, 40, 20, 20);
    const auto empty = createIn<Group>(*group, 1, 2);
    resetGroupCenter(*group);
    // The box lies at 100 + 2 * 30 and 100 + 2 * 40 on screen. The group moves there and the box
    // goes to 0, 0, so nothing seems to move; the empty group has no contents to centre and keeps
    // its place.
    expectNear({group->x, group->y}, {160, 180});
    expectNear({box->x, box->y}, {0, 0});
    expectNear({empty->x, empty->y}, {1, 2});
    box->x = 50;
    // Here the group stays and the box is pulled back to its middle, so the picture does move.
    centeringDisplayGroup(*group);
    expectNear({group->x, group->y}, {160, 180});
    expectNear({box->x, box->y}, {0, 0});
}

}  // namespace
}  // namespace ruxi
