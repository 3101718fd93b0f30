// Reading level documents, building a road of them, and what a road costs while nothing drives on it.

#include <libxml/parser.h>

#include "engine/app/engine.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"
#include "engine/files/file.h"
#include "engine/physics/world.h"
#include "levels/documents/document_reader.h"
#include "levels/documents/loader_manager.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/media/sound_list.h"
#include "measure.h"

namespace ruxi::levels {

namespace {

constexpr double gameScale = 1.1;  // pixels for one unit, in a window 1536 wide

double middleTime(
    int rounds, const std::function<void()>& work, const std::function<void()>& between = [] {}) {
    std::vector<double> times;
    for (int i = 0; i < rounds; ++i) {
        const double begin = processorTime();
        work();
        times.push_back(processorTime() - begin);
        between();
    }
    return median(times);
}

void reading() {
    const std::string text = *readFile("assets/levels/road/level1.plhs", Folder::resource);
    const Pair times = takeTurns(
        101, [&] { readLevelDocument(text); },
        [&] {
            xmlFreeDoc(
                xmlReadMemory(text.data(), static_cast<int>(text.size()), "", nullptr, XML_PARSE_NONET));
        });
    report("a section to checked structs / libxml2", times.measured, times.against, "ms", "at most 1.50");
}

void loading() {
    Ref<LoaderManager> road;
    const auto load = [&] { placePieces(*(road = new LoaderManager), {"levelstart", "level1", "levelend"}); };
    report("three sections from files to bodies / 20 ms", middleTime(21, load, [&] { road->removeSelf(); }),
           20, "ms", "at most 1.00");
}

// With the onLoad orders, which build the roles.
void parsing() {
    SoundLoader.dynamicLoadSounds("car");
    std::vector<double> loads, parses;
    for (int round = 0; round < 21; ++round) {
        const Ref<LevelContext> ctx = new LevelContext;
        const Ref<LoaderManager> road = ctx->host->levelLoader = new LoaderManager;
        ctx->host->hasPhysics = true;
        const double begin = processorTime();
        placePieces(*road, {"level1", "level2", "level12"});
        const double loaded = processorTime();
        ctx->parser().parseAndRegister(road->allSprites());
        parses.push_back(processorTime() - loaded);
        loads.push_back(loaded - begin);
        ctx->removeSelf();
        road->removeSelf();
    }
    report("parsing the triggers of three sections / loading them", median(parses), median(loads), "ms",
           "at most 0.50");
}

// The engine paints only what meets the screen.
double mostDrawCallsOnScreen(double roadLength, double scale) {
    constexpr double width = 1536 / gameScale, height = 2048 / gameScale;
    std::size_t most = 0;
    for (double left = 0; left < roadLength; left += width / 4) {
        DrawList list;
        Painter painter(list, Transform::place(0, 0, 0, scale, scale));
        painter.pushClip({left, 0, left + width, height});
        stage().paint(painter);
        painter.popClip();
        most = std::max(most, list.batches.size());
    }
    return most;
}

void resting() {
    std::vector<std::string> names;
    for (int number = 1; number <= 12; ++number) names.push_back("level" + std::to_string(number));
    const Ref<LoaderManager> road = new LoaderManager;
    const double length = placePieces(*road, names);
    engine().advance(60000);
    DrawList list;
    const auto paint = [&](double scale) {
        list.clear();
        Painter painter(list, Transform::place(0, 0, 0, scale, scale));
        stage().paint(painter);
    };
    const double time = middleTime(301, [&] {
        engine().tick();
        paint(gameScale);
    });
    report("tick and draw list of twelve sections / 1 ms", time, 1, "ms", "at most 1.00");
    report("its draw calls / runs of sprites from one sheet", list.batches.size(), 1, "", "at most 1.00");
    // What is shown at less than half its size is drawn from a texture of its own, to be smooth.
    paint(gameScale / 2);
    report("the same at half the size", list.batches.size(), 1, "");
    report("the most for one screen of it", mostDrawCallsOnScreen(length, gameScale / 2), 1, "");
    road->removeSelf();
}

}  // namespace

}  // namespace ruxi::levels

int main() {
    const ruxi::Engine engine({.headless = true, .home = "/tmp/ruxi-bench"});
    ruxi::physics::start();
    ruxi::levels::setLevelPath("assets/levels/road");
    ruxi::levels::reading();
    ruxi::levels::loading();
    ruxi::levels::parsing();
    ruxi::levels::resting();
}
