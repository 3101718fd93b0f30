// An afternoon of play: a course, every machine and a drive, again and again. Back at home the program
// needs little more memory than when it started, and no more than after the first round.

#include <fstream>

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/start.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::memory_bench {

namespace {

// At home, as a window would show it all the time.
double memoryAtHome(ShownStage& window) {
    for (int i = 0; i < 20; ++i) {
        engine().advance(100);
        window.paint();
    }
    return residentMegabytes();
}

// With a picture after each wait, so that the textures are really made.
void playFrom(ShownStage& window, const std::string& scene, const std::string& name) {
    Play play(engine());
    setVariable("itemsPageNo", 1);
    if (scenes().currentName() != scene) gotoScene({scene});
    std::ifstream lines(RUXI_SOURCE_DIR "/tests/app/" + name + "_test.play");
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with("shot")) play.line(line);
        if (line.starts_with("wait")) window.paint();
    }
}

void playRound(ShownStage& window) {
    for (const char* name :
         {"course", "vending_machine", "fruit_machine", "slot_machine", "egg_machine", "pinball"})
        playFrom(window, "home", name);
    playFrom(window, "draw", "race");
}

const Bench bench("memory", [](const Options& options) {
    Engine engine(options);
    enterScenes();
    if (!startProgram({}, "home")) throw ProgramError("the program does not start");
    systemEvents().emit(SystemEvent::applicationStart);
    ShownStage window;
    const double start = memoryAtHome(window);
    playRound(window);
    const double first = memoryAtHome(window), objects = RefCounted::liveObjects();
    for (int round = 0; round < 10; ++round) playRound(window);
    const double last = memoryAtHome(window);
    report("memory at home, after the first round / at the start", {first, start}, "MB", atMost(1.35));
    report("memory at home, after ten more rounds / at the start", {last, start}, "MB", atMost(1.35));
    report("memory at home, after ten more rounds / after the first", {last, first}, "MB", atMost(1.1));
    report("objects at home, after ten more rounds / after the first",
           {static_cast<double>(RefCounted::liveObjects()), objects}, "", atMost(1.02));
});

}  // namespace

}  // namespace ruxi::memory_bench
