// What water costs: a pool that the cart ploughs through, one at rest, and all of it off the screen.

#include "devtools/trials/yard_host.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/runtime/cart.h"
#include "levels/runtime/helper.h"
#include "levels/water/pool_view.h"
#include "lib/start/set_up.h"
#include "lib/system/logger.h"
#include "measure.h"

namespace ruxi::levels {

namespace {

constexpr double spacing = 12, rows = 15, floorY = 1400;

double oneTick() {
    const double begin = processorTime(CLOCK_THREAD_CPUTIME_ID);
    engine().tick();
    return processorTime(CLOCK_THREAD_CPUTIME_ID) - begin;
}

std::vector<double> ticks(int count) {
    std::vector<double> times(count);
    std::ranges::generate(times, oneTick);
    return times;
}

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

std::vector<double> ploughing(int drops) {
    Basin basin(drops);
    basin.run("waterpool,gravityScale=1");
    ticks(30);
    basin.cart->setDriveDir(1);
    basin.cart->setPower(true);
    return ticks(180);
}

void moving() {
    const std::vector<double> small = ploughing(3000), large = ploughing(6000);
    report("longest tick, the cart in 3,000 drops / 4 ms", std::ranges::max(small), 4, "ms", "at most 1.00");
    report("tick with 6,000 drops / with 3,000", median(large), median(small), "ms", "at most 2.30");
}

// The median tick in us on the road with the pond, while the cart stands at an object. Without water all
// that the orders and the section itself have made of it is taken away again.
double stillTick(const char* place, const std::string& orders, bool hasWater) {
    const Ref<devtools::YardHost> host =
        create<devtools::YardHost>({{"road/levelstart", "road/level6", "road/levelend"}});
    LevelContext& ctx = host->context();
    const auto object = [&](const char* name) {
        return ctx.host->levelLoader->loaders()[1]->getSpriteByUniqueName(name);
    };
    if (place) host->cart().setPosition({object(place)->x + 300, floorY - host->cart().bodyH() / 2});
    // Without water they would slide about on the bed, and cost more than it does.
    for (const char* floater : {"box1", "box2", "duck"}) object(floater)->removeSelf();
    runActions(ctx, orders, object("pond"));
    ticks(30);
    if (!hasWater)
        for (PartList* parts : {&ctx.physicsParticles, &ctx.particles, &ctx.allWater, &ctx.enterFrames})
            parts->removeAll();
    ticks(900);
    const double time = median(ticks(2000)) * 1000;
    host->removeSelf();
    return time;
}

void still(const char* name, const char* place, const std::string& orders) {
    std::vector<double> with, without;
    for (int round = 0; round < 5; ++round) {
        with.push_back(stillTick(place, orders, true));
        without.push_back(stillTick(place, orders, false));
    }
    report(name, median(with), median(without), "us", "at most 1.10");
}

}  // namespace

}  // namespace ruxi::levels

int main() {
    const ruxi::Options options{.headless = true, .home = "/tmp/ruxi-bench"};
    const ruxi::Engine engine(options);
    ruxi::setUpApp(options);
    ruxi::Log.debugMode = false;
    ruxi::levels::moving();
    ruxi::levels::still("tick with a pool at rest / without", "fountain", "fountain,target=fountain");
    ruxi::levels::still("pool, waves, fountain, rope off the screen / without", nullptr,
                        "water;rope,start=fountain,end=pond,texture=rope,fake=true");
}
