#include <gtest/gtest.h>

#include <sstream>

#include "app/car/document/screen_params.h"
#include "app/courses/tutorial_draw_params.h"
#include "app/scenes.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"

namespace ruxi {

namespace {

TEST(WayOutTest, AsksOnlyWhereWorkWouldBeLost) {
    Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-way-out"});
    enterScenes();
    setUpApp({});
    const auto play = [&](const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(engine).run(lines), 0) << text;
    };
    const struct {
        SceneDescription screen;
        std::string arrow, work;
    } cases[] = {
        {scene_info::tutorial_draw({.character = wholeCharacters("animal")[0]}), "back",
         "tap \"next_step\"\nwait 3000ms\ndrag 500,800 900,1000 over 200ms\n"},
        {scene_info::draw(), "back1", "drag 500,1000 900,1200 over 200ms\n"},
        {scene_info::morphing({.roleName = "human"}), "back",
         "tap \"tabs/head\"\ndrag \"head@2\" 700,1500 768,500 over 400ms\n"},
    };
    for (const auto& [screen, arrow, work] : cases) {
        SCOPED_TRACE(screen.name);
        const auto isLeft = [&] { return scenes().currentName() != screen.name; };
        const std::string tapArrow = "tap \"" + arrow + "\"\nwait 600ms\n";
        const std::string leave = "wait 2000ms\ntap \"drop\"\nwait 800ms\n" + tapArrow;
        gotoScene(screen);
        play(leave + "expect no \"alert\"\nwait 2000ms");
        EXPECT_TRUE(isLeft());

        gotoScene(screen);
        play("wait 2000ms\n" + work + leave + "tap \"alert-1\"\nwait 2000ms");
        ASSERT_FALSE(isLeft());
        EXPECT_TRUE(scenes().current().as<MyScene>()->holdsUnsavedWork());
        play(tapArrow + "tap 100,1900\nexpect no \"alert\"");  // beside it, as small hands do
        EXPECT_FALSE(isLeft());
        play(tapArrow + "tap \"alert-2\"\nwait 2000ms");
        EXPECT_TRUE(isLeft());

        gotoScene(screen);
        play("wait 2000ms\n" + work + leave + "expect \"alert\"");
        gotoScene(scene_info::home());  // as a friend may cause it
        play("wait 500ms\nexpect no \"alert\"");
    }

    // What the child has put together goes with the lesson, also before its first line.
    gotoScene(cases[2].screen);
    play("wait 2000ms\n" + cases[2].work + "tap \"finish\"\nwait 3000ms\nexpect scene tutorial_draw");
    EXPECT_TRUE(scenes().current().as<MyScene>()->isBusy());  // an invitation would throw it away
    play("tap \"drop\"\nwait 800ms\ntap \"back\"\nwait 600ms\nexpect \"alert\"");
}

}  // namespace

}  // namespace ruxi
