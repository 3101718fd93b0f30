/*
 * Checks how the points of a finger become dabs and meshes. SmoothLine turns points into evenly
 * spaced samples, stampsAlong gives a brush's dabs along a way, and drawPointsDirectly and
 * LineStrip build meshes. Between them stand the rules by which a preset sets the size, spacing,
 * spray and mode of a BaseBrush. Chance comes in through a Random that the caller passes, so equal
 * seeds can be compared.
 */
#include <cmath>

#include "strokes/line/brush_objects.h"
#include "strokes/line/line_strip.h"
#include "strokes_fixture.h"

namespace ruxi {

namespace {

// Keeps the positions alone, so that two batches can be compared without their angles, sizes and
// tints.
std::vector<Vec2> places(const StampBatch& batch) {
    std::vector<Vec2> all;
    for (const Stamp& stamp : batch.stamps) all.push_back({stamp.x, stamp.y});
    return all;
}

// A full turn is 65536, so a stored 16384 is 90 degrees.
double angleOf(const Stamp& stamp) {
    return stamp.angle * 360.0 / 65536;
}

// The line runs from the middle of the first two points to the middle of the last two. Points at
// 0, 4, 8 and 12 have their middles at 2, 6 and 10. With a distance of 4 the samples are 2 and 6,
// and the one at the very end is held back. A repeated point changes nothing.
TEST(SmoothLine, LiesBetweenTheMiddlesOfPoints) {
    struct Case {
        std::vector<Vec2> points;
        double distance;
        std::vector<Vec2> samples;
    };
    const Case cases[] = {
        {{{0, 0}, {10, 0}}, 2, {}},            // two points have one middle
        {{{0, 0}, {10, 0}, {20, 0}}, 20, {}},  // a lone sample waits
        {{{0, 0}, {10, 0}, {20, 0}}, 5, {{5, 0}, {10, 0}}},
        {{{0, 0}, {10, 0}, {10, 0}, {20, 0}}, 5, {{5, 0}, {10, 0}}},
        {{{0, 0}, {4, 0}, {8, 0}, {12, 0}}, 4, {{2, 0}, {6, 0}}},
    };
    // Samples may lie about one unit off, hence the limit of 1.01.
    for (const Case& each : cases) {
        SmoothLine line;
        for (const Vec2 point : each.points) line.add(point);
        const std::vector<Vec2> samples = line.takeSamples(each.distance);
        ASSERT_EQ(samples.size(), each.samples.size());
        for (std::size_t i = 0; i < samples.size(); ++i)
            EXPECT_LT(distance(samples[i], each.samples[i]), 1.01) << i;
    }
}

// A finger is drawn as it moves; a recording all at once. Both must lie alike,
// but for the first place of each movement, which always gets a dab.
TEST(SmoothLine, KeepsItsDistanceFromMovementToMovement) {
    SmoothLine line;
    std::vector<Vec2> all;
    for (int i = 0; i <= 200; ++i) {
        line.add({i * 7.0, 40 * std::sin(i / 9.0)});
        // Samples are taken after every point, so the distance left over must carry on to the next
        // call. The way is some 1500 units long, which makes about 77 samples at 20 units. One
        // sample for each movement would make about 200 and break the upper limit below.
        for (const Vec2 sample : line.takeSamples(20)) all.push_back(sample);
    }
    ASSERT_GT(all.size(), 60u);
    for (std::size_t i = 1; i < all.size(); ++i) EXPECT_LT(distance(all[i - 1], all[i]), 22) << i;
    EXPECT_LT(all.size(), 150u);
}

TEST_F(StrokesTest, DabsFollowTheBrush) {
    Random random(3);
    BaseBrush brush({"brush_test04", 40, {1, 0, 0, 0.5}});
    const std::vector<Vec2> down = {{0, 0}, {0, 10}, {0, 20}};
    const StampBatch tracked = stampsAlong(brush, down, random);
    ASSERT_EQ(tracked.stamps.size(), 3u);
    // The way leads straight down, which is 90 degrees. The half size counts in sixteenths of a
    // unit: half of 40 is 20, stored as 320. Red fills the lowest byte of the tint, while the
    // opacity of 0.5 is kept apart as half of 65536.
    for (const Stamp& stamp : tracked.stamps) {
        EXPECT_NEAR(angleOf(stamp), 90, 0.01);
        EXPECT_EQ(stamp.halfSize, 20 * 16);
        EXPECT_EQ(stamp.tint, 255u);
        EXPECT_NEAR(stamp.alpha, 32768, 1);
    }
    // A single point has no direction, so its dab is not turned.
    EXPECT_EQ(angleOf(stampsAlong(brush, std::vector<Vec2>{{5, 5}}, random).stamps[0]), 0);

    brush = BaseBrush({"brush_test02", 10, {}});  // 14 or 15 units to each side at most, twice over
    const StampBatch sprayed = stampsAlong(brush, down, random);
    // Three places, sprayed twice, make six dabs. They come pass by pass, so i % 3 finds the place
    // of each. The spray scatters across the way only, which leaves y exact.
    ASSERT_EQ(sprayed.stamps.size(), 6u);
    for (int i = 0; i < 6; ++i) {
        EXPECT_FLOAT_EQ(sprayed.stamps[i].y, static_cast<float>(down[i % 3].y));
        EXPECT_LE(std::abs(sprayed.stamps[i].x), 15);
    }

    brush = BaseBrush({"brushEraser", 30, {}});
    EXPECT_EQ(stampsAlong(brush, down, random).blendMode, BlendMode::erase);
    brush.setMode(BrushMode::draw);
    brush.colorChange = true;
    const StampBatch rainbow = stampsAlong(brush, down, random);
    EXPECT_NE(rainbow.stamps[0].tint, rainbow.stamps[1].tint);

    // The same chance gives the same dabs.
    Random one(9), other(9);
    // At 90 this brush sprays, so its places do depend on chance.
    brush = BaseBrush({"brush_test06", 90, {}});
    EXPECT_EQ(places(stampsAlong(brush, down, one)), places(stampsAlong(brush, down, other)));
}

TEST_F(StrokesTest, SizesFollowThePreset) {
    struct Case {
        const char* name;
        double asked, size, dab;
        bool isSpray;
    };
    // brush_test06 is a single dab up to 60 and a spray of dabs about a sixth as large above that:
    // 120 gives 20. A size below 1 is raised to 1, brush_stars1 turns 20 into 100, and an unknown
    // name keeps the size asked for.
    const Case cases[] = {
        {"brush_test06", 60, 60, 60, false},   {"brush_test06", 61, 61, 10, true},
        {"brush_test06", 120, 120, 20, true},  {"brush_test04", 0.2, 1, 1, false},
        {"brush_stars1", 20, 100, 100, false}, {"no such brush", 26, 26, 26, false},
    };
    for (const Case& each : cases) {
        BaseBrush brush({each.name, each.asked, {}});
        EXPECT_EQ(brush.getSize(), each.size) << each.name << each.asked;
        EXPECT_EQ(brush.dabSize(), each.dab) << each.name << each.asked;
        EXPECT_EQ(brush.randomSpread.has_value(), each.isSpray) << each.name << each.asked;
    }
    BaseBrush brush({"brush_test06", 120, {}});
    EXPECT_EQ(brush.name, "brush_test06");
    brush.setSizeScale(0.5);  // of its own 64, spray or not
    EXPECT_EQ(brush.getSize(), 32);
    EXPECT_FALSE(brush.randomSpread);
    EXPECT_GE(brushPresets().size(), 37u);  // saved drawings name them, so none is ever taken out
    EXPECT_EQ(findBrushPreset("fur").module, "brush02");
    EXPECT_EQ(findBrushPreset("ps1").spacing, 0.5);
}

// Loading a preset replaces just what that preset sets, so values from the presets loaded before
// it can remain.
TEST_F(StrokesTest, BrushKeepsWhatAPresetLeavesOpen) {
    BaseBrush brush;
    brush.loadPreset(findBrushPreset("brush_circles"));
    brush.loadPreset(findBrushPreset("brush02"));
    brush.setMode(BrushMode::erase);
    brush.loadPreset(findBrushPreset("brush04"));
    EXPECT_TRUE(brush.randomDirection);
    EXPECT_EQ(brush.alphaValue, 0.5);
    EXPECT_EQ(brush.totalAlpha, 0.6);
    // The second call replaces the first. If the scales multiplied up, the distance would be 30
    // and not 7.5.
    brush.setSpacingScale(4);
    brush.setSpacingScale(2);  // of the preset's own
    EXPECT_DOUBLE_EQ(brush.getDistance(), 75 * 0.1);
    EXPECT_TRUE(brush.isEraserMode());
    EXPECT_FALSE(BaseBrush({"brush04", 75, {}}).isEraserMode());
}

TEST_F(StrokesTest, AWholeStrokeBecomesOneMesh) {
    const BaseBrush pen({"default", 60, {}});  // a dab every 6 units
    // The smoothed line is as long as one leg, so 2 units take a single dab and 60 units take ten.
    // Each dab has four vertices, and one dab more or less is allowed on the longer way. The first
    // corner lies half the brush size, 30, before the first middle.
    for (const auto& [way, dabCount] : {std::pair{2.0, 1u}, {60.0, 10u}}) {
        const std::vector<Vec2> points = {{0, 0}, {way, 0}, {2 * way, 0}};
        const Ref<Mesh> mesh = drawPointsDirectly(points, pen, stage());
        ASSERT_TRUE(mesh) << way;
        EXPECT_NEAR(mesh->vertices().size(), 4 * dabCount, dabCount > 1 ? 4 : 0);
        EXPECT_EQ(mesh->vertices()[0].x, way / 2 - 30);
    }
    // Two points have one middle and so no line to draw.
    EXPECT_FALSE(drawPointsDirectly(std::vector<Vec2>{{0, 0}, {60, 0}}, pen, stage()));
}

TEST_F(StrokesTest, ALineStripJoinsItsPiecesUntilItEnds) {
    LineStrip strip;
    // Tells where a piece begins: at the end of the piece before it, or square to its own
    // direction.
    const auto firstCorner = [&strip](std::vector<Vec2> points) {
        const Ref<Mesh> mesh = strip.extend(points, 10, {});
        EXPECT_EQ(mesh->vertices().size(), 8u);
        return Vec2{mesh->vertices()[0].x, mesh->vertices()[0].y};
    };
    // Points that coincide give no mesh, and they leave nothing behind for the next piece to join.
    EXPECT_FALSE(strip.extend(std::vector<Vec2>{{5, 5}, {5, 5}}, 10, {}));
    EXPECT_EQ(firstCorner({{0, 0}, {0, 0}, {100, 0}}), (Vec2{0, 10}));
    // Joined, the piece starts from the edge of the horizontal one, 10 below its end. After end()
    // the same points start afresh, 10 to the left of the downward way.
    EXPECT_EQ(firstCorner({{100, 0}, {100, 100}}), (Vec2{100, 10}));
    strip.end();
    EXPECT_EQ(firstCorner({{100, 0}, {100, 100}}), (Vec2{90, 0}));
}

// The finest brush on the longest way: it must end, and not fill the memory.
TEST_F(StrokesTest, BrushesEndOnTheLongestWay) {
    for (const BrushPreset& preset : brushPresets()) {
        // Asks for size 0, so that each brush takes its smallest. The way between the middles is
        // about 69,000 units, so even one dab for each unit would break the limit.
        BrushStroke stroke(BaseBrush({std::string(preset.module), 0, {}}));
        for (const Vec2 point : {Vec2{-32768, 0}, Vec2{32767, 9}, Vec2{32767, 9}, Vec2{-32768, -32768}})
            stroke.addPoint(point);
        std::size_t count = 0;
        for (const StampBatch& batch : stroke.drawPoints()) count += batch.stamps.size();
        EXPECT_LT(count, 50'000u) << preset.module;
        EXPECT_GT(count, 0u) << preset.module;
    }
}

}  // namespace

}  // namespace ruxi
