// What the machines cost in processor time. Ticks draw nothing here.

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/capture.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/system/screen.h"
#include "measure.h"

using namespace ruxi;

namespace {

// Coming from an empty screen, so that nothing of the role is loaded.
double open(Engine& engine, const char* gameName) {
    gotoScene({"blank"});
    engine.advance(100);
    const double start = processorTime();
    gotoScene(scene_info::mini_game({.typeName = "face3", .gameName = gameName}));
    engine.tick();
    return processorTime() - start;
}

double openAndDraw(Engine& engine, const char* gameName) {
    const double opening = open(engine, gameName), start = processorTime();
    captureScreen(screen().bounds());
    return opening + processorTime() - start;
}

// Of the ticks from the start of a game until the machine slows down, or prints its card.
double slowestTick(Engine& engine, const char* gameName, const char* begin = "tap \"trigger\"") {
    open(engine, gameName);
    engine.advance(600);
    Play(engine).line(begin);
    double slowest = 0;
    for (int i = 0; i < 330; ++i) {
        const double start = processorTime(CLOCK_THREAD_CPUTIME_ID);
        engine.tick();
        const double time = processorTime(CLOCK_THREAD_CPUTIME_ID) - start;
        if (findShown("card")) break;
        slowest = std::max(slowest, time);
    }
    return slowest;
}

double medianOf(const std::function<double()>& measure) {
    std::vector<double> times(7);
    std::ranges::generate(times, measure);
    return median(times);
}

}  // namespace

int main() {
    Engine engine({.headless = true, .home = "/tmp/ruxi-machines-bench", .seed = 1});
    setUpApp({});
    enterScenes();
    scenes().enter("blank", [] { return Ref<Scene>(new Scene); });

    report("open the slot machine with four reels", medianOf([&] { return open(engine, "slot_machine"); }),
           150, "ms", "at most 1.00");
    report("the same with its first picture", medianOf([&] { return openAndDraw(engine, "slot_machine"); }),
           150, "ms");
    report("slowest tick of spinning reels", medianOf([&] { return slowestTick(engine, "slot_machine"); }), 2,
           "ms", "at most 1.00");
    report("slowest tick of the running light",
           medianOf([&] { return slowestTick(engine, "fruit_machine"); }), 2, "ms", "at most 1.00");

    const char* const launch = "drag \"stick\" 1388,1900 over 200ms";
    for (const auto& [game, begin] :
         {std::pair{"egg_machine", "tap \"trigger\""}, {"pinball", launch}, {"pinball2", launch}}) {
        const std::string name = game;
        report(("open " + name).c_str(), medianOf([&] { return open(engine, name.c_str()); }), 100, "ms",
               "at most 1.00");
        report(("slowest tick of " + name).c_str(),
               medianOf([&, begin = begin] { return slowestTick(engine, name.c_str(), begin); }), 2, "ms",
               "at most 1.00");
    }
}
