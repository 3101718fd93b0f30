// What water costs: a pool that the cart ploughs through, one at rest, and all of it off the screen.

#include "devtools/trials/yard_host.h"
#include "engine/app/engine.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/runtime/cart.h"
#include "levels/runtime/helper.h"
#include "levels/water/pool_view.h"
#include "lib/start/set_up.h"
#include "lib/system/logger.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::liquid_bench {

namespace {

using namespace levels;

constexpr double spacing = 12, rows = 15, floorY = 1400;

// The cart in a basin from x 0 on, which holds so many drops.
struct Basin {
    const Ref<LevelContext> ctx = new LevelContext;
    const Ref<Group> view = create<Group>();
    const double width;
    Ref<Cart> cart;
    Subscription driving;

    explicit Basin(int drops) : width(drops / rows * spacing) {
        physics::start();
        const physics::ChainShape walls{{{0, 0}, {0, floorY}, {width, floorY}, {width, 0}}};
        physics::addBody(*createIn<Group>(*view),
                         {.type = physics::BodyType::fixed, .fixtures = {{.shape = walls}}});
        cart = createIn<Cart>(*view, CartOptions{.sounds = ctx->host->sndMgr});
        cart->setPosition({300, floorY - 300});
        driving = enterFrame().subscribe([this](const FrameEvent&) { cart->drive(); });
    }
    ~Basin() {
        ctx->removeSelf();
        view->removeSelf();
        physics::stop();
    }

    void run(const std::string& orders) {
        const double depth = rows * spacing;
        runActions(*ctx, orders, createIn<Rect>(*view, width / 2, floorY - depth / 2, width, depth));
    }
};

struct Ploughing {
    double usualTick = 0;  // without its picture
    SlowestTick slowest;
};

Ploughing plough(int drops) {
    Basin basin(drops);
    basin.run("waterpool,gravityScale=1");
    engine().advance(500);
    basin.cart->setDriveDir(1);
    basin.cart->setPower(true);
    ShownStage window;
    window.paint();
    Ploughing result;
    std::vector<double> ticks;
    for (int i = 0; i < 180; ++i)
        result.slowest.add(window, [&] { ticks.push_back(ownCost([] { engine().tick(); })); });
    result.usualTick = median(ticks);
    return result;
}

void moving() {
    const Ploughing small = plough(3000), large = plough(6000);
    small.slowest.report("the cart in 3,000 drops", atMost(4), atMost(25));
    report("a tick with 6,000 drops, without its picture / with 3,000", {large.usualTick, small.usualTick},
           "ms", atMost(2.3));
}

// The usual tick with its picture on the road with the pond, while the cart stands at an object. Without
// water all that the orders and the section itself have made of it is taken away again.
double stillFrame(const char* place, const std::string& orders, bool hasWater) {
    // The waves reach some way to both sides of the fountain.
    const Ref<devtools::YardHost> host =
        create<devtools::YardHost>({{"road/levelstart", "road/levelend", "road/levelend", "road/levelend",
                                     "road/level6", "road/levelend"}});
    LevelContext& ctx = host->context();
    const auto object = [&](const char* name) {
        return ctx.host->levelLoader->loaders()[4]->getSpriteByUniqueName(name);
    };
    if (place) host->cart().setPosition({object(place)->x + 300, floorY - host->cart().bodyH() / 2});
    // Without water they would slide about on the bed, and cost more than it does.
    for (const char* floater : {"box1", "box2", "duck"}) object(floater)->removeSelf();
    runActions(ctx, orders, object("pond"));
    engine().advance(500);
    if (!hasWater)
        for (PartList* parts : {&ctx.physicsParticles, &ctx.particles, &ctx.allWater, &ctx.enterFrames})
            parts->removeAll();
    engine().advance(15'000);
    ShownStage window;
    std::vector<double> times;
    for (int i = 0; i < 1000; ++i)
        times.push_back(cost([&] {
            engine().tick();
            window.paint();
        }));
    host->removeSelf();
    return median(times);
}

void still(const char* name, const char* place, const std::string& orders, Aim aim) {
    report(name,
           takeTurns(
               5, [&] { return stillFrame(place, orders, true); },
               [&] { return stillFrame(place, orders, false); }),
           "ms", aim);
}

const Bench bench("liquid", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    Log.debugMode = false;
    moving();
    still("tick and picture of a road with a pool at rest / without it", "fountain",
          "fountain,target=fountain", atMost(1.1));
    still("the same with pool, waves, fountain and rope off the screen / without them", nullptr,
          "water,target=fountain;rope,start=fountain,end=pond,texture=rope,fake=true", atMost(1.1));
});

}  // namespace

}  // namespace ruxi::liquid_bench
