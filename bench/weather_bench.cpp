// What weather costs on the road, and a drawn rope that nobody sees.

#include "devtools/trials/yard_host.h"
#include "engine/app/engine.h"
#include "levels/runtime/helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::weather_bench {

namespace {

struct Drive {
    std::vector<double> ticks, frames;  // of the main thread without the picture; of all threads with it
};

// The cart drives along the first pieces of the road.
void drive(Engine& engine, const std::string& orders, Drive& times) {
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
    ShownStage window;
    window.paint();
    for (int i = 0; i < 120; ++i) {
        times.frames.push_back(cost([&] {
            times.ticks.push_back(ownCost([&] { engine.tick(); }));
            window.paint();
        }));
    }
    host->removeSelf();
}

const Bench bench("weather", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    Drive plain, weather, rope;
    for (int round = 0; round < 9; ++round) {
        drive(engine, "", plain);
        drive(
            engine,
            "weather,name=rain,play=true;weather,name=snow,play=true;desert_dust,enable=1;snow_dust,enable=1",
            weather);
        drive(engine, "rope,start=oak,end=log,texture=rope,fake=true", rope);
    }
    report("rain, snow and both dusts add to a tick, without the picture",
           median(weather.ticks) - median(plain.ticks), "ms", atMost(0.5));
    report("tick and picture of a road with all four / without weather",
           {median(weather.frames), median(plain.frames)}, "ms", atMost(2.6));
    report("tick and picture with a drawn rope off the screen / without",
           {median(rope.frames), median(plain.frames)}, "ms", atMost(1.1));
});

}  // namespace

}  // namespace ruxi::weather_bench
