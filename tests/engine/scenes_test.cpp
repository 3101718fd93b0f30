/*
 * Enters small scenes by name and switches between them in a headless engine. One test disturbs
 * the changes while they run, the other resizes the window between them; both then look at the
 * state that the next change finds.
 */
#include "engine/scene/scenes.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"

namespace ruxi {

namespace {

struct Page : Scene {};

TEST(Scenes, AChangeEndsWhateverBecomesOfItsViews) {
    Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-scenes"});
    for (const char* name : {"one", "two", "three"})
        scenes().enter(name, [] { return Ref<Scene>(new Page); });
    scenes().enter("broken", []() -> Ref<Scene> { throw ProgramError("no such page"); });
    scenes().gotoScene("one");
    // A factory that throws must leave the scene before it current.
    EXPECT_THROW(scenes().gotoScene("broken"), ProgramError);
    EXPECT_EQ(scenes().currentName(), "one");

    scenes().gotoScene("two", {.effect = SceneEffect::fade});
    engine.advance(100);
    // The fade loses its transitions after 100 ms, yet the change has to end, so that the next one
    // can start.
    transitions().cancel(&scenes().current()->view());
    engine.advance(500);
    scenes().gotoScene("three", {.effect = SceneEffect::fromLeft});
    EXPECT_EQ(scenes().currentName(), "three");
    scenes().current()->view().removeSelf();
    engine.advance(500);
    EXPECT_EQ(scenes().stage().count(), 0);

    // A press that reaches the unhandled listeners shows that no finished change still holds
    // touches back.
    int heard = 0;
    touches().unhandled().add([&](TouchEvent&) { return ++heard > 0; });
    touches().press(1, {10, 10}, 0);
    EXPECT_EQ(heard, 1);
}

TEST(Scenes, AScreenIsLaidOutForTheWindowAsItIsThen) {
    Engine engine(
        {.headless = true, .width = 768, .height = 1024, .home = testing::TempDir() + "ruxi-scenes"});
    for (const char* name : {"before", "after", "told"})
        scenes().enter(name, [] { return Ref<Scene>(new Page); });
    scenes().gotoScene("before");
    const Viewport upright = viewport();
    EXPECT_EQ(upright.visibleWidth, 1536);

    // A new window size counts from the next change of scene on. 2048 units then span the height
    // of 768, so the width is 2048 * 1366 / 768, about 3643.
    detail::setWindowViewport(Viewport::forWindow(1366, 768));
    EXPECT_EQ(viewport().visibleWidth, 1536) << "the screen that is shown keeps its layout";
    scenes().gotoScene("after");
    EXPECT_NEAR(viewport().visibleWidth, 2048 * 1366 / 768.0, 1e-6) << "all of a laptop's display";
    // A viewport given with the change goes before the window's own.
    scenes().gotoScene("told", {.viewport = upright});
    EXPECT_EQ(viewport().visibleWidth, 1536) << "another device was told of it";
}

}  // namespace

}  // namespace ruxi
