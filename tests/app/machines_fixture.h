#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "app/scenes.h"
#include "app/ui/scene_mini_game/machine.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/time/clock.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/start.h"

namespace ruxi::mini_game {

// The program from its start, in folders of its own, and a short way to a machine.
struct MachinesTest : testing::Test {
    explicit MachinesTest(int width = 768, int height = 1024)
        : engine({.headless = true, .width = width, .height = height, .home = freshHome(), .seed = 3}) {
        enterScenes();
        EXPECT_TRUE(startProgram({}, "home"));
        systemEvents().emit(SystemEvent::applicationStart);
        engine.advance(1500);
    }

    static std::string freshHome() {
        const std::filesystem::path home = std::filesystem::path(testing::TempDir()) / "ruxi-machines";
        std::filesystem::remove_all(home);
        return home;
    }

    // Also while another machine is shown.
    Ref<Machine> open(const std::string& gameName, const std::string& typeName = "animal") {
        gotoScene(scene_info::empty(scene_info::mini_game({.typeName = typeName, .gameName = gameName})));
        engine.advance(2000);
        return findShown(gameName).as<Machine>();
    }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(engine).run(lines), 0);
    }
    // Lets the engine's time pass until the condition holds. Returns whether it did.
    bool advanceUntil(const std::function<bool()>& condition, double mostTime = 60000) {
        for (const double end = engineTime() + mostTime; engineTime() < end; engine.tick())
            if (condition()) return true;
        return false;
    }
    bool advanceToResult() {
        return advanceUntil([] { return findShown("btn_next") && findTouchable("btn_next"); }, 120000);
    }

    Engine engine;
};

}  // namespace ruxi::mini_game
