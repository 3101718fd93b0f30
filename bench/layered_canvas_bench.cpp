// Whether the layered canvas slows down as it fills.

#include "engine/app/engine.h"
#include "engine/display/touches.h"
#include "measure.h"
#include "shown_stage.h"
#include "spare/strokes/record_player_canvas.h"

namespace ruxi::layered_canvas_bench {

namespace {

// Also the number of moves in a circle, so each move turns by 360 / 60 = 6 degrees.
constexpr int movesPerSecond = 60;

// One circle in a second. Returns the processor time of a move with its picture.
double drawCircle(ShownStage& window) {
    std::vector<double> times;
    // The circle begins at angle 0, where x is 768 + 400 = 1168. The sixtieth move comes back to
    // this place, and the finger is released there.
    touches().press(1, {1168, 1024}, 0);
    for (int i = 1; i <= movesPerSecond; ++i) {
        const double angle = radians(360.0 * i / movesPerSecond);
        times.push_back(cost([&] {
            touches().move(1, {768 + 400 * std::cos(angle), 1024 + 400 * std::sin(angle)}, 0);
            window.paint();
        }));
    }
    touches().release(1, {1168, 1024}, 0);
    return median(times);
}

// The origin lies in the centre of the circle that drawCircle draws.
Ref<spare::RecordPlayerCanvas> newCanvas() {
    const auto brush = std::make_shared<BaseBrush>(BrushLook{"brush_test04", 26});
    const auto canvas = create<spare::RecordPlayerCanvas>({.brush = brush});
    canvas->translate(768, 1024);
    return canvas;
}

const Bench bench("layered_canvas", [](const Options& options) {
    Engine engine(options);
    ShownStage window;
    const auto full = newCanvas();
    // Sixty circles of 60 moves make 3,600 moves, in turn on layers 1 and 2. The last one leaves
    // layer 2 current, so the measured circles go there too.
    for (int second = 0; second < 60; ++second) {
        full->setCurrentLayer(1 + second % 2);
        drawCircle(window);
    }
    const auto first = [&] {
        // The full canvas is hidden while the fresh one is measured, or its strokes would be
        // painted into that figure as well. Afterwards the fresh one goes, so that the next round
        // starts with the full canvas alone.
        full->isVisible = false;
        const auto fresh = newCanvas();
        const double time = drawCircle(window);
        fresh->removeSelf();
        full->isVisible = true;
        return time;
    };
    report("a move on the layered canvas with its picture, after a minute / at first",
           takeTurns(
               15, [&] { return drawCircle(window); }, first),
           "ms", atMost(1.5));
});

}  // namespace

}  // namespace ruxi::layered_canvas_bench
