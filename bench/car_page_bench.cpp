// Painting a car costs little more than its dabs, and the rim of a full page is found within a tick.

#include "app/car/document/car_config.h"
#include "bare_stamps.h"
#include "engine/app/engine.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"
#include "strokes/canvas/grid_canvas.h"

namespace ruxi::car_page_bench {

namespace {

constexpr Vec2 page{2304, 1758};  // at 1024x768

// About the middle of the canvas.
Vec2 scribble(int tick) {
    // The two waves have different periods, about 126 ticks across and 190 down, so the path keeps
    // crossing itself in new places. A reach of 700 stays within the half page of 1152 by 879.
    return {700 * std::sin(tick * 0.05), 700 * std::sin(tick * 0.033)};
}

// Moves the canvas's origin to (768, 1024) and lays the cells around that origin, so that they
// match the centred places of scribble(). The caller has to take the canvas off the stage with
// removeSelf().
Ref<GridCanvas> newCanvas(std::string_view preset) {
    const Ref<GridCanvas> canvas = create<GridCanvas>({page.x, page.y, std::make_shared<BaseBrush>()});
    canvas->translate(768, 1024);
    canvas->cells =
        std::make_shared<PaintedCells>(GridInfo{{-page.x / 2, -page.y / 2, page.x / 2, page.y / 2}});
    canvas->isLegacy = preset == "default";
    canvas->brush().loadPreset(findBrushPreset(preset));
    canvas->brush().setSizeScale(0.8);
    return canvas;
}

void touch(GridCanvas& canvas, TouchPhase phase, int tick) {
    // Touches are given in content coordinates, so the place on the canvas is converted first. The
    // id is the same each time, which makes the calls one finger's stroke.
    const Vec2 place = canvas.localToContent(scribble(tick));
    TouchEvent event{.phase = phase, .id = {1}, .x = place.x, .y = place.y};
    canvas.touch(event);
}

void paint(GridCanvas& canvas, int ticks) {
    touch(canvas, TouchPhase::began, 0);
    for (int tick = 1; tick <= ticks; ++tick) touch(canvas, TouchPhase::moved, tick);
    // Ends the stroke without a touch event of its own, so the next call can begin with a fresh
    // finger.
    canvas.endAllFingers();
}

// Both into a picture of the page's size, in one go.
void measureDiscs() {
    constexpr int ticks = 1800;
    const Ref<GridCanvas> canvas = newCanvas("default");
    std::vector<StampBatch> batches;
    RoundLine line;
    // Made beforehand with the same brush along the same path, so the bare side's turns contain no
    // work on the brush, only uploading and drawing.
    for (int tick = 1; tick <= ticks; ++tick)
        batches.push_back(stampsAlong(canvas->brush(), line.moveTo(scribble(tick), canvas->brush().getSize()),
                                      ruxi::random()));
    BareStamps bare(batches, static_cast<int>(page.x), static_cast<int>(page.y));
    // Fetching the texture's name and waiting for the rendering belong to the turn, as the bare
    // side also waits until its picture is finished.
    const auto scribbleAll = [&] {
        paint(*canvas, ticks);
        canvas->texture()->glName();
        finishRendering();
    };
    const Pair times = takeTurns(9, duration, scribbleAll, [&] { bare.draw(); });
    // Both rates use the number of bare stamps. At 0.8 of the bare rate, painting takes 1.25 times
    // as long.
    report("the default brush, with cells / the same discs bare", rates(bare.count(), times), "/ms",
           atLeast(0.8));
    canvas->removeSelf();
}

void measureBrushes() {
    // Shared by all the brushes, so the report shows the worst tick of any of them.
    SlowestTick slowest;
    for (const course::BrushButton& button : car::brushes) {
        const Ref<GridCanvas> canvas = newCanvas(button.preset);
        ShownStage window;
        paint(*canvas, 60);  // loads the tips
        window.paint();
        // The beginning of the stroke is left out of the measurement; the 3600 moves after it are
        // a minute at 60 ticks a second.
        touch(*canvas, TouchPhase::began, 0);
        for (int tick = 1; tick <= 3600; ++tick)
            slowest.add(window, [&] { touch(*canvas, TouchPhase::moved, tick); });
        canvas->removeSelf();
    }
    slowest.report("a minute with each brush", atMost(4), atMost(10));
}

const Bench bench("car_page", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    measureDiscs();
    measureBrushes();
    const Ref<GridCanvas> canvas = newCanvas("default");
    // Marking the cells is not timed, only the search for the rim. The limit is just under a tick,
    // which lasts 16.7 ms at 60 a second.
    canvas->cells->markAll();
    report("the rim of a wholly painted page", cost([&] { canvas->cells->rim(page.x); }), "ms", atMost(16));
});

}  // namespace

}  // namespace ruxi::car_page_bench
