#include <gtest/gtest.h>

#include <filesystem>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/input/keys.h"
#include "lib/config/app.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "lib/storage/data_manager.h"
#include "lib/system/layers.h"
#include "test_run.h"

using namespace ruxi;

namespace {

// Fails in every frame, and goes on.
struct Faulty : MyScene {
    void onCreate() override {
        timerMgr.setInterval(20, [] { throw ProgramError("a fault on purpose"); });
        timerMgr.setInterval(20, [this] { ++beats; });
        timerMgr.setTimeout(100, [] { destroyLogo([] {}); });
    }
    int beats = 0;
};

struct FirstScreenTest : testing::Test {
    const std::string home = testing::TempDir() + "ruxi-first";
    Engine engine{{.headless = true, .home = home}};
    std::vector<ErrorReport> reports;
    StartServices services{.reportError = [this](const ErrorReport& report) {
        reports.push_back(report);
        throw ProgramError("and the report fails too");
    }};

    void start(const Options& options = {}) {
        scenes().enter("home", [] { return Ref<Scene>(new Faulty); });
        ASSERT_TRUE(startProgram(options, "home", services));
        systemEvents().emit(SystemEvent::applicationStart);
        engine.advance(3000);
    }
};

TEST_F(FirstScreenTest, AnErrorInEveryFrameIsReportedOnce) {
    expectUnhandledErrors();
    start();
    EXPECT_EQ(scenes().currentName(), "home");
    EXPECT_FALSE(findShown("logo"));
    EXPECT_TRUE(defaultBackground().fill.picture);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].content.starts_with("a fault on purpose"));
    EXPECT_TRUE(reports[0].detail.starts_with("SceneName: home\nGlobal errorMsg:"));
    EXPECT_GT(scenes().current().as<Faulty>()->beats, 100);
}

TEST_F(FirstScreenTest, NothingOpensBeforeAgreementNorOverAGameFromAnotherDevice) {
    std::function<void()> agree;
    services.askAgreement = [&](std::function<void()> then) { agree = std::move(then); };
    services.onContinue = [] { return true; };
    start();
    ASSERT_TRUE(agree);
    EXPECT_FALSE(defaultBackground().fill.picture);
    agree();
    engine.advance(1000);
    EXPECT_TRUE(defaultBackground().fill.picture);
    EXPECT_EQ(scenes().currentName(), "");
}

TEST_F(FirstScreenTest, TheBigScreenWaitsForAnotherDevice) {
    start({.monitor = true});
    EXPECT_EQ(scenes().currentName(), "");
    EXPECT_FALSE(findShown("logo"));
}

TEST_F(FirstScreenTest, TheBackKeyAsksBeforeItEndsTheProgram) {
    expectUnhandledErrors();
    start();
    EXPECT_FALSE(sendKey({.keyName = "back", .isDown = false}));
    app().pf.isAndroid = true;
    Play(engine).line("key back");
    Play(engine).line("tap \"alert-1\"");
    EXPECT_FALSE(engine.isEnding());
    Play(engine).line("key back");
    Play(engine).line("tap \"alert-2\"");
    EXPECT_TRUE(engine.isEnding());
}

TEST_F(FirstScreenTest, OnlyWhatAChildThrewAwayIsDeleted) {
    expectUnhandledErrors();
    ASSERT_TRUE(setUpApp({}));
    for (const char* folder : {"data/old", "data/one", "data/two"}) {
        makeFolder(folder);
        writeFile(std::string(folder) + "/draw.pack", "strokes");
    }
    const std::string outside = home + "-outside";
    std::filesystem::create_directories(outside + "/photos");
    std::filesystem::create_directory_symlink(outside, *fullPath("data/link"));

    const Json listed = {"data/old", "data/gone",
                         "",         "/",
                         ".",        "data",
                         "data/.",   "data//",
                         "./data",   "data/../data",
                         home,       3,
                         nullptr,    "data/link/photos"};
    ASSERT_TRUE(Data.save("delete.data", listed));
    start();
    EXPECT_FALSE(fileExists("data/old"));
    EXPECT_TRUE(fileExists("data/one/draw.pack") && fileExists("data/two/draw.pack"));
    EXPECT_TRUE(std::filesystem::exists(outside + "/photos"));
    // What could not be deleted is tried again.
    EXPECT_EQ(Data.loadJson("delete.data"), Json({"data/link/photos"}));
}

}  // namespace
