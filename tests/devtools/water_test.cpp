/*
 * Checks the water of the levels in a headless engine: the pond, the wave strips, the fountain,
 * single drops and the water effect on tracks. A test opens a level, moves the cart to a named
 * station or runs an order itself, and lets ticks pass. It then reads the display tree and the
 * physics world. Distance from the cart matters throughout, because water that is far off is
 * expected to rest, so the order of drives and waits is part of what is tested.
 */
#include "engine/particles/emitter.h"
#include "levels/exports/godot_bezier_track.h"
#include "levels/water/pool_view.h"
#include "levels/water/waves.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

using levels::PoolView;
using physics::Liquid;

struct WaterTest : YardFixture {
    // Walks the tree depth first, so a parent comes before its children and a match is still
    // searched for further matches inside it. Hidden objects are found too, as isVisible is not
    // asked here, unlike in shown().
    template <class T>
    static std::vector<Ref<T>> allShown(const Group& group = stage()) {
        std::vector<Ref<T>> found;
        for (const Ref<DisplayObject>& child : group.children()) {
            if (const Ref<T> one = child.as<T>()) found.push_back(one);
            if (const Ref<Group> inner = child.as<Group>())
                std::ranges::copy(allShown<T>(*inner), std::back_inserter(found));
        }
        return found;
    }
    Ref<PoolView> openPond() {
        openRoad({{"road/levelstart", "road/level6", "road/levelend"}, false});
        return allShown<PoolView>().at(0);
    }
    // y grows downwards, so the smallest y is the top of the water, and a splash makes the number
    // smaller.
    static double levelOf(const Liquid& water) { return water.localBounds()->yMin; }
};

TEST_F(WaterTest, ThePondWaitsFarAwayThenKeepsItsDropsAndLevelAndFallsAsleep) {
    const Ref<PoolView> pool = openPond();
    const Liquid& water = *pool->liquid();
    const std::size_t drops = water.drops().size();
    wait(2000);
    EXPECT_TRUE(water.isPaused);
    EXPECT_FALSE(pool->snapshot());
    EXPECT_NEAR(object("box1")->y, 1452, 2) << "it must not sink through frozen water";

    driveTo("fountain", 300);
    // The water has just woken up, so it gets five seconds to settle before its level is taken as
    // the measure for the long wait.
    wait(5000);
    const double level = levelOf(water);
    EXPECT_NEAR(level, 1455, 15);
    wait(60000);
    EXPECT_TRUE(water.isAsleep());
    EXPECT_EQ(water.drops().size(), drops);
    EXPECT_NEAR(levelOf(water), level, 5);
    // A larger y is deeper: at a level of 1455, a floating thing has to stay above 1485.
    for (const char* name : {"box1", "box2", "duck"}) EXPECT_LT(object(name)->y, level + 30) << name;
    EXPECT_NEAR(object("duck")->rotation, 0, 10);

    ASSERT_TRUE(pool->snapshot());
    EXPECT_NEAR(pool->alpha, 180 / 255.0, 1e-3);
    EXPECT_LT(pool->snapshot()->width(), water.localBounds()->width())
        << "only a part of the pond can be seen";
    // Water that sleeps must not be painted again, so the texture keeps its version.
    const auto painted = pool->snapshot()->texture()->version();
    wait(500);
    EXPECT_EQ(pool->snapshot()->texture()->version(), painted);
    // Closed here and not left to the destructor, so that the count can be read. The test still
    // holds the pool, so the drops have to go with the level and not with the last reference.
    close();
    EXPECT_EQ(physics::dropCount(), 0);
}

TEST_F(WaterTest, TheCartMakesAWaveAndGetsOutOnEitherSide) {
    const Ref<PoolView> pool = openPond();
    const Liquid& water = *pool->liquid();
    const double level = levelOf(water), middle = object("pond")->x;
    driveTo("fountain");
    double crest = level;
    for (const int direction : {1, -1}) {
        // Multiplying by the direction lets one condition serve both sides: at 1500 left of the
        // middle, -1500 * -1 is 1500 again. The limit of 150 steps ends the loop if the cart gets
        // stuck, and the crest is read after each step. The second run starts where the first one
        // ended, so it crosses the whole pond.
        for (int i = 0; i < 150 && (cartPlace().x - middle) * direction < 1500; ++i) {
            hold(direction, 100);
            crest = std::min(crest, levelOf(water));
        }
        EXPECT_GE((cartPlace().x - middle) * direction, 1500);
    }
    EXPECT_LT(crest, level - 60);
    driveTo("fountain", 300);
    wait(8000);
    const auto isInPond = [&](Vec2 drop) { return drop.y > groundY && drop.y < 1625; };
    EXPECT_GT(std::ranges::count_if(water.drops(), isInPond), 0.75 * water.drops().size())
        << "only a splash is left on the road";
    EXPECT_TRUE(std::ranges::none_of(water.drops(), [](Vec2 drop) { return drop.y > 1625; }))
        << "in the ground";
}

TEST_F(WaterTest, WavesAreRecycledAndStandOffTheScreen) {
    struct Case {
        const char* order;
        std::size_t strips;
        // The back strips move 600 in 200 ticks and the front ones 1200. Strips are 993 apart, and
        // one that is recycled shifts the leftmost place by 993: going left, the back row ends at
        // 993 - 600 = 393 from its start.
        double backMove, frontMove;  // of the leftmost strips, in 200 ticks
    };
    const Case cases[] = {{"water,dir=-1", 3, 993 - 600, 2 * 993 - 1200},
                          {"water,amount=2", 5, 600 - 993, 1200 - 2 * 993},
                          {"water,amount=-5,dir=0", 2, 0, 0}};
    for (const Case& one : cases) {
        open("trials/wet");
        const Ref<DisplayObject> target = object("start");
        target->xScale = 1;
        // The second order meets waves that are already there and must change nothing, neither the
        // number of objects nor the strips.
        run(one.order + std::string(";water,amount=9"));
        ASSERT_EQ(allShown<levels::Waves>().size(), 2u) << "the yard's own, and one more";
        // The waves are the sibling just before their target, which puts them behind it.
        const Ref<levels::Waves> waves =
            target->parent()->child(target->parent()->indexOf(target.get()) - 1).as<levels::Waves>();
        ASSERT_TRUE(waves);
        for (int i = 0; i < 200; ++i) engine.tick();
        ASSERT_EQ(waves->back().size(), one.strips);
        EXPECT_EQ(waves->back().front()->x, target->x - 993 + one.backMove) << one.order;
        EXPECT_EQ(waves->front().front()->x, target->x - 993 + one.frontMove) << one.order;
        EXPECT_EQ(waves->front().back()->x - waves->front().front()->x, 993.0 * (one.strips - 1));
    }
    driveTo("drip");
    wait(3000);
    const Ref<DisplayObject> strip = allShown<levels::Waves>().front()->back().front();
    const double x = strip->x;
    wait(100);
    EXPECT_EQ(strip->x, x);
}

TEST_F(WaterTest, AFountainSpraysWhileItPlaysAndIsSeen) {
    open("trials/wet");
    run("fountain,play=true", "fountain");
    wait(500);
    const Ref<Emitter> emitter = allShown<Emitter>().at(0);
    EXPECT_FALSE(emitter->isActive());
    driveTo("spray");
    wait(2000);
    EXPECT_GT(emitter->particles().size(), 5u);
    EXPECT_EQ(allShown<Emitter>().size(), 1u);
    EXPECT_NEAR(emitter->localToContent({}).y, object("fountain")->contentBounds().yMin, 1);
    run("fountain,play=false", "fountain");
    wait(100);
    EXPECT_FALSE(emitter->isActive());
}

TEST_F(WaterTest, DropsShareALiquidByKeyAndDripOnlyNearTheScreen) {
    open("trials/wet");
    const auto dropsIn = [&](int ticks) {
        const int before = physics::dropCount();
        for (int i = 0; i < ticks; ++i) engine.tick();
        return physics::dropCount() - before;
    };
    driveTo("pour");
    EXPECT_EQ(physics::dropCount(), 20 * 20);
    driveTo("drip");
    wait(1000);
    EXPECT_EQ(allShown<Liquid>().size(), 1u);
    // One drop in three ticks. Ticks are counted here because a wait in time would not give an
    // exact number.
    EXPECT_EQ(dropsIn(30), 10);
    host->togglePause();
    EXPECT_EQ(dropsIn(30), 0);
    host->togglePause();
    driveTo("start");
    wait(3000);
    EXPECT_EQ(dropsIn(30), 0);

    run("particle,key=milk");
    EXPECT_EQ(allShown<Liquid>().size(), 2u);
    EXPECT_THROW(run("particle,key=other,filename=../secret.png"), ProgramError);

    physics::addBody(*object("block"), {.type = physics::BodyType::fixed});
    // The capture encloses this one order, which has to report the problem without throwing.
    testing::internal::CaptureStderr();
    run("waterpool", "block");
    EXPECT_NE(testing::internal::GetCapturedStderr().find("waterpool makes no drop in block"),
              std::string::npos);
    ctx().removeSelf();
    EXPECT_EQ(physics::dropCount(), 0);
}

TEST_F(WaterTest, ATrackFlowsAndOtherTargetsAreLeftAlone) {
    open("export/sublevels.json");
    run("shader_water;shader_water,target=meadow,amplitude=0.5,cycle=2");
    const auto effectOf = [&](const char* name) {
        return object(name)
            .as<levels::GodotBezierTrack>()
            ->track->child(0)
            .as<levels::TrackMesh>()
            ->fill.effect;
    };
    EXPECT_EQ(effectOf("brook").value("direction"), 2);
    // The effect does not get the numbers of the order as they stand: amplitude 0.5 arrives as 5,
    // and cycle 2 as 1 / 2 = 0.5.
    EXPECT_EQ(effectOf("meadow").value("amplitude"), 5);
    EXPECT_EQ(effectOf("meadow").value("cycle_time"), 0.5);
}

}  // namespace
}  // namespace ruxi::devtools
