/*
 * Presses, moves and lifts fingers by number in a headless engine and compares what listeners
 * wrote down with a literal string. A touch goes from the front object to the back until a
 * listener returns true; a focus binds the finger to one owner, which hears it wherever it goes.
 * The tests combine this with hidden, clipped and removed objects, blockers and repeated taps.
 * Objects are placed by their centre, and later ones lie in front.
 */
#include "engine/display/touches.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/app/engine.h"
#include "engine/display/container.h"
#include "engine/display/shape.h"

namespace ruxi {

namespace {

const char* word(TouchPhase phase) {
    constexpr const char* words[] = {"began", "moved", "ended", "cancelled"};
    // The words have to stand in the order of the TouchPhase values.
    return words[static_cast<int>(phase)];
}

struct TouchTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-touch"}};
    std::string heard;

    // Writes down what an object hears; takes the touch, and its focus, if asked to.
    void listen(const Ref<DisplayObject>& object, const std::string& name, bool takes, bool focuses = false,
                FocusStrength strength = FocusStrength::firm) {
        object->addTouchListener([=, this](TouchEvent& event) {
            // The mark "!" means that the event came through a focus. It is written before
            // setFocus() below, so a "began" that takes the focus appears without it.
            heard += name + " " + word(event.phase) + (event.isFocused ? "! " : " ");
            if (focuses && event.phase == TouchPhase::began)
                touches().setFocus(*event.target, event.id, strength);
            return takes;
        });
    }
    // Empties the record as well, so each expectation sees only what came after the last one.
    std::string take() { return std::exchange(heard, ""); }
};

TEST_F(TouchTest, PhasesGoFrontToBackUntilTaken) {
    const Ref<Group> group = create<Group>();
    const Ref<Rect> back = createIn<Rect>(*group, 100, 100, 200, 200);
    listen(back, "back", true);
    listen(createIn<Rect>(*group, 100, 100, 100, 100), "front", false);
    listen(group, "group", false);
    listen(create<Rect>(100, 100, 50, 50), "observer", false);
    // The observer and the front object decline, the back one takes the touch, and so the group
    // around them hears nothing.
    touches().press(1, {100, 100}, 0);
    EXPECT_EQ(take(), "observer began front began back began ");
    // Outside the front object, which ends at 150, but still on the back one.
    touches().move(1, {180, 100}, 0);
    EXPECT_EQ(take(), "back moved ");
    // Hits nothing and still counts among all touches, though not for the back object.
    touches().press(2, {900, 900}, 0);
    EXPECT_EQ(touches().getAllTouchCount(), 2);
    EXPECT_EQ(touches().getTargetTouchCount(*back), 1);
    // Without a focus a finger is heard only by what lies under it, so nobody learns of this end.
    touches().release(1, {500, 100}, 0);
    EXPECT_EQ(take(), "");
}

TEST_F(TouchTest, WhatIsOpenToTouches) {
    struct Case {
        const char* name;
        void (*change)(DisplayObject& object, Group& group);
        bool isTouched;
    };
    const Case cases[] = {
        {"plain", [](DisplayObject&, Group&) {}, true},
        {"hidden", [](DisplayObject& object, Group&) { object.isVisible = false; }, false},
        {"alpha 0", [](DisplayObject& object, Group&) { object.alpha = 0; }, false},
        {"hidden, but testable",
         [](DisplayObject& object, Group&) {
             object.isVisible = false;
             // Opens the object despite its own isVisible; the case below shows that a hidden
             // group still shuts it off.
             object.isHitTestable = true;
         },
         true},
        {"testable below a hidden group",
         [](DisplayObject& object, Group& group) {
             group.isVisible = false;
             object.isHitTestable = true;
         },
         false},
        {"transparent fill",
         [](DisplayObject& object, Group&) { dynamic_cast<Shape&>(object).fill = Fill::none(); }, true},
        {"no size", [](DisplayObject& object, Group&) { object.xScale = 0; }, false},
    };
    for (const Case& one : cases) {
        const Ref<Group> group = create<Group>(50, 50);
        // The box sits at the group's origin, so the press at (50, 50) meets its centre whatever
        // the rotation.
        group->rotation = 30;
        const Ref<Rect> box = createIn<Rect>(*group, 0, 0, 20, 20);
        listen(box, "box", true);
        one.change(*box, *group);
        touches().press(1, {50, 50}, 0);
        EXPECT_EQ(take(), one.isTouched ? "box began " : "") << one.name;
        touches().release(1, {50, 50}, 0);
        // Drops the "ended", so that the next case starts with an empty record.
        take();
        group->removeSelf();
    }
}

TEST_F(TouchTest, ContainersCutTouchesOff) {
    const Ref<Container> window = create<Container>(100, 100, 100, 100);
    // Reaches from -100 to 300 on the stage, while the container shows 50 to 150: x = 240 is on
    // the sticker but cut off.
    const Ref<Rect> sticker = createIn<Rect>(*window, 0, 0, 400, 20);
    listen(sticker, "sticker", true);
    touches().press(1, {240, 100}, 0);
    EXPECT_EQ(take(), "");
    sticker->touchableOutsideClip = true;
    touches().press(2, {240, 100}, 0);
    EXPECT_EQ(take(), "sticker began ");
}

TEST_F(TouchTest, TheOwnerHearsAllUntilTheEndAndThenLetsGo) {
    const Ref<Rect> button = create<Rect>(100, 100, 50, 50);
    listen(button, "button", true, true);
    listen(create<Rect>(500, 500, 50, 50), "other", true);
    touches().press(1, {100, 100}, 0);
    touches().press(2, {500, 500}, 0);
    // Now over the other object and soon with a hidden owner, yet the focus delivers to the button
    // until the end, after which it has no touches left.
    touches().move(1, {500, 500}, 0);
    button->isVisible = false;
    touches().release(1, {500, 500}, 0);
    EXPECT_EQ(take(), "button began other began button moved! button ended! ");
    EXPECT_TRUE(touches().touchesOf(*button).empty());
}

TEST_F(TouchTest, AListAdoptsTheTouchThatItsButtonLetGo) {
    const Ref<Rect> list = create<Rect>(300, 300, 600, 600);
    const Ref<Rect> cell = create<Rect>(300, 300, 100, 100);
    list->addTouchListener([&](TouchEvent& event) {
        heard += std::string("list ") + word(event.phase) + (event.isFocused ? "! " : " ");
        // False as long as the cell owns the finger. The line before has already written the
        // event, so the first one that the list hears has no mark.
        if (touches().canFocus(event.id, *list)) touches().setFocus(*list, event.id, FocusStrength::yielding);
        return true;
    });
    cell->addTouchListener([&](TouchEvent& event) {
        heard += std::string("cell ") + word(event.phase) + (event.isFocused ? "! " : " ");
        if (event.phase == TouchPhase::began) touches().setFocus(*cell, event.id, FocusStrength::yielding);
        // The move to 320 is 20 from the start and changes nothing; at 340 it is 40, and the cell
        // lets go. The move to 360 then reaches the list as a plain "moved", without a "began".
        if (event.phase == TouchPhase::moved && std::abs(event.y - event.yStart) > 30) {
            touches().unsetFocus(event.id);
            cell->isVisible = false;
        }
        return true;
    });
    touches().press(1, {300, 300}, 0);
    touches().move(1, {300, 320}, 0);
    touches().move(1, {300, 340}, 0);
    touches().move(1, {300, 360}, 0);
    // Below the list, which ends at 600: only its new focus still brings the touch there.
    touches().move(1, {300, 900}, 0);
    touches().release(1, {300, 900}, 0);
    EXPECT_EQ(take(), "cell began cell moved! cell moved! list moved list moved! list ended! ");
}

TEST_F(TouchTest, ABlockerInterruptsOnlyAYieldingFocusAndNoEndIsMissed) {
    for (const FocusStrength strength : {FocusStrength::yielding, FocusStrength::firm}) {
        const Ref<Rect> canvas = create<Rect>(300, 300, 600, 600);
        listen(canvas, "canvas", true, true, strength);
        touches().press(1, {300, 300}, 0);
        // Put in front after the press, so it gets between the finger and an owner that already
        // has the focus.
        const Ref<Rect> shield = create<Rect>(300, 300, 600, 600);
        shield->addTouchListener(
            [&](TouchEvent&) {
                heard += "shield ";
                return false;
            },
            {.isBlocker = true});
        touches().move(1, {310, 300}, 0);
        touches().release(1, {320, 300}, 0);
        // A yielding owner loses the events to the shield, although the shield takes none, but is
        // still told "cancelled" at last. A firm one keeps them, and the shield hears nothing.
        EXPECT_EQ(take(), strength == FocusStrength::yielding
                              ? "canvas began shield shield canvas cancelled! "
                              : "canvas began canvas moved! canvas ended! ");
        canvas->removeSelf();
        shield->removeSelf();
    }
}

TEST_F(TouchTest, ABlockerBehindTheOwnerTakesNothingFromIt) {
    const Ref<Group> popup = create<Group>();
    createIn<Rect>(*popup, 300, 300, 600, 600)
        ->addTouchListener([](TouchEvent&) { return true; }, {.isBlocker = true});
    // Lies in front of the blocker, and the strip one level deeper. The blocker must be compared
    // with the owner by drawing order across these levels, not just among siblings.
    const Ref<Group> card = createIn<Group>(*popup);
    listen(createIn<Rect>(*card, 300, 300, 100, 100), "strip", true, true, FocusStrength::yielding);
    touches().press(1, {300, 300}, 0);
    // Beside the strip and over the blocker.
    touches().move(1, {500, 300}, 0);
    touches().release(1, {500, 300}, 0);
    EXPECT_EQ(take(), "strip began strip moved! strip ended! ");
}

TEST_F(TouchTest, ATakenListenerHearsOfItsFingers) {
    const Ref<Rect> canvas = create<Rect>(300, 300, 600, 600);
    listen(canvas, "canvas", true, true);
    touches().press(1, {300, 300}, 0);
    touches().press(2, {400, 300}, 0);
    take();
    // The owner of two fingers hears one cancellation for each, at once and not with the next
    // event.
    canvas->removeListeners();
    EXPECT_EQ(take(), "canvas cancelled! canvas cancelled! ");
}

TEST_F(TouchTest, SilencedFingersStaySilentUntilLifted) {
    touches().press(1, {300, 300}, 0);
    // Applies to the finger that is down, even for objects made later. Lifting it ends this, so
    // the same number is heard again on its next press.
    touches().silence();
    listen(create<Rect>(300, 300, 600, 600), "new", true);
    touches().move(1, {310, 300}, 0);
    touches().release(1, {310, 300}, 0);
    EXPECT_EQ(take(), "");
    touches().press(1, {310, 300}, 0);
    EXPECT_EQ(take(), "new began ");
}

TEST_F(TouchTest, AFingerFromBesideTheScreenBeginsAtItsEdge) {
    std::vector<Vec2> places;
    // Covers the whole visible area, so a finger that isn't heard must be outside it.
    create<Rect>(768, 1024, 1536, 2048)->addTouchListener([&](TouchEvent& event) {
        heard += std::string(word(event.phase)) + " ";
        places.push_back({event.x, event.y});
        return true;
    });
    touches().press(1, {-300, 500}, 0);
    touches().move(1, {-100, 600}, 10);
    EXPECT_EQ(take(), "");
    touches().move(1, {100, 700}, 20);
    touches().release(1, {100, 700}, 30);
    EXPECT_EQ(take(), "began moved moved ended ");
    // The way from (-100, 600) to (100, 700) crosses x = 0 halfway, at y = 650. Both "began" and a
    // first "moved" are reported there, before the finger's real place.
    EXPECT_EQ(places, (std::vector<Vec2>{{0, 650}, {0, 650}, {100, 700}, {100, 700}}));
    touches().press(1, {-300, 500}, 0);
    touches().release(1, {-300, 500}, 0);
    EXPECT_EQ(take(), "");
}

TEST_F(TouchTest, QuickTapsAreCounted) {
    const Ref<Rect> box = create<Rect>(300, 300, 600, 600);
    box->tapped().add([&](const TapEvent& tap) { heard += std::to_string(tap.count); });
    // The first three follow each other quickly and count 1, 2, 3; the one at 1000 comes 550 ms
    // after the last release and starts again at 1.
    for (const double time : {0, 200, 400, 1000}) {
        touches().press(1, {300, 300}, time);
        touches().release(1, {302, 300}, time + 50);
    }
    touches().press(1, {300, 300}, 1100);
    // Having moved 100 away, this press is no tap although it is lifted where it began. Moving by
    // 2, as above, is still allowed.
    touches().move(1, {400, 300}, 1110);
    touches().release(1, {300, 300}, 1120);
    EXPECT_EQ(take(), "1231");
}

TEST_F(TouchTest, APressThatWasNotMeantForWhatLiesThereIsIgnored) {
    create<Rect>(300, 300, 600, 600)->addTouchListener([this](TouchEvent& event) {
        if (event.phase == TouchPhase::began) heard += std::to_string(static_cast<int>(event.time)) + " ";
        return true;
    });
    const auto tap = [](double time, Vec2 place = {300, 300}) {
        touches().press(1, place, time);
        touches().release(1, place, time + 10);
    };
    tap(100);
    // The tap at 200 follows soon in the same place and is dropped, while 300 is heard because it
    // is elsewhere. The one at 400 is heard too, as nothing is held back any more; after the
    // second call, 800 is late enough.
    touches().endDoubleTap();
    tap(200);
    tap(300, {500, 300});  // elsewhere at once
    tap(400, {500, 300});
    touches().endDoubleTap();
    tap(800, {500, 300});
    EXPECT_EQ(take(), "100 300 400 800 ");

    touches().holdBackPresses(500);
    // Too early by 1 ms. The press stays ignored even when the finger moves after the limit, or
    // "600 " would be heard.
    touches().press(1, {300, 300}, 499);
    touches().move(1, {310, 300}, 600);  // also when it stays down
    tap(500);
    EXPECT_EQ(take(), "500 ");
}

TEST_F(TouchTest, ListenersMayRemoveEverythingWhileTheyAreCalled) {
    const int before = RefCounted::liveObjects();
    const Ref<Group> group = create<Group>();
    for (int i = 0; i < 3; ++i)
        createIn<Rect>(*group, 100, 100, 50, 50)->addTouchListener([group](TouchEvent&) {
            group->removeSelf();
            return false;
        });
    touches().press(1, {100, 100}, 0);
    touches().release(1, {100, 100}, 0);
    EXPECT_TRUE(group->isRemoved());
    // The one more is the group, which this test still holds.
    EXPECT_LE(RefCounted::liveObjects(), before + 1);
}

}  // namespace

}  // namespace ruxi
