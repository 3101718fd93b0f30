// Memory while the generator measures all mixtures of the role that has the most.

#include <malloc.h>

#include "devtools/generators/role_export.h"
#include "engine/app/engine.h"
#include "measure.h"

namespace ruxi::generators_bench {

namespace {

double megabytesInUse() {
    const struct mallinfo2 heap = mallinfo2();
    return (heap.uordblks + heap.hblkhd) / 1e6;  // textures too: the software renderer keeps them there
}

const Bench bench("generators", [](const Options& options) {
    using namespace devtools;
    constexpr int ticksFor100 = 100 / mixturesPerTick, ticksPerPicture = 25;
    Engine engine(options);
    const Ref<RoleExport> run = RoleExport::start(stage(), "stickman3", {ExportMode::sizes});
    double early = 0, mixing = 0;
    int ticks = 0;
    while (!run->isFinished()) {
        mixing += cost([&] { engine.tick(); });
        if (++ticks % ticksPerPicture == 0) engine.picture();
        if (ticks == ticksFor100) early = megabytesInUse();
    }
    report("a tick of measuring mixtures, without its picture", mixing / ticks, "ms", atMost(16.7));
    report("memory after all mixtures of a role / after 100", {megabytesInUse(), early}, "MB", atMost(1.2));
});

}  // namespace

}  // namespace ruxi::generators_bench
