// What water costs: a pool that the cart ploughs through, one at rest, and all of it off the screen.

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

    void run(const std::string& orders, double shift = 0) {
        const double depth = rows * spacing;
        runActions(*ctx, orders, createIn<Rect>(*view, shift + width / 2, floorY - depth / 2, width, depth));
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

void still(const char* name, const std::string& orders, double shift) {
    Basin basin(3000);
    ticks(300);
    const double without = median(ticks(2000));
    basin.run(orders, shift);
    ticks(2000);
    report(name, median(ticks(2000)) * 1000, without * 1000, "us", "at most 1.10");
}

}  // namespace

}  // namespace ruxi::levels

int main() {
    const ruxi::Options options{.headless = true, .home = "/tmp/ruxi-bench"};
    const ruxi::Engine engine(options);
    ruxi::setUpApp(options);
    ruxi::Log.debugMode = false;
    ruxi::levels::moving();
    ruxi::levels::still("tick with a pool at rest / without", "waterpool,gravityScale=1", 0);
    ruxi::levels::still("pool, waves, fountain off the screen / without",
                        "waterpool;water;fountain,play=true", 10000);
}
