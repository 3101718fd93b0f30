/*
 * Checks small helpers for colours, text, logging, geometry and drawing against fixed results.
 * Most cases are pure calls with literal input. The shape tests use a fixture that owns a headless
 * engine, and the disc test reads pixels back from the rendered picture and moves the engine's
 * clock to see marks vanish.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/files/json.h"
#include "lib/graphics/colours.h"
#include "lib/graphics/display.h"
#include "lib/graphics/mesh_group.h"
#include "lib/math/geometry.h"
#include "lib/math/segments.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/logger.h"
#include "lib/system/split.h"
#include "lib/system/url.h"

namespace ruxi {

namespace {

TEST(HelpersTest, ColoursSurviveTheirDigits) {
    EXPECT_EQ(toHex(fromRGB(255, 0, 10)), "ff000aff");
    for (int value = 0; value < 256; ++value) {
        const Colour grey = fromRGB(value, value, value);
        EXPECT_EQ(Colour::fromHex(toHex(grey)), grey);
    }
    EXPECT_THROW(fromRGB(0, 256, 0), ProgramError);
}

TEST(HelpersTest, FieldsKeepTheEmptyOnesBetweenSeparators) {
    // An empty field survives between separators, but one at either end is dropped: ",,a,," splits
    // into five fields and loses the outer two, leaving "", "a", "".
    const std::pair<const char*, std::vector<std::string>> cases[] = {{"a,b,,c", {"a", "b", "", "c"}},
                                                                      {",a,b,", {"a", "b"}},
                                                                      {",,a,,", {"", "a", ""}},
                                                                      {"abc", {"abc"}},
                                                                      {"", {}}};
    for (const auto& [text, fields] : cases) EXPECT_EQ(splitFields(text, ','), fields) << text;
}

TEST(HelpersTest, TextsAreEscapedForAddresses) {
    EXPECT_EQ(urlEncode("a b&c_d.-ü"), "a+b%26c%5Fd.-%C3%BC");
    // Decoding keeps a plus as it is, so a space written by urlEncode does not come back as a
    // space.
    EXPECT_EQ(urlDecode("a+b%26c%5f%C3%BC"), "a+b&c_ü");
    // Broken escapes stay as text, among them "%-1", which a number parser that takes a sign would
    // accept.
    EXPECT_EQ(urlDecode("%zz%-1%4g%4"), "%zz%-1%4g%4");
}

TEST(HelpersTest, ADumpIsWrittenOnlyInDebugMode) {
    testing::internal::CaptureStderr();
    Logger("quiet", false).dump("wheels ", Json::array({1}));
    Logger("car").dump("wheels ", Json::array({1}));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "[DUMP][car]wheels [\n  1\n]\n");
}

TEST(HelpersTest, SegmentsMeet) {
    const struct {
        PathLine first, second;
        std::optional<Vec2> point;
    } cases[] = {
        {{{0, 0}, {10, 10}}, {{0, 10}, {10, 0}}, Vec2{5, 5}},
        {{{5, -5}, {5, 5}}, {{0, 0}, {10, 0}}, Vec2{5, 0}},
        {{{0, 0}, {10, 0}}, {{5, 0}, {20, 0}}, Vec2{5, 0}},
        {{{4, 0}, {6, 0}}, {{0, 0}, {10, 0}}, Vec2{4, 0}},
        {{{0, 0}, {10, 0}}, {{0, 1}, {10, 1}}, std::nullopt},
        {{{0, 0}, {4, 4}}, {{0, 10}, {10, 0}}, std::nullopt},
    };
    // Where segments lie on one another, the expected point is an end inside the overlap, such as
    // (5, 0) in the third case. The last pair would cross at (5, 5), but the first segment stops
    // at (4, 4).
    for (const auto& [first, second, point] : cases)
        EXPECT_EQ(findIntersection(first.from, first.to, second.from, second.to), point);
    // The result holds fractions along the two lines, not a place: 1.25 of the way to (4, 4) and
    // 0.5 of the second line both give (5, 5).
    EXPECT_EQ(twoLinesIntersection({{0, 0}, {4, 4}}, {{0, 10}, {10, 0}}), Vec2(1.25, 0.5));
}

TEST(HelpersTest, PointsAndFiguresMove) {
    const PathLine ground{{0, 0}, {10, 0}};
    EXPECT_EQ(ground.offset(2).point(0.5), Vec2(5, 2));
    // The nearest point is the end (10, 0), so 3² + 4² = 25; the unbounded line would give 16.
    EXPECT_EQ(ground.hit({13, 4}).squaredDistance, 25);
    const Projection beyond = projectPointLine({15, 4}, ground.from, ground.to);
    EXPECT_TRUE(beyond.foot == Vec2(15, 0) && !beyond.isBetween);
    EXPECT_EQ(zoomPolygon(std::vector<Vec2>{{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}, 1),
              (std::vector<Vec2>{{1, 1}, {5, 1}, {9, 1}, {9, 9}, {1, 9}}));
    // Points come every 4 units, and the end is added although only 2 units remain.
    EXPECT_EQ(linearInterpolation(std::vector{ground.from, ground.to}, 4),
              (std::vector<Vec2>{{0, 0}, {4, 0}, {8, 0}, {10, 0}}));
    EXPECT_LT(distance(rotateAboutPoint({15, 5}, {5, 5}, 90), {5, 15}), 1e-9);
    EXPECT_EQ(getMassCenter({{{0, 0}, 3}, {{8, 4}, 1}}), Vec2(2, 1));
}

struct ShapesTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-helpers"}};
};

TEST_F(ShapesTest, ATurnedMeshHasTightBoundsAndItsCloneItsPresentShape) {
    const Ref<MeshGroup> sail = create<MeshGroup>(std::vector<MeshVertex>{{0, 0}, {10, 0, 1}, {0, 10}},
                                                  std::vector<std::uint32_t>{2, 1, 0});
    sail->setVertices(std::vector<Vec2>{{100, 100}, {200, 100}, {100, 200}});
    sail->rotation = 45;
    // The turn is about the middle of the box, (150, 150). Two corners land at y = 150 and the
    // third about 70.7 above, so the height is 100 / √2.
    EXPECT_NEAR(sail->getMeshBounds().yMax, 150, 1e-6);
    EXPECT_NEAR(sail->getMeshBounds().height(), 100 / std::sqrt(2), 1e-6);
    const Ref<Mesh> clone = sail->cloneMesh();
    EXPECT_TRUE(clone->width() == 100 && clone->vertices()[1].u == 1 && clone->indices()[0] == 2);
}

TEST_F(ShapesTest, ASoftDiscFadesTowardsItsRimAndMarksGoByThemselves) {
    newCircle(stage(), 400, 400, 200, 0.25);
    rangeDisplay({100, 100, 900, 900});
    pointDisplay({1000, 400});
    const auto redAt = [&](int x) {
        const Pixels picture = engine.picture();
        // The picture has half the stage's scale, so row 200 is y = 400. Without the unsigned
        // cast, a full 255 could read as a negative char.
        return static_cast<int>(static_cast<unsigned char>(picture.rgba[(200 * picture.width + x / 2) * 4]));
    };
    EXPECT_EQ(redAt(400), 255);
    EXPECT_NEAR(redAt(550), 128, 6);
    EXPECT_EQ(redAt(620), 0);
    EXPECT_GT(std::min(redAt(900), redAt(1000)), 100);
    engine.advance(3020);
    EXPECT_EQ(redAt(900) + redAt(1000), 0);
}

}  // namespace

}  // namespace ruxi
