// Walks the table of developers' screens: a new row is tested by being there.
// With RUXI_SHOTS naming a folder, a shot of each screen is left in it.

#include "devtools/scenes.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/start.h"
#include "test_run.h"

namespace ruxi {

namespace {

// Starts the whole program on the list of developers' screens. The build server is cleared before
// the start event, so no test can talk to one that happens to run on the machine.
struct DeveloperTest : testing::Test {
    Engine engine{{.headless = true, .home = freshHome()}};
    Play play{engine};

    // Called while `engine` is being initialised, so the folder is emptied before the engine gets
    // it.
    static std::string freshHome() {
        const std::string home = testing::TempDir() + "ruxi-developer";
        std::filesystem::remove_all(home);
        return home;
    }
    void SetUp() override {
        enterScenes();
        devtools::enterDeveloperScenes();
        ASSERT_TRUE(startProgram({.scene = "developer"}, "home"));
        app().settings.buildServer.clear();  // a developer may have one running
        systemEvents().emit(SystemEvent::applicationStart);
        engine.advance(2000);
    }
    void open(const std::string& scene) {
        // An open question would lie over the next screen.
        if (findTouchable("alert-1")) play.line("tap \"alert-1\"");
        // Nothing is reloaded when the scene is already the current one, so this can also be
        // called just to get back to it.
        if (scenes().currentName() != scene) gotoScene({scene}, transition::forward());
        engine.advance(600);
    }
};

// The names of what listens to fingers.
void collectControls(const Group& group, std::set<std::string>& names) {
    for (const Ref<DisplayObject>& child : group.children()) {
        // A hidden group hides all that it holds, so its children are not searched. A visible one
        // without a name is not collected itself, but its children still are.
        if (!child->isVisible) continue;
        if (child->hasTouchListener() && !child->name.empty()) names.insert(child->name);
        if (const Ref<Group> inner = child.as<Group>()) collectControls(*inner, names);
    }
}

// These only write lines.
const std::set<std::string> emptyScenes = {"capture_levels", "class_static", "config_content", "node",
                                           "test_compress_data"};

bool isPlainPaper(const Pixels& shot) {
    // Each byte is compared with the same channel one pixel earlier. As this runs through all
    // pixels, equality means that the whole picture has the colour of its first pixel.
    for (std::size_t i = 4; i < shot.rgba.size(); ++i)
        if (shot.rgba[i] != shot.rgba[i - 4]) return false;
    return true;
}

struct EverySceneTest : DeveloperTest, testing::WithParamInterface<std::string> {
    void visit(const std::function<void()>& act) {
        // The same seed for both visits makes them draw the same random numbers, so that their
        // object counts can be compared.
        play.line("seed 1");
        open(GetParam());
        act();
        open("developer");
        // What the scene left behind gets a second to go before the objects are counted.
        engine.advance(1000);
        ASSERT_EQ(scenes().currentName(), "developer");
    }
    // The first visit makes what lasts for the whole run.
    void expectNothingLeftAfter(const std::function<void()>& act) {
        visit(act);
        // Counted back on the list, where both visits end, so the two numbers stand for the same
        // place.
        const int objects = RefCounted::liveObjects();
        visit(act);
        EXPECT_LE(RefCounted::liveObjects(), objects);
        EXPECT_FALSE(engine.isEnding());
    }
    void pressEverything() {
        // The names are gathered before the first tap, because a tap may change the tree. For the
        // same reason each is looked up again, and one that has gone is passed over. `back` is
        // left out because it leaves the scene.
        std::set<std::string> names;
        collectControls(*currentView(), names);
        for (const std::string& name : names) {
            if (name == "back" || !findTouchable(name)) continue;
            play.line("tap \"" + name + "\"");
            engine.advance(300);
            // Closes a question that the tap may have opened and returns if it led to another
            // scene.
            open(GetParam());
        }
        play.line("drag 300,700 800,1100 1200,800 over 400ms");
        engine.advance(1000);
    }
    void takeShot() {
        if (const char* folder = std::getenv("RUXI_SHOTS"))
            std::ofstream(std::filesystem::path(folder) / (GetParam() + ".png"))
                << *encodePng(engine.picture());
        // Without what the host adds to every screen.
        for (const char* own : {"back", "list", "console", "controls"})
            if (const Ref<DisplayObject> object = findShown(own)) object->isVisible = false;
        // This holds in both directions: a scene that shows nothing has to be listed above, and a
        // listed one that begins to show something fails.
        EXPECT_EQ(isPlainPaper(engine.picture()), emptyScenes.contains(GetParam()));
    }
};

TEST_P(EverySceneTest, AnswersEveryControlAndLeavesNothingBehind) {
    bool isFirst = true;
    expectNothingLeftAfter([&] {
        pressEverything();
        // Only the first visit is photographed, since a shot also hides the host's controls.
        if (std::exchange(isFirst, false)) takeShot();
    });
}

// The scene "tour", for example, is played from tests/devtools/tour_test.play.
std::filesystem::path playFileOf(const std::string& scene) {
    return sourceFile("tests/devtools/" + scene + "_test.play");
}

// A type of its own lets the same checks run with a shorter list of scenes.
struct PlayedSceneTest : EverySceneTest {};

TEST_P(PlayedSceneTest, PlaysItsFileAndLeavesNothingBehind) {
    expectNothingLeftAfter([&] {
        // Opened anew on each visit, as a stream read to its end would give the second one no
        // lines.
        std::ifstream lines(playFileOf(GetParam()));
        ASSERT_EQ(play.run(lines), 0);
    });
}

// A scene without a play file is left out of the played tests without an error; adding the file is
// enough to have it played.
std::vector<std::string> sceneNames(bool withPlayFileOnly) {
    std::vector<std::string> names;
    for (const devtools::DeveloperScene& scene : devtools::developerScenes())
        if (!withPlayFileOnly || std::filesystem::exists(playFileOf(scene.name))) names.push_back(scene.name);
    return names;
}

// GoogleTest allows only letters, digits and underscores in these names, so the scenes' names are
// bound to that too.
const auto byName = [](const testing::TestParamInfo<std::string>& info) { return info.param; };
INSTANTIATE_TEST_SUITE_P(, EverySceneTest, testing::ValuesIn(sceneNames(false)), byName);
INSTANTIATE_TEST_SUITE_P(, PlayedSceneTest, testing::ValuesIn(sceneNames(true)), byName);

TEST_F(DeveloperTest, OnlyTestModeLeadsFromHomeToTheListAndATrialLeadsBack) {
    open("home");
    // Test mode is still off here, so home must show neither of the two entries.
    EXPECT_FALSE(findShown("developer"));
    EXPECT_FALSE(findShown("gen_thumb"));

    app().config.testMode = true;
    open("developer");
    for (const char* line :
         {"tap \"back\"", "wait 1000ms", "tap \"gen_thumb\"", "wait 500ms", "expect text \"0 failed\"",
          "tap \"back\"", "wait 1000ms", "tap \"developer\"", "wait 500ms", "tap \"tour\"", "wait 500ms",
          "expect scene tour", "tap \"list\"", "wait 500ms", "expect scene developer", "expect no \"list\""})
        play.line(line);
}

}  // namespace

}  // namespace ruxi
