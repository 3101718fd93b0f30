// The drawing page: keeping a long drawing after each stroke, and opening it again.

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <functional>

#include "app/scenes.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/draw/gl_texture.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/storage/data_manager.h"
#include "measure.h"
#include "ten_minutes.h"

using namespace ruxi;

namespace {

// The drawing hangs among 300 others. It has no pictures yet.
void keepDrawing() {
    makeFolder("data/long");
    writeFile("data/long/draw.pack", tenMinutes());
    writeFile("data/long/data.json", encodeJson(toJson(DrawingDocument())));
    Json list = Json::array();
    for (int i = 0; i < 300; ++i)
        list.push_back(
            {{"name", "drawing" + std::to_string(i)}, {"uploaded", false}, {"type", "tutorial_draw"}});
    list.push_back({{"name", "long"}, {"uploaded", false}, {"type", "tutorial_draw"}});
    Data.save("saved.data", list);
}

Ref<tutorial_draw::CustomPage> open(Engine& engine) {
    gotoScene(scene_info::tutorial_draw({.dataDir = "data/long/", .type = "tutorial_draw"}));
    engine.tick();
    while (!findShown("drop")) engine.tick();
    for (const Ref<DisplayObject>& child : scenes().current()->view().children())
        if (const Ref<tutorial_draw::CustomPage> page = child.as<tutorial_draw::CustomPage>()) return page;
    std::abort();
}

void leave(Engine& engine) {
    gotoScene(scene_info::home());
    engine.tick();
}

// The first stroke also enters the drawing into the list.
void measureKeeping(tutorial_draw::CustomPage& page) {
    MultitouchCanvas& canvas = page.canvasLayer().outlineCanvas();
    double slowest = 0;
    for (int i = 0; i < 60; ++i) {
        const double y = 300 + i * 10;
        const Ref<CanvasStroke> stroke = canvas.beginStroke(page.canvasLayer().brush(), {300, y});
        for (int k = 1; k < 100; ++k) canvas.moveStroke(*stroke, {300.0 + k * 8, y});
        slowest = std::max(slowest, milliseconds([&] { canvas.endStroke(*stroke); }));
        finishFileWork();
    }
    report("keeping ten minutes after a stroke, slowest", slowest, 5, "ms", "at most 1.00");
}

// Without a window a tick waits for the file thread and the graphics' threads, which also
// wait for the cores of a busy machine. So the processor time of the main thread is given too.
// What a fresh texture costs is page faults: 12 MB take 30 ms and more in a virtual machine.
void measureTicks(Engine& engine, const std::string& name, const std::function<void()>& begin,
                  const std::function<bool()>& isDone) {
    std::vector<double> times;
    double slowestOwn = 0, slowestPainting = 0;
    const double start = processorTime();
    const auto measure = [&](const std::function<void()>& work) {
        const double before = processorTime(CLOCK_THREAD_CPUTIME_ID);
        const std::size_t textureBytes = GlTexture::totalBytes();
        times.push_back(milliseconds(work));
        const double own = processorTime(CLOCK_THREAD_CPUTIME_ID) - before;
        slowestOwn = std::max(slowestOwn, own);
        if (GlTexture::totalBytes() <= textureBytes) slowestPainting = std::max(slowestPainting, own);
    };
    measure(begin);
    while (!isDone()) measure([&engine] { engine.tick(); });
    const double ticks = static_cast<double>(times.size());
    report((name + ", slowest tick").c_str(), std::ranges::max(times), 50, "ms", "at most 1.00");
    report("  its main thread, slowest tick", slowestOwn, 50, "ms", "at most 1.00");
    report("  the same, of those that allocate no texture", slowestPainting, 50, "ms", "at most 1.00");
    report("  all threads, mean tick", (processorTime() - start) / ticks, 50, "ms", "at most 1.00");
    report("  ticks / a second", ticks, 60, "");
}

void measureUnfinishedHour(Engine& engine) {
    makeFolder("data/hour");
    writeFile("data/hour/draw.pack", minutesOfDrawing(60));
    writeFile("data/hour/data.json", encodeJson(toJson(DrawingDocument())));
    Data.save("saved.data", Json::array({{{"name", "hour"}, {"uploaded", false}, {"type", "temp"}}}));
    measureTicks(
        engine, "an unfinished hour in the gallery", [] { gotoScene(scene_info::gallery()); },
        [] { return fileExists("data/hour/thumb.png"); });
    leave(engine);
    measureTicks(
        engine, "an unfinished hour reopened",
        [] { gotoScene(scene_info::tutorial_draw({.dataDir = "data/hour/", .type = "temp"})); },
        [] { return findShown("drop") != nullptr; });
}

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-drawing-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home});
        setUpApp({});
        enterScenes();
        keepDrawing();
        leave(engine);
        {
            const Ref<tutorial_draw::CustomPage> page = open(engine);
            measureKeeping(*page);
            page->saveToFile([](bool isSafe) {
                if (!isSafe) std::abort();
            });
            finishFileWork();
        }
        leave(engine);
        double best = 1e9;
        for (int i = 0; i < 5; ++i) {
            best = std::min(best, milliseconds([&] {
                                open(engine);
                                engine.picture();
                            }));
            leave(engine);
        }
        report("building the page of ten finished minutes", best, 1000, "ms", "at most 1.00");
        measureUnfinishedHour(engine);
    }
    std::filesystem::remove_all(home);
}
