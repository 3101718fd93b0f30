#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/saved_drawings.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/system/screen.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

namespace {

// A maximised window on a laptop: its title takes a strip of the display.
struct WideDisplayTest : testing::Test {
    std::optional<Engine> engine;

    WideDisplayTest() {
        const std::string home = testing::TempDir() + "ruxi-wide";
        std::filesystem::remove_all(home);
        engine.emplace(Options{.headless = true, .width = 1366, .height = 747, .home = home, .seed = 5});
        enterScenes();
        setUpApp({});
    }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0) << text;
    }
};

TEST_F(WideDisplayTest, TheCatalogueShowsTwoPicturesAPage) {
    gotoScene(scene_info::items());
    play(R"(
        wait 500ms
        # Between the pictures there is only paper.
        tap 768,900
        wait 500ms
        expect no "game1"
        # A slow swipe is as long as on an upright display.
        drag 1700,1000 1300,1000 over 1000ms
        wait 600ms
        tap "monster3"
        wait 500ms
    )");
    // The games lie beside their picture.
    EXPECT_LE(findShown("game1")->contentBounds().xMax, findShown("monster3")->contentBounds().xMin);
    play(R"(
        tap "close"
        wait 500ms
        tap "page 4"
        wait 800ms
    )");
    EXPECT_NEAR(findShown("zawu")->worldPlace().x, screen().CX, 1);
    play("tap \"page 1\"\nwait 800ms\ntap \"human\"\nwait 500ms\nexpect \"game1\"");
}

TEST_F(WideDisplayTest, TheTrayShowsWholeRowsAndAWideDrawingHangsInALyingFrame) {
    gotoScene(scene_info::tutorial_draw());
    play(R"(
        wait 2000ms
        tap "icon-2"
        wait 300ms
        tap "#e00031"
        tap "#eee9ea"
        drag -900,300 0,900 2400,300 over 400ms
        wait 5500ms
        tap "next"
        wait 1700ms
        tap "paster-3"
        wait 300ms
    )");
    // Pulled out sideways, and only then up.
    const Vec2 cat = findShown("cat")->worldPlace();
    const auto at = [&](double x, double y) { return std::to_string(x) + "," + std::to_string(y) + "\n"; };
    play("press \"cat\"\nmove " + at(cat.x + 100, cat.y) + "move " + at(cat.x + 200, cat.y) +
         "move 700,900\nrelease\nwait 400ms\ntap \"finish\"\nwait 500ms");
    const auto isLying = [](const char* name) {
        const Bounds frame = findShown(name)->contentBounds();
        return frame.width() > 1.2 * frame.height();
    };
    EXPECT_TRUE(isLying("draw_complete/card"));
    play("tap \"draw_complete/back\"\nwait 1500ms");
    const std::string dataDir = SavedDrawings().all().at(0).dataDir;
    EXPECT_EQ(loadDrawing(dataDir + "data.json")->info.attachments.size(), 1U);
    gotoScene(scene_info::gallery());
    play("wait 1500ms");
    EXPECT_TRUE(isLying("drawing 1"));
}

}  // namespace

}  // namespace ruxi
