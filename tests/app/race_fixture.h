#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "app/car/race/game.h"
#include "app/car/scene_game/scene_game.h"
#include "app/saved_cars.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"

namespace ruxi::car {

struct RaceTest : testing::Test {
    static std::string emptyHome() {
        const std::string home = testing::TempDir() + "ruxi-race";
        std::filesystem::remove_all(home);
        return home;
    }
    Engine engine;

    explicit RaceTest(int width = 768, int height = 1024)
        : engine({.headless = true, .width = width, .height = height, .home = emptyHome(), .seed = 1}) {
        enterScenes();
        setUpApp({});
    }
    void play(std::initializer_list<std::string> lines) {
        for (const std::string& line : lines) Play(engine).line(line);
    }
    void tap(const std::string& name) { play({"tap \"" + name + "\"", "wait 1000ms"}); }
    void open(const SceneDescription& scene) {
        gotoScene(scene_info::home());
        engine.tick();
        gotoScene(scene);
        engine.advance(2500);
    }
    void drive(const OpenedCar& car = lowCar(), const std::string& levelId = "1") {
        open(scene_info::game({.dataPath = saveCar(car), .levelInfo = {levelId}}));
    }
    void pause() {
        tap("drop");
        tap("pauseButton");
    }
    bool advanceUntil(const std::function<bool()>& condition, double limit = 60000) {
        for (double time = 0; time < limit && !condition(); time += 100) engine.advance(100);
        return condition();
    }
    bool reachFinish() {
        play({"press \"right\""});
        const bool isThere = advanceUntil([] { return findTouchable("refresh") != nullptr; });
        play({"release"});
        return isThere;
    }
    static RaceGame& game() { return *scenes().current().as<SceneGame>()->game(); }
    static DisplayObject& chassis() { return *game().car().getChassis(); }
    static int countShown(const std::string& name) {
        return std::ranges::count(currentView()->children(), name, [](auto& child) { return child->name; });
    }
};

}  // namespace ruxi::car
