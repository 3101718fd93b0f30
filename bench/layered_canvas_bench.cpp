// Whether the layered canvas slows down as it fills.

#include <epoxy/gl.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/input/touches.h"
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

void measureMoves() {
    const auto brush = std::make_shared<BaseBrush>(BrushLook{"brush_test04", 26});
    const auto canvas = create<spare::RecordPlayerCanvas>({.brush = brush});
    canvas->translate(768, 1024);
    std::vector<double> seconds;
    for (int second = 0; second <= 60; ++second) {
        canvas->setCurrentLayer(1 + second % 2);
        seconds.push_back(drawCircle(*canvas));
    }
    report("a move on the layered canvas, after a minute / first", seconds.back(), seconds.front(), "ms",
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
