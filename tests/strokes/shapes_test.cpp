/*
 * Checks outlines, shadows and two kinds of canvas. A Poly is read from a file, traced from a
 * sprite or built from a size, and its points belong to the Group it is given. Meetings and
 * covering are worked out on the screen, through the positions of those groups. A Shadow keeps
 * copies as children, which rePaint() draws anew for the present scale. Files are written to the
 * temporary folder and then read by their bare names.
 */
#include <fstream>

#include "engine/draw_fixture.h"
#include "engine/time/frames.h"
#include "strokes/canvas/grid_canvas.h"
#include "strokes/canvas/test_canvas.h"
#include "strokes/shapes/outlines.h"
#include "strokes/shapes/shadow.h"
#include "strokes_fixture.h"

namespace ruxi {
namespace {

using Points = std::vector<Vec2>;

struct ShapesTest : StrokesTest {
    // The stream is a temporary, so it is closed at the end of that line and the file is complete
    // when the name is returned. A name used again overwrites the file.
    static std::string resource(const std::string& name, const std::string& bytes) {
        std::ofstream(testing::TempDir() + name, std::ios::binary) << bytes;
        return name;
    }
    static Ref<Rect> copyOf(const Shadow& shadow, int index) { return shadow.child(index).as<Rect>(); }
};

TEST_F(ShapesTest, APathFileIsSampledByTheLengthOfItsHandles) {
    const std::string file = resource("curve.txt", R"([[[[0,0],[100,0],[0,0]],
        [[200,200],[200,200],[200,100]], [[0,200],[0.5,200],[0,200]]], "ignored"])");
    const Points points = genOutlineByPSD(file, 2);
    // The first piece has long handles and gets 13 points. The other two, with handles of next to
    // no length, get one each. The factor of 2 then puts the corner at 200 to 400.
    ASSERT_EQ(points.size(), 13u + 1 + 1);
    EXPECT_EQ(points[0], Vec2());
    EXPECT_NEAR(distance(points[1], {47.9, 3.74}), 0, 0.01);
    EXPECT_EQ(points[13], Vec2(400, 400));
    EXPECT_TRUE(Poly::createByPSD(file, create<Group>()).contains({50, 150}));
    for (const char* damaged : {"", "{}", "[[[[0,0]]]]", R"([[[["a",0],[0,0],[0,0]]]])", "[[]]"})
        EXPECT_THROW(Poly::createByPSD(resource("damaged.txt", damaged), nullptr), ProgramError) << damaged;
    EXPECT_THROW(genOutlineByPSD("missing.txt"), ProgramError);
}

TEST_F(ShapesTest, ATextFileHoldsSeveralPolygons) {
    // Bars part the polygons and semicolons the points. A third number, an empty point and the
    // rest after the last bar are passed over, but a point with one number is refused.
    const std::string file = resource("two.txt", "0,0;10,0,7;;10,10|20,20;30,20;30,30|\n");
    const std::vector<Poly> polys = Poly::createOffset(file, nullptr, 2);
    ASSERT_EQ(polys.size(), 2u);
    EXPECT_EQ(polys[0].getBounds(), (Bounds{0, 0, 20, 20}));
    EXPECT_EQ(polys[1].getBounds(), (Bounds{40, 40, 60, 60}));
    EXPECT_THROW(readOutlines(resource("bad.txt", "0,0;10;1,1")), ProgramError);
}

TEST_F(ShapesTest, ASpriteIsTracedInItsFirstFrame) {
    // Two pixels a unit. Only the right quarter is opaque.
    Pixels pixels{80, 40, std::vector<unsigned char>(80 * 40 * 4)};
    // i / 4 is the pixel and % 80 its column, so columns 60 to 79 are opaque, which is 30 to 40 in
    // units.
    for (std::size_t i = 0; i < pixels.rgba.size(); ++i) pixels.rgba[i] = i / 4 % 80 >= 60 ? 255 : 0;
    resource("strip.png", *encodePng(pixels));
    const auto traced = [](const std::string& x) {
        resource("strip.json", R"({"sheet":{"sheetContentWidth":40,"sheetContentHeight":20,
            "frames":[{"x":)" + x + R"(,"y":0,"width":20,"height":20}]}})");
        return Poly::createBySprite("strip", 1, nullptr, 3).getBounds();
    };
    // This frame covers 20 to 40, so its right half is opaque: 0 to 10 from its centre, enlarged 3
    // times. A frame with nothing opaque, or outside the sheet, gives its own rectangle instead,
    // and that is not enlarged.
    EXPECT_EQ(traced("20"), (Bounds{0, -30, 30, 30}));
    EXPECT_EQ(traced("0"), (Bounds{-10, -10, 10, 10}));
    EXPECT_EQ(traced("500"), (Bounds{-10, -10, 10, 10}));
}

TEST_F(ShapesTest, ALineThatMeetsTwoEdgesMeetsTheClosingOneFirst) {
    const Ref<Group> here = create<Group>(200, 300);
    // Seen from the box, the line runs from x = 100 to x = -100 at y = 10. It meets the right edge
    // sooner on its way, but the answer is the left edge, which joins the last corner to the
    // first.
    const Meeting first = Poly::createByWH(100, 50, here).findIntersection({300, 310}, {100, 310}).value();
    EXPECT_EQ(first.point, Vec2(-50, 10));
    EXPECT_EQ(std::pair(first.vertex, first.nextVertex), std::pair(3, 0));
}

TEST_F(ShapesTest, PolygonsCoverEachOtherOnTheScreen) {
    const Ref<Group> here = create<Group>(200, 300), there = create<Group>(230, 300);
    const Poly box = Poly::createByWH(100, 50, here), small = Poly::createByWH(10, 10, there);
    EXPECT_TRUE(box.containsPolygon(small));
    // Enlarged 4.5 times, the small one would reach from its centre at 230 to 252.5, beyond the
    // box's edge at 250.
    EXPECT_FALSE(box.containsPolygon(small, 4.5));

    // All corners but the one at x = 100 are covered: 9 of 10 are too few.
    const Poly covers[] = {Poly::createByRect({-100, 0}, 200, 300, here),
                           Poly::createByRect({45, 0}, 100, 300, here)};
    // Of 11 corners 10 are covered, a share of about 0.909, and that is enough.
    for (const int count : {10, 11}) {
        Points ring;
        for (int i = 0; i < count; ++i)
            ring.push_back(Vec2{std::cos(2 * pi * i / count), std::sin(2 * pi * i / count)} * 100);
        EXPECT_EQ(Poly(ring, here).containsByPolygons(covers), count == 11);
    }
}

TEST_F(ShapesTest, AShadowIsPaintedAgainAsLargeAsItShows) {
    const Ref<Group> parent = create<Group>();
    const Ref<Shadow> shadow = Shadow::createByMaterial(*parent, *rect(0, 0, 100, 50, {}));
    // The copy is 8 larger on each side, 100 + 16 by 50 + 16, and is moved by 2 to the left and
    // up.
    EXPECT_EQ(copyOf(*shadow, 0)->contentBounds(), (Bounds{-60, -35, 56, 31}));
    parent->scale(-2, 2);
    shadow->rePaint();
    ASSERT_EQ(shadow->count(), 2);
    // Twice the width and the same rim: 100 * 2 + 16. The mirrored parent must not make the size
    // negative.
    EXPECT_EQ(copyOf(*shadow, 1)->fill.picture.texture->pixelWidth(), 216);
    EXPECT_EQ(copyOf(*shadow, 1)->contentWidth(), 216);
    shadow->expand(3, 0.5);
    EXPECT_EQ(copyOf(*shadow, 0)->fill.effect.value("heightOffset"), 1.5);
    shadow->changeEffect(Shadow::Look::outline);
    EXPECT_EQ(copyOf(*shadow, 1)->fill.effect.name(), "outline");

    const Ref<Shadow> ofObject = create<Shadow>(rect(70, 70, 100, 50, {}), 2);
    EXPECT_EQ(copyOf(*ofObject, 0)->fill.picture.texture->pixelWidth(), 232);
    ofObject->scale(3, 3);
    // Painting twice must give the same size as painting once, 100 * 3 + 16, or the rim would grow
    // each time.
    for (int i = 0; i < 2; ++i) ofObject->rePaint();
    const Ref<Texture> drawn = copyOf(*ofObject, 0)->fill.picture.texture;
    EXPECT_EQ(drawn->pixelWidth(), 316);
    // The object stood at (70, 70), yet it must fill the texture from the rim on.
    EXPECT_EQ(pixelAt(*capturePixels(*drawn.as<CanvasTexture>()), 20, 20).a, 1);
    const Ref<CanvasTexture> canvas = new CanvasTexture(30, 30);
    // A canvas is not painted again: the shadow shows that very texture.
    EXPECT_EQ(copyOf(*create<Shadow>(canvas), 0)->fill.picture, Picture(canvas));
}

TEST_F(ShapesTest, AnUpdatingShadowKeepsItsDirectionAndRunsOneProcedureATick) {
    const Ref<Shadow> shadow = create<Shadow>(Colour(), 100, 50);
    shadow->rotate(90);
    shadow->scale(4, 4);
    std::string ran;
    shadow->procedures.push([&] { ran += "a"; });
    shadow->procedures.push([&] { shadow->removeSelf(); });
    shadow->procedures.push([&] { ran += "c"; });
    shadow->startAutoUpdate();
    enterFrame().emit({});
    // The offset stays 2 to the right and down on the screen, although the shadow is turned and
    // four times as large.
    EXPECT_NEAR(distance(copyOf(*shadow, 1)->localToContent({}), {2, 2}), 0, 1e-9);
    // The second procedure removes the shadow, so the third one must never run.
    for (int i = 0; i < 2; ++i) enterFrame().emit({});
    EXPECT_EQ(ran, "a");
}

TEST_F(ShapesTest, AWholeStrokeLandsAtItsTotalOpacity) {
    brush->loadPreset(findBrushPreset("brush_circles"));
    const Ref<TestCanvas> page = create<TestCanvas>({100, 100, brush});
    page->standInTexture = new CanvasTexture(100, 100);
    page->standInView = createIn<Image>(*page, page->standInTexture, 100, 100);
    for (const double x : {-25, 25}) {
        page->pushTexture();
        for (int i = 0; i < 3; ++i) page->standInTexture->draw(rect(x, 0, 20, 20, {1, 0, 0, 1}));
        page->standInTexture->invalidate();
        page->popTexture();
    }
    const Pixels pixels = *capturePixels(*page->texture());
    for (const int x : {25, 75}) expectColour(pixelAt(pixels, x, 50), {1, 0, 0, 0.6});
    EXPECT_FALSE(page->standInView->isVisible);
}

TEST_F(ShapesTest, TheRimOfAGridCanvasIsTakenOnce) {
    const Ref<GridCanvas> page = create<GridCanvas>({200, 200});
    page->cells = std::make_shared<PaintedCells>(GridInfo{{-100, -100, 100, 100}});
    EXPECT_TRUE(page->getFinalPhysicShapes().empty());
    page->initOutline(std::vector<CellIndex>{{1, 1}, {2, 2}, {9, 9}});
    EXPECT_EQ(page->getFinalPhysicShapes().size(), 2u);
    // Taking the shapes empties the list, while toData() below still has both.
    EXPECT_TRUE(page->getFinalPhysicShapes().empty());
    EXPECT_EQ(page->toData().grids.size(), 2u);
}

}  // namespace
}  // namespace ruxi
