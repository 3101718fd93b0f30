// Pulling a part out of the tray and dropping it fit into a tick, and changes leave nothing behind.

#include "app/scenes.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::morphing_bench {

namespace {

double open(Engine& engine) {
    ShownStage window;
    gotoScene(scene_info::home());
    engine.advance(100);
    window.paint();
    // Going home and drawing it happens before the clock starts; only the change of scene, one
    // tick and its picture count.
    return cost([&] {
        gotoScene(scene_info::morphing({.roleName = "face3"}));
        engine.tick();
        window.paint();
    });
}

// An aggregate: the bench fills in only play, which therefore has to stay the first member. The
// figures of successive make() calls gather in the same two vectors.
struct Changes {
    Play play;
    ShownStage window;
    std::vector<double> pulls, drops;

    // Each type in turn, by turns with its second and its third variant. After 10 the character is
    // the same again.
    void make(int count) {
        static const std::vector<std::string> types{"face", "eye", "mouth", "hand", "leg"};
        for (int i = 0; i < count; ++i) {
            const std::string& type = types[i % types.size()];
            // Changes 0 to 4 press at 400 and 5 to 9 at 680, then it starts over. Change 7, for
            // example, is a mouth at 680.
            const std::string x = i / types.size() % 2 ? "680" : "400";
            play.line("tap \"tabs/" + type + "\"");
            play.line("press " + x + ",1940");
            // What the tab and the press changed is drawn now, or its cost would fall into the
            // pull measured next. The same goes for the picture before the release.
            window.paint();
            pulls.push_back(costOf("move " + x + ",1800"));
            play.line("move 768,900");
            window.paint();
            drops.push_back(costOf("release"));
            play.line("expect \"role/dragged\"");  // it morphs
            play.line("wait 900ms");
        }
        window.paint();
    }

  private:
    // With its picture.
    double costOf(const std::string& line) {
        return ownCost([&] {
            play.line(line);
            window.paint();
        });
    }
};

const Bench bench("morphing", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    enterScenes();
    std::vector<double> openings(5);
    std::ranges::generate(openings, [&] { return open(engine); });
    report("the morphing screen opens with face3, until its first picture", median(openings), "ms",
           atMost(250));
    engine.advance(2000);

    Changes changes{Play(engine)};
    // Both counts are taken after a multiple of 10 changes, at 10 and at 200, when the character
    // looks the same. Otherwise a different set of parts could pass for a leak.
    changes.make(10);
    const double objects = RefCounted::liveObjects(), textures = textureMemory() / 1e6;
    changes.make(190);
    // The medians cover all 200 changes, the first 10 included.
    report("the tick that pulls a part out, with its picture, main thread", median(changes.pulls), "ms",
           atMost(12));
    report("the tick that drops it, with its picture, main thread", median(changes.drops), "ms", atMost(12));
    // A ratio of at most 1 leaves no room: a single object more than after the first 10 changes
    // misses the aim.
    report("objects after 200 changes / after 10", {static_cast<double>(RefCounted::liveObjects()), objects},
           "", atMost(1));
    report("textures after 200 changes / after 10", {textureMemory() / 1e6, textures}, "MB", atMost(1));
});

}  // namespace

}  // namespace ruxi::morphing_bench
