/*
 * Starts the whole program without a window and checks what is on the screen, on the disk and in
 * the error reports afterwards. The fixture's start() registers a home scene that fails on
 * purpose, calls startProgram with replaceable services, emits the start event and lets three
 * seconds pass. Tests change the services or the files before that call. Those about settings and
 * keys call startProgram or setUpApp directly, because there the start itself is expected to fail.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/base/start_failure.h"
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
#include "lib/storage/deferred_deletions.h"
#include "lib/system/layers.h"
#include "test_run.h"

namespace ruxi {

namespace {

// Fails in every frame, and goes on.
struct Faulty : MyScene {
    void onCreate() override {
        timerMgr.setInterval(20, [] { throw ProgramError("a fault on purpose"); });
        // The counter runs beside the failing timer and shows that the other timers go on after an
        // error.
        timerMgr.setInterval(20, [this] { ++beats; });
        timerMgr.setTimeout(100, [] { destroyLogo([] {}); });
    }
    int beats = 0;
};

struct FirstScreenTest : testing::Test {
    // Must stay above the engine, which takes this path when it is constructed.
    const std::string home = testing::TempDir() + "ruxi-first";
    Engine engine{{.headless = true, .home = home}};
    std::vector<ErrorReport> reports;
    StartServices services{.reportError = [this](const ErrorReport& report) {
        reports.push_back(report);
        // A report that fails must not lead to a further report or stop the program.
        throw ProgramError("and the report fails too");
    }};

    void start(const Options& options = {}) {
        // startProgram is given just the name, so the scene has to be registered under it first.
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
    // The timer throws every 20 ms, up to 150 times in three seconds, and still there is one
    // report. More than 100 beats show that the scene kept running.
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].content.starts_with("a fault on purpose"));
    EXPECT_TRUE(reports[0].detail.starts_with("SceneName: home\nGlobal errorMsg:"));
    EXPECT_GT(scenes().current().as<Faulty>()->beats, 100);
}

TEST_F(FirstScreenTest, NothingOpensBeforeAgreementNorOverAGameFromAnotherDevice) {
    std::function<void()> agree;
    // Keeps the continuation and does not call it, so the start hangs at the question until the
    // test agrees.
    services.askAgreement = [&](std::function<void()> then) { agree = std::move(then); };
    // By returning true this takes over the start: the background appears after the agreement, but
    // the home scene is not entered.
    services.onContinue = [] { return true; };
    start();
    ASSERT_TRUE(agree);
    EXPECT_FALSE(defaultBackground().fill.picture);
    agree();
    engine.advance(1000);
    EXPECT_TRUE(defaultBackground().fill.picture);
    EXPECT_EQ(scenes().currentName(), "");
}

TEST_F(FirstScreenTest, AnErrorOfTheStartIsReportedOnlyAfterAgreement) {
    std::function<void()> agree;
    services.askAgreement = [&](std::function<void()> then) { agree = std::move(then); };
    services.reportError = [this](const ErrorReport& report) { reports.push_back(report); };
    expectUnhandledErrors();
    writeFile("game_data", "{");
    // A start as monitor opens no scene, so Faulty adds no errors and the damaged file is the one
    // thing to report.
    start({.monitor = true});
    EXPECT_TRUE(reports.empty());
    agree();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].content.starts_with("damaged file game_data"));
    EXPECT_TRUE(reports[0].detail.starts_with("SceneName: main\nGlobal errorMsg:game_data"));
}

TEST_F(FirstScreenTest, SettingsThatCannotBeReadStopTheStartAndChangeNothing) {
    namespace fs = std::filesystem;
    // Points the user's settings into the test folder, so that the real ones are neither read nor
    // changed.
    setenv("XDG_CONFIG_HOME", (home + "/config").c_str(), 1);
    const std::string path = userSettingsPath();
    fs::create_directories(fs::path(path).parent_path());
    std::ofstream(path) << R"({"savedDataKey": "secret"})";
    ASSERT_TRUE(setUpApp({}));
    ASSERT_TRUE(Data.save("game_data", {{"level", 3}}));

    // The text is captured by value because the parameter is gone when the returned function runs.
    // The path lives on in the test and is taken by reference.
    const auto holding = [&](const char* text) { return [&, text] { std::ofstream(path) << text; }; };
    // Each case spoils the settings in its own way and names the end of the message. In the second
    // the object closes at column 15, so the comma at 16 is the first thing too much. The last is
    // a link without a target, which must not pass for having no settings.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {holding("{\n\"savedDataKey\": \"secret\",\n}"), "line 3, column 1"},
        {holding(R"({"debug": true}, "savedDataKey": "secret"})"), "line 1, column 16"},
        {holding(R"({"savedDataKey": ["secret"]})"), "savedDataKey is of the wrong kind"},
        {[&] { fs::create_directory(path); }, "not a plain file"},
        {[&] { mkfifo(path.c_str(), 0600); }, "not a plain file"},
        {[&] { fs::create_symlink("unplugged", path); }, "No such file or directory"},
    };
    for (const auto& [spoil, cause] : cases) {
        // Removes whatever the last case left, be it file, empty folder, pipe or the link itself.
        fs::remove(path);
        spoil();
        // The failure text grows with every failed start, so just the part added by this case is
        // examined.
        const std::size_t before = startFailure().size();
        EXPECT_FALSE(startProgram({}, "home"));
        const std::string said = startFailure().substr(before);
        EXPECT_TRUE(said.find(path) != said.npos && said.ends_with(cause)) << said;
        EXPECT_EQ(listFolder("")->size(), 2u) << cause;
        EXPECT_TRUE(fileExists("game_data_c"));
    }
    // The environment belongs to the process and would otherwise reach later tests.
    unsetenv("XDG_CONFIG_HOME");
}

TEST_F(FirstScreenTest, AMisspeltKeyStopsTheStartUntilItsCheckFileIsGone) {
    const auto setUpWith = [path = home + "/settings.json"](const char* text) {
        std::ofstream(path) << text;
        return setUpApp({.settings = path});
    };
    ASSERT_TRUE(setUpWith(R"({"savedDataKey": "secret"})"));
    ASSERT_TRUE(Data.save("game_data", {{"level", 3}}));
    const auto files = listFolder("");
    // The first has the wrong value, the second the wrong name, which amounts to giving no key.
    // Both must stop the start before any file changes.
    for (const char* typo : {R"({"savedDataKey": "sekret"})", R"({"savedDatakey": "secret"})"}) {
        EXPECT_FALSE(setUpWith(typo));
        EXPECT_TRUE(startFailure().ends_with(*fullPath("saved-data.check")));
        EXPECT_EQ(listFolder(""), files) << typo;
    }
    // A damaged check file must not lock out the right key: the set-up succeeds and level 3 is
    // still there.
    writeFile("saved-data.check", readFile("saved-data.check")->append("damage"));
    ASSERT_TRUE(setUpWith(R"({"savedDataKey": "secret"})"));
    EXPECT_EQ(app().config.game.data["level"], 3);

    expectUnhandledErrors();  // game_data is set aside
    // Without the check file there is nothing to hold the new key against, so it is accepted.
    deleteFile("saved-data.check");
    EXPECT_TRUE(setUpWith(R"({"savedDataKey": "new"})"));
}

TEST_F(FirstScreenTest, TheBigScreenWaitsForAnotherDevice) {
    start({.monitor = true});
    EXPECT_EQ(scenes().currentName(), "");
    EXPECT_FALSE(findShown("logo"));
}

TEST_F(FirstScreenTest, TheBackKeyAsksBeforeItEndsTheProgram) {
    expectUnhandledErrors();
    start();
    Play(engine).line("key back");
    Play(engine).line("key back");  // dismisses the question, and does not ask again
    engine.advance(500);
    EXPECT_FALSE(findShown("alert-1"));
    Play(engine).line("key back");
    // Gives the question time to open before its button is tapped.
    engine.advance(600);
    Play(engine).line("tap \"alert-1\"");
    EXPECT_FALSE(engine.isEnding());
    Play(engine).line("key back");
    engine.advance(600);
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
    // The link lies inside data but leads out of it, so a path through it reaches a folder that is
    // not the program's own.
    std::filesystem::create_directory_symlink(outside, *fullPath("data/link"));

    // Just "data/old" names an existing folder strictly inside data. Many of the others are
    // spellings of data itself or of a folder above it, and deleting one of them would take all
    // drawings along. The number and the null are no paths at all.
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

    // While the program runs a deletion is put off, and the exit event carries it out without
    // waiting for the next start.
    ASSERT_TRUE(deferDeletion("data/two"));
    systemEvents().emit(SystemEvent::applicationExit);
    EXPECT_FALSE(fileExists("data/two"));
}

}  // namespace

}  // namespace ruxi
