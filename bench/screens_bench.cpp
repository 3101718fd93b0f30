// What it costs to go from screen to screen.

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/ui/ui.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::screens_bench {

namespace {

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

const Bench bench("screens", [](const Options& options) {
    Engine engine(options);
    ShownStage window;
    scenes().enter("empty page", [] { return Ref<Scene>(new MyScene); });
    scenes().enter("full page", [] { return Ref<Scene>(new Full); });
    const auto show = [&](const char* page) {
        gotoScene({page});
        engine.tick();
        window.paint();
    };
    show("empty page");
    std::vector<double> times;
    for (int i = 0; i < 101; ++i)
        times.push_back(cost([&] {
            show("full page");
            show("empty page");
        }));
    report("entering and leaving a screen of 500 objects, with their first pictures", median(times), "ms",
           atMost(40));
});

}  // namespace

}  // namespace ruxi::screens_bench
