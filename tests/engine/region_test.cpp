/*
 * Cuts shapes out of a rectangle and checks the remains by the number of parts and by the area of
 * their triangles. The first test takes single cuts of special shape, the second 250 grid cells
 * picked by seeded dice.
 */
#include "engine/geometry/region.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace ruxi {

namespace {

Region box(double left, double top, double right, double bottom) {
    return Region::of(Region::Ring{{left, top}, {right, top}, {right, bottom}, {left, bottom}});
}

// Takes each triangle's size whatever its winding. Overlapping triangles count twice, so an area
// that fits speaks against overlaps as well as gaps.
double areaOfTriangles(const Region& region) {
    double area = 0;
    for (const auto& [a, b, c] : region.triangles()) area += std::abs(cross(b - a, c - a)) / 2;
    return area;
}

TEST(Region, ACutLeavesHolesPartsOrNothing) {
    // The cut that crosses itself encloses two triangles of 60 * 30 / 2 = 900 each, which leaves
    // 8200. A flat ring or one with NAN must cut nothing.
    const struct {
        const char* name;
        Region cut;
        std::size_t parts;
        double area;
    } cases[] = {
        {"beside", box(200, 0, 300, 100), 1, 10000},
        {"hole", box(40, 40, 60, 60), 1, 9600},
        {"through", box(40, -10, 60, 110), 2, 8000},
        {"all", box(-1, -1, 101, 101), 0, 0},
        {"crossing itself", Region::of(Region::Ring{{20, 20}, {80, 80}, {80, 20}, {20, 80}}), 1, 8200},
        {"flat", Region::of(Region::Ring{{0, 50}, {50, 50}, {100, 50}}), 1, 10000},
        {"no number", Region::of(Region::Ring{{0, 0}, {NAN, 50}, {100, 50}}), 1, 10000},
    };
    for (const auto& [name, cut, parts, area] : cases) {
        const Region left = box(0, 0, 100, 100).minus(cut);
        EXPECT_EQ(left.parts().size(), parts) << name;
        EXPECT_NEAR(areaOfTriangles(left), area, 0.01) << name;
    }
}

TEST(Region, TrianglesCoverWhatManyHolesLeaveAndNothingElse) {
    Random dice(7);
    Region ground = box(0, 0, 600, 300);
    std::vector<std::vector<bool>> isGone(60, std::vector<bool>(30));
    double area = 600 * 300;
    // On a grid, so that holes touch at edges and corners.
    for (int i = 0; i < 250; ++i) {
        const int x = dice.whole(0, 59), y = dice.whole(0, 29);
        // A cell may be drawn again; its 100 counts once, and the second cut must change nothing.
        if (!isGone[x][y]) area -= 100;
        isGone[x][y] = true;
        ground = ground.minus(box(x * 10, y * 10, x * 10 + 10, y * 10 + 10));
    }
    EXPECT_NEAR(areaOfTriangles(ground), area, 0.1);
    for (const auto& [a, b, c] : ground.triangles()) {
        // The centre lies inside its triangle, off the grid lines, so the division by 10 finds the
        // right cell.
        const Vec2 centre = (a + b + c) * (1.0 / 3);
        ASSERT_TRUE(ground.contains(centre));
        ASSERT_FALSE(isGone[static_cast<int>(centre.x / 10)][static_cast<int>(centre.y / 10)]);
    }
}

}  // namespace

}  // namespace ruxi
