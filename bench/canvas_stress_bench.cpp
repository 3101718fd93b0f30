// Whether painting gets slower while a canvas's list and its stream grow.

#include <unistd.h>

#include <filesystem>

#include "devtools/experiments/canvas_stress.h"
#include "engine/app/engine.h"
#include "lib/start/set_up.h"
#include "measure.h"

using namespace ruxi;

namespace {

// The processor time of a tick in ms, as the median of five seconds. A single slow tick would decide a mean.
double usualTick(Engine& engine) {
    std::vector<double> times;
    for (int i = 0; i < 300; ++i) {
        const double before = processorTime(CLOCK_THREAD_CPUTIME_ID);
        engine.tick();
        times.push_back(processorTime(CLOCK_THREAD_CPUTIME_ID) - before);
    }
    return median(times);
}

}  // namespace

int main() {
    const Options options{
        .headless = true,
        .home = std::filesystem::temp_directory_path() / ("ruxi-stress-bench-" + std::to_string(getpid())),
        .seed = 1};
    {
        Engine engine(options);
        setUpApp(options);
        const Ref<devtools::StreamStress> test = create<devtools::StreamStress>();
        test->start({});
        const double first = usualTick(engine);
        engine.advance(5 * 60 * 1000);
        report("a tick of endless strokes: after 5 min / at first", usualTick(engine), first, "ms",
               "at most 1.50");
        test->removeSelf();
    }
    std::filesystem::remove_all(options.home);
}
