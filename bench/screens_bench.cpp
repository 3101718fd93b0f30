// What it costs to go from screen to screen.

#include <vector>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/ui/ui.h"
#include "measure.h"

namespace {

using namespace ruxi;

// Pictures, a third of them moving, and buttons: 500 objects in all.
struct Full : MyScene {
    void onCreate() override {
        for (int i = 0; i < 380; ++i) {
            const Ref<Image> image =
                createIn<Image>(view(), "assets/images/buttons/next.png", 70 * (i % 20), 70 * (i / 20));
            if (i % 3 == 0) transMgr.add(image, {.time = 1000, .rotation = 360});
        }
        // A group, its face, the picture in it and the area that takes touches.
        for (int i = 0; i < 30; ++i)
            createIn<ui::Button>(view(), {.image = "assets/images/buttons/back.png"})->x = 50 * i;
        timerMgr.setInterval(100, [] {});
    }
};

}  // namespace

int main() {
    Engine engine({.headless = true, .home = "/tmp/ruxi-screens-bench"});
    scenes().enter("empty page", [] { return Ref<Scene>(new MyScene); });
    scenes().enter("full page", [] { return Ref<Scene>(new Full); });
    gotoScene({"empty page"});

    std::vector<double> times;
    for (int i = 0; i < 101; ++i) {
        const double start = processorTime();
        gotoScene({"full page"});
        engine.tick();
        gotoScene({"empty page"});
        engine.tick();
        times.push_back(processorTime() - start);
    }
    report("enter and leave a screen of 500 objects", median(times), 20, "ms", "at most 1.00");
}
