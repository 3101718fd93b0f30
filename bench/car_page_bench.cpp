// Painting a car costs little more than its dabs, and the rim of a full page is found within a tick.

#include <cstdlib>
#include <filesystem>

#include "app/car/document/car_config.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/display/capture.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "strokes/canvas/grid_canvas.h"

using namespace ruxi;

namespace {

constexpr Vec2 page{2304, 1758};  // at 1024x768

double timeOf(const std::function<void()>& work, clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    const double start = processorTime(clock);
    work();
    return processorTime(clock) - start;
}

Vec2 scribble(int tick) {
    return {700 * std::sin(tick * 0.05), 700 * std::sin(tick * 0.033)};
}

Ref<GridCanvas> newCanvas(std::string_view preset) {
    const Ref<GridCanvas> canvas = create<GridCanvas>({page.x, page.y, std::make_shared<BaseBrush>()});
    canvas->cells =
        std::make_shared<PaintedCells>(GridInfo{{-page.x / 2, -page.y / 2, page.x / 2, page.y / 2}});
    canvas->isLegacy = preset == "default";
    canvas->brush().loadPreset(findBrushPreset(preset));
    canvas->brush().setSizeScale(0.8);
    return canvas;
}

// Returns the time of each tick.
std::vector<double> paint(GridCanvas& canvas, int ticks) {
    static long finger = 0;
    TouchEvent event{.id = {++finger}};
    canvas.touch(event);
    std::vector<double> times;
    for (int tick = 1; tick <= ticks; ++tick) {
        event = {.phase = TouchPhase::moved, .id = event.id, .x = scribble(tick).x, .y = scribble(tick).y};
        times.push_back(timeOf([&] { canvas.touch(event); }));
    }
    canvas.endAllFingers();
    return times;
}

void measureDiscs() {
    constexpr int ticks = 1800;
    const Ref<GridCanvas> canvas = newCanvas("default");
    std::vector<StampBatch> batches;
    RoundLine line;
    for (int tick = 1; tick <= ticks; ++tick)
        batches.push_back(stampsAlong(canvas->brush(), line.moveTo(scribble(tick), canvas->brush().getSize()),
                                      ruxi::random()));
    const Ref<CanvasTexture> bare = new CanvasTexture(page.x, page.y);
    const auto rateOf = [](CanvasTexture& texture, const std::function<void()>& draw) {
        const auto toPixels = [&] {
            draw();
            capturePixels(texture);
        };
        return ticks / timeOf(toPixels, CLOCK_PROCESS_CPUTIME_ID);
    };
    const auto drawBare = [&] {
        for (const StampBatch& batch : batches) {
            bare->draw(batch);
            bare->removeAll();
        }
    };
    rateOf(*bare, drawBare);  // compiles the shaders
    const double bareRate = rateOf(*bare, drawBare);
    report("the default brush with cells / the same discs bare",
           rateOf(*canvas->texture(), [&] { paint(*canvas, ticks); }), bareRate, "/ms", "at least 0.80");
    canvas->removeSelf();
}

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-car-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home});
        setUpApp({});
        measureDiscs();
        for (const course::BrushButton& button : car::brushes) {
            const Ref<GridCanvas> canvas = newCanvas(button.preset);
            paint(*canvas, 60);  // loads the tips
            const std::string name = "worst tick of a minute, " + std::string(button.preset) + " / aim";
            report(name.c_str(), std::ranges::max(paint(*canvas, 3600)), 4, "ms", "at most 1.00");
            canvas->removeSelf();
        }
        const Ref<GridCanvas> canvas = newCanvas("default");
        canvas->cells->markAll();
        report("the rim of a wholly painted page / aim", timeOf([&] { canvas->cells->rim(page.x); }), 16,
               "ms", "at most 1.00");
    }
    std::filesystem::remove_all(home);
}
