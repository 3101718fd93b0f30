// What weather costs on the road, and a drawn rope that nobody sees.

#include <unistd.h>

#include <filesystem>

#include "devtools/trials/yard_host.h"
#include "engine/app/engine.h"
#include "levels/runtime/helper.h"
#include "lib/start/set_up.h"
#include "measure.h"

using namespace ruxi;

namespace {

// The processor time of a tick in ms, while the cart drives along the first pieces of the road.
double tickWith(Engine& engine, const std::string& orders) {
    constexpr int ticks = 120;
    const Ref<devtools::YardHost> host =
        create<devtools::YardHost>({{"road/levelstart", "road/level1", "road/levelend"}});
    levels::LevelContext& ctx = host->context();
    const Ref<DisplayObject> target = ctx.host->levelLoader->loaders()[1]->getSpriteByUniqueName("oak");
    // An order's first run ends other weather; a second one does not.
    for (const Ref<levels::Action>& action : levels::createActions(ctx, orders, target)) {
        action->execute();
        if (action->actionName == "weather") ctx.timerMgr.setTimeout(1, [action] { action->execute(); });
    }
    host->cart().setPower(true);
    engine.advance(1500);
    const double before = processorTime(CLOCK_THREAD_CPUTIME_ID);
    for (int i = 0; i < ticks; ++i) engine.tick();
    const double used = processorTime(CLOCK_THREAD_CPUTIME_ID) - before;
    host->removeSelf();
    return used / ticks;
}

}  // namespace

int main() {
    const Options options{
        .headless = true,
        .home = std::filesystem::temp_directory_path() / ("ruxi-weather-bench-" + std::to_string(getpid())),
        .seed = 1};
    {
        Engine engine(options);
        setUpApp(options);
        std::vector<double> plain, weather, rope;
        for (int round = 0; round < 9; ++round) {
            plain.push_back(tickWith(engine, ""));
            weather.push_back(tickWith(engine,
                                       "weather,name=rain,play=true;weather,name=snow,play=true;"
                                       "desert_dust,enable=1;snow_dust,enable=1"));
            rope.push_back(tickWith(engine, "rope,start=oak,end=log,texture=rope,fake=true"));
        }
        report("rain, snow and both dusts add to a tick", median(weather) - median(plain), 0.5, "ms",
               "at most 1.00");
        report("a tick with a drawn rope off the screen / without", median(rope), median(plain), "ms",
               "at most 1.10");
    }
    std::filesystem::remove_all(options.home);
}
