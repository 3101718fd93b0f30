// Pulling a part out of the tray and dropping it fit into a tick, and changes leave nothing behind.

#include <cstdlib>
#include <filesystem>

#include "app/scenes.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/display/capture.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"

using namespace ruxi;

namespace {

double timeOf(const std::function<void()>& work) {
    const double start = processorTime(CLOCK_THREAD_CPUTIME_ID);
    work();
    return processorTime(CLOCK_THREAD_CPUTIME_ID) - start;
}

void drawScreen() {
    captureScreen({0, 0, 1536, 2048});
}

void measureOpening(Engine& engine) {
    std::vector<double> building, loading;
    for (int i = 0; i < 5; ++i) {
        gotoScene(scene_info::home());
        engine.advance(100);
        building.push_back(timeOf([&engine] {
            gotoScene(scene_info::morphing({.roleName = "face3"}));
            engine.tick();
        }));
        // Pictures are loaded when they are first drawn.
        const double first = timeOf(drawScreen);
        loading.push_back(first - timeOf(drawScreen));
    }
    report("the morphing screen opens with face3 / aim", median(building), 150, "ms", "at most 1.00");
    report("its first drawing loads the pictures / the same aim", median(loading), 150, "ms");
}

struct Changes {
    Play play;
    std::vector<double> pulls, drops;

    // Each type in turn, by turns with its second and its third variant. After 10 the character is
    // the same again.
    void make(int count) {
        static const std::vector<std::string> types{"face", "eye", "mouth", "hand", "leg"};
        for (int i = 0; i < count; ++i) {
            const std::string& type = types[i % types.size()];
            const std::string x = i / types.size() % 2 ? "680" : "400";
            play.line("tap \"tabs/" + type + "\"");
            play.line("press " + x + ",1940");
            pulls.push_back(timeOf([&] { play.line("move " + x + ",1800"); }));
            play.line("move 768,900");
            drops.push_back(timeOf([&] { play.line("release"); }));
            play.line("expect \"role/dragged\"");  // it morphs
            play.line("wait 900ms");
        }
        drawScreen();  // loads the pictures
    }
};

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-morphing-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home});
        setUpApp({});
        enterScenes();
        measureOpening(engine);
        engine.advance(2000);

        Changes changes{Play(engine)};
        changes.make(10);
        const double objects = RefCounted::liveObjects(), textures = textureMemory() / 1e6;
        changes.make(190);
        report("the tick that pulls a part out / aim", median(changes.pulls), 12, "ms", "at most 1.00");
        report("the tick that drops it / aim", median(changes.drops), 12, "ms", "at most 1.00");
        report("objects after 200 changes / after 10", RefCounted::liveObjects(), objects, "", "1.00");
        report("textures after 200 changes / after 10", textureMemory() / 1e6, textures, "MB", "1.00");
    }
    std::filesystem::remove_all(home);
}
