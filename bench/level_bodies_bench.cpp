// What running motions cost, and the two ways of destroying things.

#include "engine/app/engine.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "levels/destruction/destructible_group.h"
#include "levels/destruction/terrain.h"
#include "levels/exports/godot_loader.h"
#include "levels/exports/godot_sprite.h"
#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"
#include "lib/system/logger.h"
#include "measure.h"

namespace ruxi::levels {

namespace {

constexpr const char* yard = "assets/levels/export/breaking.json";
constexpr int rounds = 7;

double timeOf(const std::function<void()>& work) {
    const double begin = processorTime();
    work();
    return processorTime() - begin;
}

void moving() {
    constexpr int count = 100, ticks = 200;
    const Ref<LevelContext> ctx = new LevelContext;
    const Ref<Group> view = create<Group>();
    std::vector<Ref<DisplayObject>> movers;
    for (int i = 0; i < count; ++i) {
        const std::string motion = i % 2 ? "move_up_down" : "move_left_right";
        const std::string bounds = i % 2 ? "up=99999,down=99999" : "left=99999,right=99999";
        movers.push_back(createSprite(*view, {.isLevelTag = true,
                                              .width = 100,
                                              .height = 100,
                                              .placement = {.x = i * 2000.0},
                                              .customInfo = {{"onLoad", motion + ",speed=1," + bounds},
                                                             {"onCounter", "value=5;destroy"}}}));
        physics::addBody(*movers.back());
    }
    ctx->parser().parseAndRegister(movers);
    const auto oneTick = [] { return timeOf([] { engine().advance(ticks * tickTime); }) / ticks; };
    std::vector<double> whole, physicsAlone;
    for (int i = 0; i < rounds; ++i) {
        whole.push_back(oneTick());
        physics::pause();
        physicsAlone.push_back(whole.back() - oneTick());
        physics::resume();
    }
    report("tick with 100 motions and 100 counters / its physics", median(whole), median(physicsAlone), "ms",
           "at most 1.30");
    ctx->removeSelf();
    view->removeSelf();
}

void breaking() {
    std::vector<double> times;
    for (int i = 0; i < rounds; ++i) {
        const Ref<GodotLoader> piece = new GodotLoader(yard);
        const Ref<DisplayObject> wall = piece->spriteWithUniqueName("wall");
        TransitionManager transMgr;
        times.push_back(
            timeOf([&] { DestructibleGroup::replace(wall, {.gridW = 18}, transMgr)->blast({}, 1000); }));
        piece->removeSelf();
    }
    report("breaking a wall into 225 pieces / 25 ms", median(times), 25, "ms", "at most 1.00");
}

void carving() {
    constexpr int holes = 50;
    std::vector<double> times;
    for (int i = 0; i < rounds; ++i) {
        const Ref<GodotLoader> piece = new GodotLoader(yard);
        piece->addPhysics(0, 0);
        const Ref<GodotBezierTrack> ground = piece->spriteWithUniqueName("meadow").as<GodotBezierTrack>();
        Terrain terrain(ground, RenderTarget::replace(ground->parent()));
        const auto carve = [&](int hole) {
            terrain.createDestruction(Cutter::round({hole % 17 * 250.0, 1400 + hole / 17 * 300.0}, 100));
        };
        for (int hole = 1; hole < holes; ++hole) carve(hole);
        times.push_back(timeOf([&] { carve(holes); }));
        piece->removeSelf();
    }
    report("the fiftieth hole in one ground / 25 ms", median(times), 25, "ms", "at most 1.00");
}

}  // namespace

}  // namespace ruxi::levels

int main() {
    const ruxi::Engine engine({.headless = true, .home = "/tmp/ruxi-bench"});
    ruxi::Log.debugMode = false;
    ruxi::physics::start();
    ruxi::levels::moving();
    ruxi::levels::breaking();
    ruxi::levels::carving();
}
