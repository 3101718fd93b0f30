// Reading level documents, building a road of them, and what a road costs while nothing drives on it.

#include <libxml/parser.h>

#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "engine/physics/world.h"
#include "levels/documents/document_reader.h"
#include "levels/documents/loader_manager.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/media/sound_list.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::levels_bench {

namespace {

using namespace levels;

void reading() {
    // Read once and outside of the timing, so both sides work on the same text in memory.
    const std::string text = *readFile("assets/levels/road/level1.plhs", Folder::resource);
    const auto parse = [&] {
        // The tree is freed within the timed work, so its whole life counts. xmlFreeDoc accepts
        // null, which xmlReadMemory returns for text that it cannot parse, and XML_PARSE_NONET
        // forbids fetching over the network.
        xmlFreeDoc(xmlReadMemory(text.data(), static_cast<int>(text.size()), "", nullptr, XML_PARSE_NONET));
    };
    report("a section to checked structs / libxml2 parsing it",
           takeTurns(
               101, cost, [&] { readLevelDocument(text); }, parse),
           "ms", atMost(1.5));
}

// With the first picture.
void loading() {
    std::vector<double> times;
    ShownStage window;
    for (int round = 0; round < 21; ++round) {
        Ref<LoaderManager> road;
        times.push_back(cost([&] {
            // The loader is made inside the timed work, so its construction counts too. The
            // reference is declared outside, because the road is removed after the timing.
            placePieces(*(road = new LoaderManager), {"levelstart", "level1", "levelend"});
            window.paint();
        }));
        road->removeSelf();
        // Paints the empty stage, so that the next round's time does not contain the disappearance
        // of this road.
        window.paint();
    }
    report("three sections from files to bodies and a picture, sheets cached", median(times), "ms",
           atMost(20));
}

// With the onLoad orders, which build the roles.
void parsing() {
    // Done once beforehand, so that loading these sounds does not count as parsing in the first
    // round.
    SoundLoader.dynamicLoadSounds("car");
    std::vector<double> loads, parses;
    for (int round = 0; round < 21; ++round) {
        const Ref<LevelContext> ctx = new LevelContext;
        // The context's host and the local reference share one loader, so the orders that are
        // parsed below can reach the road through the host.
        const Ref<LoaderManager> road = ctx->host->levelLoader = new LoaderManager;
        ctx->host->hasPhysics = true;
        // Loading must come first, since the parser works on the sprites that it has placed.
        loads.push_back(cost([&] { placePieces(*road, {"level1", "level2", "level12"}); }));
        parses.push_back(cost([&] { ctx->parser().parseAndRegister(road->allSprites()); }));
        ctx->removeSelf();
        road->removeSelf();
    }
    report("parsing the triggers of three sections / loading them", {median(parses), median(loads)}, "ms",
           atMost(1));
}

// All twelve sections pass the screen, as large as the race shows them.
void resting(Engine& engine) {
    constexpr double gameScale = 1.1;
    std::vector<std::string> names;
    for (int number = 1; number <= 12; ++number) names.push_back("level" + std::to_string(number));
    const Ref<LoaderManager> road = new LoaderManager;
    // The layer is scaled but its own x is not, so the length of the road is multiplied by the
    // same factor to tell how far the layer must move.
    const double length = placePieces(*road, names) * gameScale;
    road->layer->scale(gameScale, gameScale);
    // Gives the bodies time to settle, as the figure is meant for a road at rest.
    engine.advance(60000);
    DrawList list;
    std::vector<double> times;
    std::size_t most = 0;
    // Moves the road 100 to the left for each tick. A length of 1,000 would give the ten places 0
    // to -900, as the loop stops when x reaches -length.
    for (road->layer->x = 0; road->layer->x > -length; road->layer->x -= 100) {
        times.push_back(ownCost([&] {
            engine.tick();
            ShownStage::list(list);
        }));
        // Keeps the worst screen, whereas the time is reported as a median. The comparison stays
        // outside of the timed work.
        most = std::max(most, list.batches.size());
    }
    report("a tick of twelve sections and the list of its picture", median(times), "ms", atMost(1));
    report("the most draw calls for one screen of them", static_cast<double>(most), "", atMost(24));
    road->removeSelf();
}

const Bench bench("levels", [](const Options& options) {
    Engine engine(options);
    physics::start();
    // placePieces gets bare names such as level1, so the path must be set before loading, parsing
    // and resting. reading names its file in full.
    setLevelPath("assets/levels/road");
    reading();
    loading();
    parsing();
    resting(engine);
});

}  // namespace

}  // namespace ruxi::levels_bench
