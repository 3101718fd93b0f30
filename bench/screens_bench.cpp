// What it costs to go from screen to screen.

#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <vector>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/ui/ui.h"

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

double processorMilliseconds() {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    const auto milliseconds = [](const timeval& time) { return time.tv_sec * 1e3 + time.tv_usec / 1e3; };
    return milliseconds(usage.ru_utime) + milliseconds(usage.ru_stime);
}

}  // namespace

int main() {
    Engine engine({.headless = true, .home = "/tmp/ruxi-screens-bench"});
    scenes().enter("empty page", [] { return Ref<Scene>(new MyScene); });
    scenes().enter("full page", [] { return Ref<Scene>(new Full); });
    gotoScene({"empty page"});

    std::vector<double> times;
    for (int i = 0; i < 101; ++i) {
        const double start = processorMilliseconds();
        gotoScene({"full page"});
        engine.tick();
        gotoScene({"empty page"});
        engine.tick();
        times.push_back(processorMilliseconds() - start);
    }
    std::ranges::nth_element(times, times.begin() + 50);
    const double limit = 20;
    std::printf("%-46s %9.2f ms    %9.2f ms    %6.2f\n", "enter and leave a screen of 500 objects", times[50],
                limit, times[50] / limit);
}
