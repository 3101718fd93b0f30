// Whether painting gets slower while a canvas's list and its stream grow.

#include "devtools/experiments/canvas_stress.h"
#include "engine/app/engine.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::canvas_stress_bench {

namespace {

const Bench bench("canvas_stress", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    const Ref<devtools::StreamStress> test = create<devtools::StreamStress>();
    test->start({});
    ShownStage window;
    // The median of 300 ticks, so that a few unusually slow ones don't decide the result.
    const auto usualFrame = [&] {
        std::vector<double> times;
        for (int i = 0; i < 300; ++i)
            times.push_back(cost([&] {
                engine.tick();
                window.paint();
            }));
        return median(times);
    };
    const double first = usualFrame();
    // 300 steps of 1000 ms make the five minutes, with a picture painted after each step.
    for (int second = 0; second < 5 * 60; ++second) {
        engine.advance(1000);
        window.paint();
    }
    // The second measurement runs here, on the grown canvas. If a frame took 2 ms at first, it may
    // take 3 ms now.
    report("tick and picture of endless strokes, after 5 min / at first", {usualFrame(), first}, "ms",
           atMost(1.5));
    test->removeSelf();
});

}  // namespace

}  // namespace ruxi::canvas_stress_bench
