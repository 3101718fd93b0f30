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
#include "physics_watch.h"
#include "shown_stage.h"

namespace ruxi::level_bodies_bench {

namespace {

using namespace levels;

// Must contain the sprites that are asked for by name below: the wall for breaking and the meadow
// for carving.
constexpr const char* yard = "assets/levels/export/breaking.json";
constexpr int rounds = 7;

void moving(Engine& engine) {
    // Even movers go sideways and odd ones up and down, 50 of each. They start 2,000 apart and are
    // 100 wide, which leaves 1,900 between neighbours.
    constexpr int count = 100, ticks = 1400;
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
    PhysicsWatch physics;
    ctx->parser().parseAndRegister(movers);
    // Started only after the parsing, so that the watch covers the same ticks as ownCost and the
    // two figures can be compared.
    physics.start();
    const double whole = ownCost([&] { engine.advance(ticks * tickTime); });
    report("a tick with 100 motions and 100 counters / its physics", {whole / ticks, physics.time() / ticks},
           "ms", atMost(1.3));
    // The engine goes on to serve breaking and carving, whose figures would otherwise contain
    // these movers.
    ctx->removeSelf();
    view->removeSelf();
}

// With the first picture of the pieces.
void breaking() {
    std::vector<double> times;
    ShownStage window;
    for (int i = 0; i < rounds; ++i) {
        // The wall is replaced by its pieces, so each round needs a newly loaded yard.
        const Ref<GodotLoader> piece = new GodotLoader(yard);
        const Ref<DisplayObject> wall = piece->spriteWithUniqueName("wall");
        TransitionManager transMgr;
        // Paints the whole yard before the clock starts, so that the first picture of the yard
        // itself is not charged to the breaking.
        window.paint();
        times.push_back(cost([&] {
            DestructibleGroup::replace(wall, {.gridW = 18}, transMgr)->blast({}, 1000);
            window.paint();
        }));
        piece->removeSelf();
    }
    report("breaking a wall into 225 pieces, with their first picture", median(times), "ms", atMost(25));
}

void carving() {
    constexpr int holes = 50;
    std::vector<double> carvings, pictures;
    ShownStage window;
    for (int i = 0; i < rounds; ++i) {
        const Ref<GodotLoader> piece = new GodotLoader(yard);
        piece->addPhysics(0, 0);
        const Ref<GodotBezierTrack> ground = piece->spriteWithUniqueName("meadow").as<GodotBezierTrack>();
        Terrain terrain(ground, levels::RenderTarget::replace(ground->parent()));
        const auto carve = [&](int hole) {
            // Holes lie in rows of 17, and hole / 17 is a division of integers. Hole 1 is at (250,
            // 1400), hole 17 at (0, 1700), and hole 50 at (4000, 2000), as 50 % 17 is 16 and 50 /
            // 17 is 2.
            terrain.createDestruction(Cutter::round({hole % 17 * 250.0, 1400 + hole / 17 * 300.0}, 100));
        };
        const auto show = [&] {
            terrain.rt()->update();
            window.paint();
        };
        // Makes holes 1 to 49 without measuring them. Each is shown before the next is carved, so
        // the picture measured below has only the fiftieth to take in.
        for (int hole = 1; hole < holes; ++hole) {
            carve(hole);
            show();
        }
        // The carving and its picture are timed apart, and in this order, since the picture shows
        // what the carving has just changed.
        carvings.push_back(cost([&] { carve(holes); }));
        pictures.push_back(cost(show));
        piece->removeSelf();
    }
    report("the fiftieth hole in one ground, without its picture", median(carvings), "ms", atMost(40));
    report("  its picture", median(pictures), "ms", atMost(40));
}

const Bench bench("level_bodies", [](const Options& options) {
    Engine engine(options);
    Log.debugMode = false;
    // The physics must run before moving adds its bodies. All three measurements share it.
    physics::start();
    moving(engine);
    breaking();
    carving();
});

}  // namespace

}  // namespace ruxi::level_bodies_bench
