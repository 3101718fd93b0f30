/*
 * Plays a written script on each trial screen listed at the end and checks that a repeated visit
 * leaves no more live objects than the first. The parameter serves twice, as the scene's name and
 * as the start of the script's file name.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "devtools/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/scene/scenes.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/start.h"
#include "test_run.h"

using namespace ruxi;

namespace {

struct TrialTest : testing::TestWithParam<std::string> {};

TEST_P(TrialTest, TheTrialScreenAnswersAndLeavesNothingBehind) {
    Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-trial"});
    devtools::enterDeveloperScenes();
    ASSERT_TRUE(startProgram({}, "tour"));
    systemEvents().emit(SystemEvent::applicationStart);
    engine.advance(2000);
    int objects = 0;
    // The first visit makes what lasts for the whole run.
    for (const bool isFirst : {true, false}) {
        gotoScene({GetParam()}, transition::forward());
        engine.advance(400);
        std::ifstream lines(sourceFile("tests/devtools/" + GetParam() + "_test.play"));
        ASSERT_TRUE(lines);
        ASSERT_EQ(Play(engine).run(lines), 0);
        // A script may have gone back to the tour by itself. The count is comparable only when
        // both visits end on the same scene.
        if (scenes().currentName() != "tour") gotoScene({"tour"}, transition::back());
        engine.advance(1000);
        if (isFirst) objects = RefCounted::liveObjects();
    }
    EXPECT_EQ(RefCounted::liveObjects(), objects);
}

INSTANTIATE_TEST_SUITE_P(, TrialTest, testing::Values("widgets", "touch", "physics", "levels"));

}  // namespace
