// Whether the layered canvas slows down as it fills.

#include <epoxy/gl.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/display/touches.h"
#include "measure.h"
#include "spare/strokes/record_player_canvas.h"

using namespace ruxi;

namespace {

constexpr int movesPerSecond = 60;

// One circle in a second. Returns the processor time of a move, with painting it into the texture.
double drawCircle(spare::RecordPlayerCanvas& canvas) {
    std::vector<double> times;
    touches().press(1, {1168, 1024}, 0);
    for (int i = 1; i <= movesPerSecond; ++i) {
        const double angle = radians(360.0 * i / movesPerSecond), start = processorTime();
        touches().move(1, {768 + 400 * std::cos(angle), 1024 + 400 * std::sin(angle)}, 0);
        canvas.getCurrentLayer().texture()->glName();
        glFinish();
        times.push_back(processorTime() - start);
    }
    touches().release(1, {1168, 1024}, 0);
    return median(times);
}

Ref<spare::RecordPlayerCanvas> newCanvas() {
    const auto brush = std::make_shared<BaseBrush>(BrushLook{"brush_test04", 26});
    const auto canvas = create<spare::RecordPlayerCanvas>({.brush = brush});
    canvas->translate(768, 1024);
    return canvas;
}

// A full canvas and new ones take turns, so that a busy machine slows both.
void measureMoves() {
    const auto full = newCanvas();
    for (int second = 0; second < 60; ++second) {
        full->setCurrentLayer(1 + second % 2);
        drawCircle(*full);
    }
    std::vector<double> late, first;
    for (int round = 0; round < 15; ++round) {
        late.push_back(drawCircle(*full));
        const auto fresh = newCanvas();
        first.push_back(drawCircle(*fresh));
        fresh->removeSelf();
    }
    report("a move on the layered canvas, after a minute / first", median(late), median(first), "ms",
           "at most 1.50");
}

}  // namespace

int main() {
    const std::filesystem::path home =
        std::filesystem::temp_directory_path() / ("ruxi-layered-bench-" + std::to_string(getpid()));
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        measureMoves();
    }
    std::filesystem::remove_all(home);
}
