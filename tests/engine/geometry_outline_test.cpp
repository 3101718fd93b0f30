/*
 * Checks that outline() turns a picture's opacity into one polygon around its largest opaque area.
 * Tests describe a picture as a function of column and row, outlineOf() paints it into RGBA bytes,
 * and the ring that comes back is judged by its corners, its signed area or SimplePolygon::make().
 */
#include "engine/geometry/outline.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <numeric>

#include "engine/geometry/polygon.h"

namespace ruxi {
namespace {

using IsOpaque = std::function<bool(int column, int row)>;

std::vector<Vec2> outlineOf(int size, double units, double coarseness, const IsOpaque& isOpaque) {
    std::vector<unsigned char> rgba(size * size * 4, 0);
    // Only alpha differs, and by the smallest step there is: 128 has to count as opaque and 127 as
    // clear.
    for (int i = 0; i < size * size; ++i) rgba[i * 4 + 3] = isOpaque(i % size, i / size) ? 128 : 127;
    return outline({rgba, size, size, units, units}, coarseness);
}

// Half the sum of the cross products of neighbouring corners, the last paired with the first. It
// is signed: the 80 by 40 box expected below gives +3200, and its corners in reverse would give
// -3200.
double area(const std::vector<Vec2>& ring) {
    double sum = 0;
    for (std::size_t i = 0; i < ring.size(); ++i) sum += cross(ring[i], ring[(i + 1) % ring.size()]) / 2;
    return sum;
}

TEST(GeometryOutlineTest, TracesTheLargestAreaInUnits) {
    const auto ring = outlineOf(64, 128, 4, [](int x, int y) {
        // A pixel is 2 units wide here, so columns 10 to 49 become 20 to 100. The hole leaves no
        // trace in the ring, and the 25 pixels in the corner lose to the box's 750.
        const bool isBox = x >= 10 && x < 50 && y >= 20 && y < 40;
        const bool isHole = x >= 20 && x < 30 && y >= 25 && y < 30;
        return (isBox && !isHole) || (x < 5 && y < 5);
    });
    EXPECT_EQ(ring, (std::vector<Vec2>{{20, 40}, {100, 40}, {100, 80}, {20, 80}}));
    EXPECT_TRUE(outlineOf(8, 8, 4, [](int, int) { return false; }).empty());
}

// Whatever the picture and the coarseness, the answer is a polygon to build on.
TEST(GeometryOutlineTest, AnswersASimplePolygonForAnyPicture) {
    const struct {
        const char* what;
        IsOpaque isOpaque;
    } pictures[] = {
        {"one pixel", [](int x, int y) { return x == 7 && y == 9; }},
        {"a thin slanted line", [](int x, int y) { return x == y; }},
        {"a chessboard", [](int x, int y) { return (x + y) % 2 == 0; }},
        {"everything", [](int, int) { return true; }},
        {"a ring", [](int x, int y) { return std::abs(std::hypot(x - 32, y - 32) - 25) < 2; }},
        {"a spiral",
         [](int x, int y) {
             const double turn = std::atan2(y - 32, x - 32) / (2 * pi);
             // The added 1 keeps fmod's argument positive, since turn goes up to 0.5 where the
             // distance is small.
             return std::fmod(std::hypot(x - 32, y - 32) / 10 - turn + 1, 1) < 0.4;
         }},
        {"noise", [](int x, int y) { return (x * 7919 + y * 104729 + x * y * 31) % 97 < 50; }},
    };
    for (const auto& picture : pictures)
        for (const double coarseness : {4, 8, 16, 32}) {
            const auto ring = outlineOf(64, 64, coarseness, picture.isOpaque);
            ASSERT_GE(ring.size(), 3u) << picture.what << ", " << coarseness;
            EXPECT_TRUE(SimplePolygon::make(ring)) << picture.what << ", " << coarseness;
            EXPECT_GT(area(ring), 0) << picture.what << ", " << coarseness;
        }
}

TEST(GeometryOutlineTest, CoarserMeansFewerPoints) {
    const IsOpaque disc = [](int x, int y) { return std::hypot(x - 99.5, y - 99.5) < 90; };
    std::size_t before = 1000;
    for (const double coarseness : {4, 8, 16, 32}) {
        const auto ring = outlineOf(200, 200, coarseness, disc);
        EXPECT_LT(ring.size(), before);
        // The allowed error grows with the coarseness, from 4% of the disc's area at 4 to 32% at
        // 32.
        EXPECT_NEAR(area(ring) / (pi * 90 * 90), 1, coarseness / 100);
        before = ring.size();
    }
}

}  // namespace
}  // namespace ruxi
