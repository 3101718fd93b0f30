/*
 * Tests the liquid solver by itself, with drops and convex solids placed by hand, then liquid as a
 * display object among bodies in a running world. The solver tests step it directly and read back
 * its places and velocities, and the speeds it gives the solids. The world tests pour liquid,
 * mostly into an open tank, and let the engine tick, often until the water sleeps. y grows
 * downwards, so a higher level is a smaller number.
 */
#include "engine/physics/liquid.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/shape.h"
#include "engine/physics/body.h"
#include "engine/physics/liquid/solver.h"
#include "engine/physics/world.h"

namespace ruxi::physics {

namespace {

constexpr double tick = 1.0 / 60;

// The y of the highest drop between two x.
double surfaceOf(std::span<const Vec2> drops, double left, double right) {
    // Returned as it is when no drop lies in the range, and then far from any real level.
    double top = 1e9;
    for (const Vec2 drop : drops)
        if (drop.x >= left && drop.x <= right) top = std::min(top, drop.y);
    return top;
}

// --- The solver alone

TEST(LiquidSolverTest, AColumnFlowsOutLevelAndKeepsItsVolume) {
    using liquid::Convex;
    liquid::Solver solver;
    // Rows of fifteen, twenty high, 12 apart: a column 180 wide and 240 high. The 0.1 keeps the
    // drops from standing in exact stacks.
    for (int i = 0; i < 15 * 20; ++i)
        solver.places.push_back({6 + i % 15 * 12 + i % 2 * 0.1, -6.0 - i / 15 * 12});
    solver.velocities.resize(solver.places.size());
    std::vector<liquid::Solid> tank{
        {.shapes = {Convex::box({-50, 0, 410, 50}), Convex::box({-50, -900, 0, 0}),
                    Convex::box({360, -900, 410, 0})}}};
    for (int i = 0; i < 480; ++i) solver.step(tick, {0, 1000}, tank);
    for (const Vec2 drop : solver.places) ASSERT_TRUE((Bounds{0, -130, 360, 0}.contains(drop)));
    // 300 drops of 12 by 12 cover 43,200, which is 120 deep over a width of 360. The centres of
    // the top row lie half a drop lower, at -114.
    EXPECT_NEAR(surfaceOf(solver.places, 0, 100), -114, 10);
    EXPECT_NEAR(surfaceOf(solver.places, 260, 360), -114, 10);
}

// Each shape has its top at y = 200, and a drop keeps 6 from a surface, hence 194. At a speed of
// 300 a step is 5 long, at 1e6 about 16,667, so a look at the place where the step ends would miss
// the shape.
TEST(LiquidSolverTest, NoSpeedCarriesADropThroughAShape) {
    const Vec2 edge[] = {{-500, 200}, {500, 200}}, middle{0, 250};
    for (const liquid::Convex& shape :
         {liquid::Convex(edge, 2), liquid::Convex(&middle, 1, 50), liquid::Convex::box({-9, 200, 9, 201})})
        for (const double speed : {300.0, 2000.0, 1e6}) {
            liquid::Solver solver;
            solver.places = {{0, 0}};
            solver.velocities = {{0, speed}};
            std::vector<liquid::Solid> solids{{.shapes = {shape}}};
            for (int i = 0; i < 60; ++i) solver.step(tick, {}, solids);
            EXPECT_NEAR(solver.places[0].y, 194, 1) << speed;
        }
}

// One step would take the drop from 13 to 3 off the box's left side, nearer than the 6 it keeps.
// It hits above the middle, so the push also turns the box clockwise. The drop's mass is 1 and the
// box's 1 / 0.25 = 4, so momentum is kept if v + 4 * V is still 600.
TEST(LiquidSolverTest, WhatADropLosesTheSolidGains) {
    liquid::Solver solver;
    solver.places = {{-53, -30}};
    solver.velocities = {{600, 0}};
    std::vector<liquid::Solid> box{
        {.shapes = {liquid::Convex::box({-40, -40, 40, 40})}, .inverseMass = 0.25, .inverseInertia = 1e-4}};
    solver.step(tick, {}, box);
    EXPECT_GT(box[0].velocity.x, 50);
    EXPECT_GT(box[0].spin, 0);
    EXPECT_NEAR(solver.velocities[0].x + 4 * box[0].velocity.x, 600, 1e-6);
}

TEST(LiquidSolverTest, TheGridFindsEveryNearPairOnceAndNoFarOne) {
    // A cluster about the origin, where the grid wraps, and one that falls into the same cells.
    std::vector<Vec2> points;
    for (int i = 0; i < 300; ++i) points.push_back({i * 37 % 101 - 50.0 + i % 2 * 1280, i * 53 % 89 - 44.0});
    std::size_t near = 0;
    // Counts by brute force, each pair once because j stays below i.
    for (std::size_t i = 0; i < points.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) near += dot(points[i] - points[j], points[i] - points[j]) < 100;
    liquid::CellGrid grid;
    std::vector<liquid::CellGrid::Pair> pairs;
    grid.sort(points, 10);
    grid.findPairs(pairs);
    EXPECT_EQ(pairs.size(), near);
    for (const auto [first, second] : pairs) ASSERT_LT(distance(points[first], points[second]), 10);
}

// --- In the world

struct LiquidTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-liquid"}};
    const Bounds pool{0, -144, 480, 0};

    LiquidTest() { start(); }

    Ref<Liquid> addTank() {
        const ChainShape walls{{{0, -900}, {0, 0}, {480, 0}, {480, -900}}};
        addBody(*create<Group>(), {.type = BodyType::fixed, .fixtures = {{.shape = walls}}});
        return create<Liquid>({.radius = 8});
    }
    Ref<Rect> addRaft(Vec2 place, double density, bool isSensor = false) {
        const Ref<Rect> raft = create<Rect>(place.x, place.y, 140, 60);
        addBody(*raft, {.fixtures = {{.density = density}}, .isSensor = isSensor});
        return raft;
    }
    // Gives up after 30 seconds, so water that never settles fails the test instead of hanging it.
    bool fallsAsleep(const Liquid& water) {
        for (int i = 0; i < 60 * 30 && !water.isAsleep(); ++i) engine.tick();
        return water.isAsleep();
    }
};

TEST_F(LiquidTest, LightThingsFloatHeavyOnesSinkAndAllSleepUntilSomethingComes) {
    const Ref<Liquid> water = addTank();
    water->fill(pool);
    EXPECT_EQ(water->drops().size(), 40u * 12);
    const Ref<Rect> raft = addRaft({120, -200}, 0.5);
    ASSERT_TRUE(fallsAsleep(*water));
    // At half density the raft's centre floats at the water line, which is half a drop, 6, above
    // the centres of the top drops.
    EXPECT_NEAR(raft->y, surfaceOf(water->drops(), 300, 480) - 6, 12);

    const long version = water->version();
    const double floatsAt = raft->y;
    addRaft({360, -300}, 1, true);
    engine.advance(2000);
    EXPECT_EQ(water->version(), version) << "a sensor fell through it";
    EXPECT_EQ(raft->y, floatsAt);

    const Ref<Rect> stone = addRaft({360, -300}, 4);
    engine.advance(600);
    // Checked before the wait below, which would return at once if the water had never woken.
    EXPECT_FALSE(water->isAsleep());
    ASSERT_TRUE(fallsAsleep(*water));
    EXPECT_GT(stone->y, -50);
    // The sunken stone takes up 140 * 60 = 8400, which lifts a level 480 wide by 17.5.
    EXPECT_LT(raft->y, floatsAt - 5) << "the stone has raised the level";
    EXPECT_EQ(water->drops().size(), 40u * 12);
}

TEST_F(LiquidTest, AFillLeavesOutSolidsAndAPauseHoldsWhatFloats) {
    const Ref<Liquid> water = addTank();
    const Ref<Rect> raft = addRaft({240, -144}, 0.5);
    water->fill(pool);
    water->isPaused = true;
    // A copy, since drops() shows the live ones.
    const std::vector<Vec2> filled(water->drops().begin(), water->drops().end());
    for (const Vec2 drop : filled) ASSERT_FALSE(raft->contentBounds().contains(drop));
    engine.advance(1000);
    EXPECT_TRUE(std::ranges::equal(water->drops(), filled));
    EXPECT_NEAR(raft->y, -144, 1);

    water->isPaused = false;
    ASSERT_TRUE(fallsAsleep(*water));
    water->removeSelf();
    EXPECT_EQ(dropCount(), 0);
    engine.advance(1000);
    EXPECT_NEAR(raft->y, -30, 3) << "nothing carries it any more";
}

TEST_F(LiquidTest, DropsEndWithTheirLifetimeOrALongFall) {
    const Ref<Liquid> water = addTank();
    water->drop({100, -10}, {}, {.lifetime = 5});
    water->drop({300, -10}, {});
    water->drop({-500, 0}, {});
    water->drop({std::nan(""), 0}, {});
    engine.advance(2000);
    EXPECT_EQ(water->drops().size(), 3u);
    engine.advance(2900);
    EXPECT_EQ(water->drops().size(), 2u);
    // The water sleeps while one lifetime still runs, so the next check shows that drops end in
    // their sleep too.
    EXPECT_TRUE(water->isAsleep());
    engine.advance(200);
    ASSERT_EQ(water->drops().size(), 1u);
    EXPECT_EQ(water->drops()[0].x, 300);
}

TEST_F(LiquidTest, TheBudgetMakesLargePoolsCoarserAndTakesTheOldestSingleDrop) {
    const Ref<Liquid> tap = create<Liquid>(), sea = create<Liquid>({.radius = 0, .imageRadius = 3});
    for (int i = 0; i < 1000; ++i) tap->drop({1.0 * i, 0}, {});
    sea->fill({0, 0, 10000, 1000});
    EXPECT_EQ(dropCount(), dropBudget);
    EXPECT_GT(sea->drops().size(), 5500u);
    EXPECT_NEAR(sea->localBounds()->width(), 10000, 60) << "the pictures have grown too";

    // A tap drop's x is its number, so the front tells which is the oldest left.
    const double oldest = tap->drops().front().x;
    sea->drop({}, {});
    EXPECT_EQ(dropCount(), dropBudget);
    EXPECT_EQ(tap->drops().front().x, oldest + 1);
    EXPECT_EQ(tap->drops().back().x, 999);
}

}  // namespace

}  // namespace ruxi::physics
