/*
 * Plays the painting sheet of a level with real touches and judges the result by rendered pixels
 * and by the paintings that the level's signal hands out. The fixture's constructor opens the
 * level, drives to the easel and waits, so each test begins with the sheet up. Places are given in
 * a part's own coordinates and turned into stage places by `on`, which both strokes and pixel
 * reads use.
 */
#include "app/car/painting/draw_layer.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

using namespace levels;

// The kite's sheet is up, and its parts are laid out.
struct PaintingTest : YardFixture {
    PaintingTest() {
        open("trials/figures");
        driveTo("easel");
        wait(3000);
    }
    void stroke(Vec2 from, Vec2 to) {
        touches().press(1, from, 0);
        // Twenty equal moves with a tick after each let the engine handle every place between the
        // ends, so the touch draws a line and does not jump.
        for (int step = 1; step <= 20; ++step) {
            touches().move(1, from + (to - from) * (step / 20.0), 0);
            engine.tick();
        }
        touches().release(1, to, 0);
        engine.tick();
    }
    static Vec2 on(const std::string& part, Vec2 place = {}) { return shown(part)->localToContent(place); }
    static car::SpineCanvasLayer& canvas() { return shown("painting").as<car::DrawLayer>()->canvasLayer(); }
    std::vector<int> colourAt(Vec2 place) {
        const Pixels picture = engine.picture();
        // The picture may have another size than the stage, whose width is taken as 1536. With a
        // picture 768 wide, zoom is 0.5 and the place (130, 100) reads the pixel (65, 50), four
        // bytes to a pixel. Alpha is left out of the answer.
        const double zoom = picture.width / 1536.0;
        const auto pixel =
            picture.rgba.begin() + 4 * (int(place.y * zoom) * picture.width + int(place.x * zoom));
        return {pixel, pixel + 3};
    }
};

TEST_F(PaintingTest, PaintStaysOnThePartsShowsInTheCopyAndCanBeErased) {
    const Vec2 inside{130, 100}, corner{-130, -100};
    const Ref<DisplayObject> copy = shown("top-left", *shown("small copy").as<Group>());
    const std::vector<int> white = colourAt(on("top-left", inside)), paper = colourAt(on("top-left", corner));
    // The stroke runs from (-260, -200) to (156, 120), a straight line through both corner and
    // inside. An unchanged corner thus means that paint is kept off there, not that the stroke
    // missed it.
    stroke(on("top-left", corner * 2), on("top-left", inside * 1.2));
    EXPECT_NE(colourAt(on("top-left", inside)), white);
    EXPECT_NE(colourAt(copy->localToContent(inside)), white);
    EXPECT_EQ(colourAt(on("top-left", corner)), paper);

    press("eraser");
    stroke(on("top-left"), on("top-left", inside * 1.2));
    EXPECT_EQ(colourAt(on("top-left", inside)), white);
}

TEST_F(PaintingTest, NoPartLiesInTheFrameOfAnother) {
    const auto parts = canvas().figure().paintableParts();
    ASSERT_EQ(parts.size(), 5u);
    for (const auto& a : parts)
        for (const auto& b : parts) {
            const Bounds one = a->contentBounds(), other = b->contentBounds();
            // Two frames are apart when one ends before the other begins on either axis. Touching
            // edges already count as an overlap, since the comparisons are strict.
            EXPECT_TRUE(a == b || one.xMax < other.xMin || other.xMax < one.xMin || one.yMax < other.yMin ||
                        other.yMax < one.yMin)
                << a->name << " and " << b->name;
        }
}

TEST_F(PaintingTest, OnceAllPartsHavePaintTwoTapsHandTheShapesToTheLevel) {
    std::vector<Painting> heard;
    // Both kinds go into one list, so its length tells which has come: one entry right after the
    // confirming tap, the second within the next 400 ms.
    for (const TriggerKind kind : {TriggerKind::placePintamo, TriggerKind::pintamoComplete})
        ctx().customSignal.listen({object("picture"), kind},
                                  [&](const Painting& painting) { heard.push_back(painting); });
    stroke(on("top-left", {100, 140}), on("top-right", {-100, 140}));
    stroke(on("bottom-left", {100, -200}), on("bottom-right", {-100, -200}));
    EXPECT_FALSE(shown("next"));
    press("bow");
    press("next");
    wait(4600);
    EXPECT_FALSE(shown("confirm"));

    // The sheet is gone before the last expectations, so a Ref keeps its layer alive for them, and
    // the cells are counted while it is still up.
    const Ref<car::SpineCanvasLayer> painted = &canvas();
    const std::size_t cells = painted->cells->painted().size();
    press("next");
    press("confirm");
    EXPECT_EQ(heard.size(), 1u);
    wait(400);
    EXPECT_FALSE(shown("painting"));
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].shapes.size(), heard[1].shapes.size());
    const auto boxes = std::ranges::count(heard[0].shapes, 0, &PaintedShape::id);
    EXPECT_EQ(boxes, 2) << "face and tail";
    EXPECT_GT(heard[0].shapes.size() - boxes, 4u);
    EXPECT_LT(heard[0].shapes.size() - boxes, cells) << "those between the sails do not count";
    EXPECT_TRUE(painted->getFinalPhysicShapes().empty());
}

TEST_F(PaintingTest, NothingStaysOfASheetThatIsLeftOrCannotBeBuilt) {
    close();
    // The closed level needs time to let go of its objects, or they would be counted in `before`
    // and hide a leak.
    wait(100);
    const int before = RefCounted::liveObjects();
    open("trials/figures");
    driveTo("easel");
    wait(700);
    EXPECT_THROW(car::newDrawLayer(ctx(), "nobody", {}), ProgramError);
    press("bow");
    close();
    wait(2000);
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

}  // namespace
}  // namespace ruxi::devtools
