/*
 * Checks display helpers and two pieces of plain calculation against results worked out by hand.
 * The mesh test changes one group step by step, so each step relies on the position left by the
 * one before. The others are tables of cases without shared state.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "lib/graphics/display.h"
#include "lib/graphics/mesh_group.h"
#include "lib/math/combinatorics.h"
#include "lib/math/geometry.h"

namespace ruxi {

namespace {

TEST(GraphicsTest, AMeshGroupKeepsItsOriginInTheMiddleAndItsVerticesInPlace) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-mesh"}};
    const Ref<Group> parent = create<Group>(50, 20);
    parent->xScale = 2;
    const std::vector<MeshVertex> square = {{100, 100}, {300, 100}, {300, 200}, {100, 200}};
    const Ref<MeshGroup> group =
        createIn<MeshGroup>(*parent, square, std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
    EXPECT_EQ((Vec2{group->x, group->y}), (Vec2{200, 150}));
    // The parent doubles x and adds 50, so 100 to 300 becomes 250 to 650. In y it just adds 20.
    EXPECT_EQ(group->contentBounds(), (Bounds{250, 120, 650, 220}));

    const std::vector<Vec2> moved = {{100, 100}, {340, 100}, {300, 200}, {100, 240}};
    group->setVertices(moved);
    // The box now spans 100 to 340 and 100 to 240. The group moves to its new middle, while
    // vertices that did not change stay where they show.
    EXPECT_EQ((Vec2{group->x, group->y}), (Vec2{220, 170}));
    EXPECT_EQ(group->contentBounds(), (Bounds{250, 120, 730, 260}));

    // A change within the same box shows too.
    const Ref<DisplayObject> mesh = &group->mesh();
    // In the parent this is (339, 102), just inside the corner at (340, 100). The local point
    // stays valid below because the next change leaves the origin alone.
    const Vec2 corner = mesh->contentToLocal({728, 122});
    EXPECT_TRUE(mesh->covers(corner));
    group->setVertices(std::vector<Vec2>{{100, 100}, {300, 100}, {340, 240}, {100, 240}});
    EXPECT_EQ((Vec2{group->x, group->y}), (Vec2{220, 170}));
    EXPECT_FALSE(mesh->covers(corner));

    // A turned group keeps what it shows in place, too.
    group->rotation = 90;
    const Bounds before = group->contentBounds();
    // The left edge goes out by 40, which after the turn points upwards. The group's own shift of
    // 20 has to be turned as well, or the lower edge would not stay.
    group->setVertices(std::vector<Vec2>{{100, 100}, {300, 100}, {340, 240}, {60, 240}});
    EXPECT_NEAR(group->contentBounds().yMax, before.yMax, 1e-6);
    EXPECT_NEAR(group->contentBounds().yMin, before.yMin - 40, 1e-6);
}

TEST(GraphicsTest, ZoomModes) {
    struct Case {
        ZoomMode mode;
        Vec2 large, small;  // factors for 200 x 100 and for 20 x 10 in a room of 100 x 100
    };
    // For 200 x 100 the factors that fit are 0.5 and 1. letterBox takes the smaller for both
    // directions, zoomEven the larger, and zoomStretch each for its own. The clamp modes never
    // enlarge, so the small picture keeps 1.
    const Case cases[] = {
        {ZoomMode::letterBox, {0.5, 0.5}, {5, 5}},    {ZoomMode::zoomEven, {1, 1}, {10, 10}},
        {ZoomMode::zoomStretch, {0.5, 1}, {5, 10}},   {ZoomMode::clamp, {0.5, 0.5}, {1, 1}},
        {ZoomMode::clampToWidth, {0.5, 0.5}, {1, 1}}, {ZoomMode::clampToHeight, {1, 1}, {1, 1}},
        {ZoomMode::zoomToWidth, {0.5, 0.5}, {5, 5}},  {ZoomMode::zoomToHeight, {1, 1}, {10, 10}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(static_cast<int>(test.mode));
        EXPECT_EQ(getObjectScaleValue({200, 100}, {100, 100}, test.mode), test.large);
        EXPECT_EQ(getObjectScaleValue({20, 10}, {100, 100}, test.mode), test.small);
        // An empty picture gets the factor 1, where a division by its size would have no result.
        EXPECT_EQ(getObjectScaleValue({0, 0}, {100, 100}, test.mode), (Vec2{1, 1}));
    }
}

TEST(GraphicsTest, BoxesFindTheirWayIntoAnArea) {
    const Bounds area{0, 0, 100, 100};
    // Each result is the shift that brings the box in. The third box is 110 wide and cannot fit,
    // so its left edge decides: -50, and not the -60 that its right edge would need.
    const std::pair<Bounds, Vec2> cases[] = {
        {{10, 10, 20, 20}, {0, 0}},
        {{-5, 95, 5, 105}, {5, -5}},
        {{50, -20, 160, 10}, {-50, 20}},
        {{-30, 0, 200, 100}, {30, 0}},  // wider than the area
    };
    for (const auto& [box, way] : cases) EXPECT_EQ(clampBoxInToBox(box, area), way);
}

TEST(GraphicsTest, CombinationsChangeTheirFirstPartFastest) {
    using Lists = std::vector<std::vector<char>>;
    EXPECT_EQ(cartesianProduct(Lists{{'a', 'b'}, {'1', '2'}}),
              (Lists{{'a', '1'}, {'b', '1'}, {'a', '2'}, {'b', '2'}}));
    // One empty part leaves nothing to combine, so there is no result at all, not even a shorter
    // one.
    EXPECT_TRUE(cartesianProduct(Lists{{'a'}, {}}).empty());
}

}  // namespace

}  // namespace ruxi
