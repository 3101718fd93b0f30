#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <sstream>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/scene/scenes.h"
#include "server/stand_in.h"
#include "services/start_services.h"

namespace ruxi {

// The program with its services, and a stand-in server that outlives its runs.
struct ServedApp : testing::Test {
    static constexpr const char* unasked = R"("store":"steam")";

    stand_in::Server server{testing::TempDir() + "server"};
    std::optional<Engine> engine;

    // "blank" is a screen with nothing on it; without a scene the start leads to "home".
    struct Run {
        std::string scene = "blank";
        std::string settings = unasked;
        std::string home = "first";
        bool hasServer = true;
        bool isSimulator = false;
    };
    virtual void enterOwnScenes() {}

    void start(const Run& run) {
        if (engine) systemEvents().emit(SystemEvent::applicationExit);
        engine.reset();
        const Options options{.headless = true,
                              .home = testing::TempDir() + run.home,
                              .scene = run.scene,
                              .settings = run.hasServer ? server.writeSettings(run.settings) : "",
                              .simulator = run.isSimulator};
        engine.emplace(options);
        scenes().enter("blank", [] { return Ref<Scene>(new Scene); });
        enterOwnScenes();
        ASSERT_TRUE(
            startProgram(options, scenes().isKnown("home") ? "home" : "blank", services::startServices()));
        systemEvents().emit(SystemEvent::applicationStart);
        engine->advance(1500);
    }

    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }

    // Until the server has had so many such requests.
    bool awaits(const std::string& pathPart, std::size_t count = 1) {
        return tickUntil(*engine, [&] { return server.received(pathPart).size() >= count; });
    }

    // Long enough in real time for a request that should not be made.
    void linger() {
        tickUntil(*engine, [ticks = 0]() mutable { return ++ticks > 10; });
    }

    void TearDown() override { setErrorListener(nullptr); }
};

}  // namespace ruxi
