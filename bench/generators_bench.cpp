// Memory while the generator measures all mixtures of the role that has the most.

#include <malloc.h>
#include <unistd.h>

#include <filesystem>

#include "devtools/generators/role_export.h"
#include "engine/app/engine.h"
#include "measure.h"

using namespace ruxi;
using namespace ruxi::devtools;

namespace {

double megabytesInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return (heap.uordblks + heap.hblkhd) / 1e6;  // textures too: the software renderer keeps them there
}

void measureSizes(Engine& engine) {
    constexpr int ticksFor100 = 100 / mixturesPerTick, ticksPerPicture = 25;
    const Ref<RoleExport> run = RoleExport::start(stage(), "stickman3", {ExportMode::sizes});
    const double start = processorTime();
    double early = 0;
    int ticks = 0;
    while (!run->isFinished()) {
        engine.tick();
        if (++ticks % ticksPerPicture == 0) engine.picture();
        if (ticks == ticksFor100) early = megabytesInUse();
    }
    report("memory after all mixtures / after 100", megabytesInUse(), early, "MB", "at most 1.20");
    report("a tick of measuring mixtures / a frame", (processorTime() - start) / ticks, 1000 / 60.0, "ms");
}

}  // namespace

int main() {
    const std::filesystem::path home =
        std::filesystem::temp_directory_path() / ("ruxi-generators-bench-" + std::to_string(getpid()));
    {
        Engine engine({.headless = true, .home = home, .seed = 1});
        measureSizes(engine);
    }
    std::filesystem::remove_all(home);
}
