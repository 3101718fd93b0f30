// What pinching a large photo costs a tick, without painting the screen.

#include <unistd.h>

#include <filesystem>

#include "engine/app/engine.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "spare/capture/cover.h"

using namespace ruxi;

namespace {

void measurePinching(Engine& engine) {
    constexpr int width = 3000, height = 4000, ticks = 600;
    const Ref<Texture> photo = textureFromPixels(width, height, std::string(4 * width * height, '\xff'));
    create<spare::Cover>("circle", photo, Vec2{1536, 2048})->enablePinchZoom();
    engine.picture();
    touches().press(1, {468, 1024}, engineTime());
    touches().press(2, {1068, 1024}, engineTime());
    const double start = processorTime();
    for (int tick = 0; tick < ticks; ++tick) {
        const double reach = 300 + 120 * std::sin(tick / 20.0);
        touches().move(1, {768 - reach, 1024}, engineTime());
        touches().move(2, {768 + reach, 1024}, engineTime());
        engine.tick();
    }
    report("a tick of pinching 12 million pixels / 2 ms", (processorTime() - start) / ticks, 2, "ms",
           "at most 1.00");
}

}  // namespace

int main() {
    const std::filesystem::path home =
        std::filesystem::temp_directory_path() / ("ruxi-pinch-bench-" + std::to_string(getpid()));
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        setUpApp({});
        measurePinching(engine);
    }
    std::filesystem::remove_all(home);
}
