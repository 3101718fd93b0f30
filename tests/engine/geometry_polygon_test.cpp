/*
 * Pins down the polygon code with small figures whose results can be worked out by hand.
 * SimplePolygon::make() comes first, since the tests for contains(), centroid() and meetings()
 * build on what it returns; triangulate(), the hull, the simplifying and the curves take bare
 * lists of points. Most comparisons are exact, so the order of the points and the corner a list
 * starts with count too.
 */
#include "engine/geometry/polygon.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/geometry/curve.h"

namespace ruxi {
namespace {

using Points = std::vector<Vec2>;

// The triangles come as one flat list of indexes, three to each. Every area is taken as positive,
// so triangles that overlap add up to too much instead of cancelling out.
double area(const Points& points, std::span<const std::uint32_t> triangles) {
    double sum = 0;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        const Vec2 a = points[triangles[i]], b = points[triangles[i + 1]], c = points[triangles[i + 2]];
        sum += std::abs(cross(b - a, c - a)) / 2;
    }
    return sum;
}

// The kept corners run in the direction of the first box, whichever way they were given. Crossed
// edges are refused, but a corner that only touches an edge, such as {5, 0} on the edge from {0,
// 0} to {10, 0}, is kept.
TEST(GeometryPolygonTest, PointsInLineGoAndAllRunOneWay) {
    const struct {
        const char* what;
        Points given, kept;  // nothing kept: refused
    } cases[] = {
        {"a box", {{0, 0}, {10, 0}, {10, 10}, {0, 10}}, {{0, 0}, {10, 0}, {10, 10}, {0, 10}}},
        {"the other way round", {{0, 10}, {10, 10}, {10, 0}, {0, 0}}, {{0, 0}, {10, 0}, {10, 10}, {0, 10}}},
        {"points in line, one twice",
         {{0, 0}, {5, 0}, {10, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 5}},
         {{0, 0}, {10, 0}, {10, 10}, {0, 10}}},
        {"a spike",
         {{0, 0}, {10, 0}, {10, 10}, {10, 20}, {10, 10}, {0, 10}},
         {{0, 0}, {10, 0}, {10, 10}, {0, 10}}},
        {"a line", {{0, 0}, {5, 5}, {10, 10}}, {}},
        {"crossed edges", {{0, 0}, {10, 10}, {10, 0}, {0, 10}}, {}},
        {"a corner that touches an edge",
         {{0, 0}, {10, 0}, {10, 10}, {5, 0}, {0, 10}},
         {{0, 0}, {10, 0}, {10, 10}, {5, 0}, {0, 10}}},
    };
    for (const auto& given : cases) {
        const auto polygon = SimplePolygon::make(given.given);
        EXPECT_EQ(polygon ? polygon->vertices() : Points(), given.kept) << given.what;
    }
}

// For the box this means x from 0 up to but without 10, and y above 0 up to and including 10, so
// of two boxes that share a side only one holds a point on it. In the arrow, {2, 5} lies in the
// notch, whose tip is at {4, 5}.
TEST(GeometryPolygonTest, LeftAndLowerEdgesAreInside) {
    const auto box = SimplePolygon::make({{0, 0}, {10, 0}, {10, 10}, {0, 10}});
    const auto arrow = SimplePolygon::make({{0, 0}, {10, 5}, {0, 10}, {4, 5}});
    const struct {
        const SimplePolygon& polygon;
        Vec2 point;
        bool isInside;
    } cases[] = {
        {*box, {5, 5}, true},   {*box, {0, 5}, true},    {*box, {5, 10}, true},    {*box, {10, 5}, false},
        {*box, {5, 0}, false},  {*box, {-1, 10}, false}, {*box, {11, 5}, false},   {*arrow, {2, 5}, false},
        {*arrow, {5, 5}, true}, {*arrow, {1, 1}, true},  {*arrow, {-1, 5}, false},
    };
    for (const auto& [polygon, point, isInside] : cases)
        EXPECT_EQ(polygon.contains(point), isInside) << point.x << ", " << point.y;
    EXPECT_EQ(box->centroid(), (Vec2{5, 5}));
}

TEST(GeometryPolygonTest, SegmentsMeetEdgesWhereTheyTouch) {
    const auto box = SimplePolygon::make({{0, 0}, {10, 0}, {10, 10}, {0, 10}});
    const auto through = box->meetings({-10, 5}, {10, 5});
    ASSERT_EQ(through.size(), 2u);
    EXPECT_EQ(through[1].point, (Vec2{10, 5}));
    EXPECT_EQ(through[0].point, (Vec2{0, 5}));
    // The share is how far along the segment the meeting lies: 10 of 20 units. Meetings come in
    // that order, and one at the very end of the segment counts.
    EXPECT_EQ(through[0].share, 0.5);
    // The edge that closes the ring runs from the last corner, 3, back to corner 0.
    EXPECT_EQ(std::pair(through[0].vertex, through[0].nextVertex), std::pair(3, 0));

    const struct {
        const char* what;
        Vec2 from, to;
        Points points;
    } cases[] = {
        {"inside", {2, 2}, {8, 8}, {}},
        {"beside, in line with an edge", {12, 0}, {20, 0}, {}},
        {"along an edge", {-5, 0}, {5, 0}, {{0, 0}, {0, 0}}},
        {"from the middle of an edge along it", {4, 0}, {20, 0}, {{4, 0}, {10, 0}}},
        {"a point on an edge", {4, 0}, {4, 0}, {{4, 0}}},
        {"ending on an edge", {5, 5}, {5, 10}, {{5, 10}}},
    };
    // An edge that the segment runs along gives one meeting, where the two first touch. From {-5,
    // 0} to {5, 0} the corner {0, 0} therefore appears twice, once for each edge that ends there.
    for (const auto& given : cases) {
        Points points;
        for (const Meeting& meeting : box->meetings(given.from, given.to)) points.push_back(meeting.point);
        EXPECT_EQ(points, given.points) << given.what;
    }
}

TEST(GeometryPolygonTest, TrianglesCoverTheWholeFigureOnce) {
    Points comb{{0, 0}};
    // Twenty teeth with deep gaps make 42 corners, so 40 triangles and 120 indexes. The area is
    // 10750 in either direction.
    for (int tooth = 0; tooth < 20; ++tooth) {
        comb.push_back({tooth * 10.0, 100});
        comb.push_back({tooth * 10.0 + 5, 10});
    }
    comb.push_back({200, 0});
    for (const Points& points : {comb, Points(comb.rbegin(), comb.rend())}) {
        const auto triangles = triangulate(points);
        ASSERT_EQ(triangles.size(), (points.size() - 2) * 3);
        double doubled = 0;
        for (std::size_t i = 0; i < points.size(); ++i)
            doubled += cross(points[i], points[(i + 1) % points.size()]);
        EXPECT_NEAR(area(points, triangles), std::abs(doubled) / 2, 1e-9);
    }
}

TEST(GeometryPolygonTest, ShapesOfPoints) {
    // This star turns the same way at every corner and still crosses itself, so looking at the
    // turns alone would call it convex.
    const Points star{{0, -10}, {6, 8}, {-10, -3}, {10, -3}, {-6, 8}};
    EXPECT_FALSE(isConvex(star));
    EXPECT_FALSE(isConvex(Points{{0, 0}, {10, 5}, {0, 10}, {4, 5}}));
    EXPECT_TRUE(isConvex(Points{{0, 0}, {0, 10}, {5, 12}, {10, 10}, {10, 0}}));
    EXPECT_EQ(convexHull({{5, 5}, {10, 10}, {0, 0}, {10, 0}, {5, 0}, {0, 10}, {0, 0}}),
              (Points{{0, 0}, {10, 0}, {10, 10}, {0, 10}}));
    // With a tolerance of 1, {5, 0.9} and {9.5, 15} lie 0.9 and 0.5 off the simplified line and
    // go, while the corner {10, 0} stays.
    EXPECT_EQ(simplifyLine(Points{{0, 0}, {5, 0.9}, {10, 0}, {10, 10}, {9.5, 15}, {10, 20}}, 1),
              (Points{{0, 0}, {10, 0}, {10, 20}}));
    // Two pieces mean one point halfway. For the quadratic curve it is a quarter of each end plus
    // half of the control point: 5 + 2.5 across and 2.5 down.
    EXPECT_EQ(quadraticCurve({0, 0}, {10, 0}, {10, 10}, 2), (Points{{0, 0}, {7.5, 2.5}, {10, 10}}));
    EXPECT_EQ(cubicCurve({0, 0}, {0, 8}, {8, 8}, {8, 0}, 2), (Points{{0, 0}, {4, 6}, {8, 0}}));
}

}  // namespace
}  // namespace ruxi
