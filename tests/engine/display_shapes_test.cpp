/*
 * Paints shapes, containers, snapshots, meshes, images and sprites into small pictures and checks
 * the pixels, sizes and hit tests that come out. Most drawing tests work with two measures of the
 * red channel: the set of strengths that occur, which shows soft edges and double painting, and
 * their sum, which is compared with an area worked out by geometry. The objects are painted
 * directly through pictureOf(), one unit to a pixel, without a frame of the engine. Only the
 * sprite test lets time pass.
 */
#include <set>

#include "draw_fixture.h"
#include "engine/app/engine.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "engine/files/file.h"
#include "engine/files/json.h"

namespace ruxi {
namespace {

struct DisplayShapesTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-shapes"}};
};

Pixels pictureOf(DisplayObject& object, int width, int height) {
    return painted(width, height, [&](Painter& painter) { object.paint(painter); });
}

// How strongly pixels are covered, from 0 to 255: shapes here have red in their
// colour and lie on black.
std::set<int> strengthsOf(const Pixels& pixels) {
    // Four bytes make a pixel and the first is red, so a step of 4 reads red alone.
    std::set<int> strengths;
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) strengths.insert(pixels.rgba[i]);
    return strengths;
}

// A pixel covered by half adds 0.5, so soft edges sum up to the true area, and a shape with an
// alpha of 0.5 counts for half of its own.
double coveredArea(const Pixels& pixels) {
    double sum = 0;
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) sum += pixels.rgba[i] / 255.0;
    return sum;
}

TEST_F(DisplayShapesTest, EdgesAreCrispOnWholePixelsAndSoftWhereTurned) {
    // It reaches from 30 to 70 and from 40 to 60, so no edge cuts a pixel: only 0 and 255 occur,
    // and 40 * 20 gives exactly 800.
    const auto box = create<Rect>(50, 50, 40, 20);
    EXPECT_EQ(strengthsOf(pictureOf(*box, 100, 100)), (std::set{0, 255}));
    EXPECT_EQ(coveredArea(pictureOf(*box, 100, 100)), 800);

    box->rotation = 20;
    const auto circle = create<Circle>(50, 50, 20);
    const auto round = create<Rect>(50, 50, 60, 40, 10);
    const auto star = create<Polygon>({{0, 0}, {40, 15}, {80, 0}, {40, 60}}, true);
    const auto mirrored = create<Rect>(50, 50, 20, 40, 5);
    mirrored->xScale = -2;
    // A round corner of radius r loses r² - πr²/4, four of them (4 - π)r²: 86 of 2400 at radius
    // 10. The star is a triangle of 80 * 60 / 2 = 2400 with a notch of 80 * 15 / 2 = 600 at the
    // top. Mirrored and stretched, the last one measures 40 by 40, and its corner loss of (4 - π)
    // * 25 doubles too.
    const struct {
        DisplayObject& object;
        double area;
    } cases[] = {{*box, 800},
                 {*circle, pi * 400},
                 {*round, 2400 - (4 - pi) * 100},
                 {*star, 1800},
                 {*mirrored, 1600 - (4 - pi) * 50}};
    for (const auto& [object, area] : cases) {
        const Pixels pixels = pictureOf(object, 100, 100);
        EXPECT_GT(strengthsOf(pixels).size(), 5u) << object.idText();
        EXPECT_NEAR(coveredArea(pixels) / area, 1, 0.01) << object.idText();
    }
}

TEST_F(DisplayShapesTest, ACardWithMovedCornersIsSeenInPerspective) {
    // Black on the left, white on the right.
    const auto card = create<Rect>(50, 50, 80, 80);
    card->fill = Picture(greyTexture(64, 64, [](int x, int) { return x < 32 ? 0 : 1; }));
    // The offsets go clockwise from the top left, so the right edge shrinks from 80 to 20 while
    // the left one stays. The diagonals then cross at x = 24, which is pixel 74, between the two
    // columns tested below; without perspective the seam would not move there.
    card->corners = {Vec2{0, 0}, Vec2{0, 30}, Vec2{0, -30}, Vec2{0, 0}};
    const Pixels pixels = pictureOf(*card, 100, 100);
    // The middle of the picture lies where the diagonals cross: 80 % of the way.
    for (const int y : {42, 50, 58}) {
        expectColour(pixelAt(pixels, 71, y), {0, 0, 0, 1});
        expectColour(pixelAt(pixels, 76, y), {1, 1, 1, 1});
    }
    // Near the left edge the card is still almost 40 high to either side of its middle, near the
    // right one only about 10, so 35 is inside at one end and outside at the other.
    EXPECT_TRUE(card->covers({-39, 35}));
    EXPECT_FALSE(card->covers({39, 35}));
}

TEST_F(DisplayShapesTest, StrokesPaintEveryPointOnce) {
    const auto line = create<Line>({{10, 10}, {90, 20}, {20, 50}}, 12);
    line->append({80, 80});
    const auto frame = create<Rect>(50, 50, 60, 40);
    frame->fill = Fill::none();
    frame->strokeWidth = 10;
    for (Shape* shape : {static_cast<Shape*>(line.get()), static_cast<Shape*>(frame.get())}) {
        // At half strength a pixel painted once reaches 128, and one painted twice would reach
        // about 191. The line's sharp turns and the frame's corners are where pieces of a stroke
        // could overlap.
        shape->strokeColour = {1, 0, 0, 0.5};
        EXPECT_LE(*strengthsOf(pictureOf(*shape, 100, 100)).rbegin(), 128) << shape->idText();
    }
    // The stroke lies half outside and half inside the edge: 70 * 50 less 50 * 30 is 2000, halved
    // by the alpha. It does not count in the width, which stays 60.
    EXPECT_NEAR(coveredArea(pictureOf(*frame, 100, 100)), (70 * 50 - 50 * 30) / 2, 10);
    EXPECT_EQ(frame->contentWidth(), 60);
    EXPECT_FALSE(line->covers({0, 0}));
}

TEST_F(DisplayShapesTest, ABarHasNoMarksWhereItsRoundCornersMeet) {
    for (int tenth = 0; tenth < 10; ++tenth) {
        // The radius of 8 is more than half the width, so the round corners meet in the middle.
        // Moving the bar by tenths of a pixel tries the seam in ten positions.
        const auto bar = create<Rect>(50 + tenth / 10.0, 50, 8, 60, 8);
        bar->setFillColor(1, 0, 0, 0.5);
        EXPECT_LE(*strengthsOf(pictureOf(*bar, 100, 100)).rbegin(), 128) << tenth;
    }
}

TEST_F(DisplayShapesTest, ContainersShowOnlyWhatLiesInTheirRectangle) {
    const auto bar = create<Container>(10, 50, 0, 20);
    // With the anchor at the left the container grows to the right from x = 10, as a progress bar
    // does.
    bar->anchorX = 0;
    const auto stars = createIn<Rect>(*bar, 40, 0, 80, 60);
    EXPECT_EQ(coveredArea(pictureOf(*bar, 100, 100)), 0);
    bar->setWidth(30);
    EXPECT_EQ(coveredArea(pictureOf(*bar, 100, 100)), 600);
    EXPECT_EQ(bar->contentBounds(), (Bounds{10, 40, 40, 60}));
    // The child's own bounds are not clipped: its centre is at 10 + 40 = 50, and it reaches 40 to
    // each side.
    EXPECT_EQ(stars->contentBounds(), (Bounds{10, 20, 90, 80}));
}

TEST_F(DisplayShapesTest, ASnapshotFadesAsAWhole) {
    const auto snapshot = create<Snapshot>(50, 50, 80, 80);
    createIn<Rect>(snapshot->group(), 0, 0, 40, 40);
    createIn<Rect>(snapshot->group(), 10, 0, 40, 40);
    snapshot->alpha = 0.5;
    EXPECT_EQ(coveredArea(pictureOf(*snapshot, 100, 100)), 0) << "nothing before it is asked for";
    snapshot->invalidate();
    // The two squares overlap, but the alpha is applied to the finished picture, so the overlap is
    // no stronger than the rest.
    EXPECT_EQ(*strengthsOf(pictureOf(*snapshot, 100, 100)).rbegin(), 128);
    const double before = coveredArea(pictureOf(*snapshot, 100, 100));

    snapshot->canvasMode = Snapshot::CanvasMode::discard;
    createIn<Rect>(snapshot->canvas(), 0, 30, 40, 10);
    // Paints the canvas over the present picture: a strip of 40 * 10 clear of the squares, at half
    // strength, adds 200. Since its contents are then discarded, the full repaint by invalidate()
    // below no longer has the strip.
    snapshot->invalidateCanvas();
    EXPECT_NEAR(coveredArea(pictureOf(*snapshot, 100, 100)), before + 200, 5);
    snapshot->invalidate();
    EXPECT_NEAR(coveredArea(pictureOf(*snapshot, 100, 100)), before, 5);
}

TEST_F(DisplayShapesTest, MeshesKeepTheFrameOfTheirVertices) {
    const std::vector<MeshVertex> corners{{100, 100}, {140, 100}, {140, 120}, {100, 120}};
    const auto mesh = create<Mesh>(corners, std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
    // The middle of the vertices' box becomes the mesh's own origin, so vertex 0 lies at -20, -10
    // in it.
    EXPECT_EQ(mesh->vertexOffset(), (Vec2{120, 110}));
    EXPECT_EQ(mesh->contentBounds(), (Bounds{-20, -10, 20, 10}));
    mesh->setVertex(1, {200, 100});
    // The box now reaches from 100 to 200, with its middle at 150, but the offset stays as it was
    // at creation. Otherwise the unmoved vertices would jump.
    EXPECT_EQ(mesh->vertexOffset(), (Vec2{120, 110}));
    EXPECT_EQ(mesh->width(), 100);
    // With the offset added this is 190, 100, on the upper edge of the first triangle; the next
    // point, 190, 115, is beyond its slanting side.
    EXPECT_TRUE(mesh->covers({70, -10}));
    EXPECT_FALSE(mesh->covers({70, 5}));
    EXPECT_THROW(mesh->setVertex(4, {}), ProgramError);
    EXPECT_THROW(create<Mesh>(corners, std::vector<std::uint32_t>{0, 1, 4}), ProgramError);
    EXPECT_EQ(create<Mesh>(corners, std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3}, true)->contentBounds(),
              (Bounds{100, 100, 140, 120}));
}

TEST_F(DisplayShapesTest, ImagesHaveTheirRecordedSize) {
    // Without the table the test has to stop, as the text is dereferenced next.
    const auto text = readFile("assets/image_info.json", Folder::resource);
    ASSERT_TRUE(text) << "the content was not built";
    const Json table = *decodeJson(*text).value;
    const std::string path = table.items().begin().key();
    const Json& size = table.front();
    const auto image = create<Image>(path, 10, 20);
    EXPECT_EQ(image->width(), size[0].get<double>());
    EXPECT_EQ(image->height(), size[1].get<double>());
    EXPECT_EQ(image->x, 10);
    EXPECT_FALSE(recordedSize("no/such.png"));
    // An image unknown to the program's content is a mistake in the program and throws, while a
    // missing or broken file of the user's only gives an empty result.
    EXPECT_THROW(create<Image>("no/such.png"), ProgramError);

    EXPECT_FALSE(createImageFromFile("missing.png", Folder::documents));
    ASSERT_TRUE(writeFile("broken.png", "not a picture"));
    EXPECT_FALSE(createImageFromFile("broken.png", Folder::documents));
    // 3 * 2 pixels of four bytes are the 24 bytes given.
    ASSERT_TRUE(writeFile("real.png", *encodePng({3, 2, std::vector<unsigned char>(24, 255)})));
    EXPECT_EQ(createImageFromFile("real.png", Folder::documents)->width(), 3);
    EXPECT_EQ(createImageFromFile("real.png", Folder::documents, PictureSize{60, 40})->width(), 60);
}

TEST_F(DisplayShapesTest, SpritesPlayWhileTheyAreOnDisplay) {
    const auto sheet = Sheet::grid(greyTexture(64, 16, [](int, int) { return 1; }), 16, 16, 4, 64, 16);
    // "all" shows each of its 4 frames for 100 ms and repeats without end; "back" shows two for
    // 100 ms each, twice, and ends after 400 ms.
    const auto sprite = create<Sprite>(
        sheet, std::vector<Sequence>{{.name = "all", .count = 4, .time = 400},
                                     {.name = "back", .frames = {3, 1}, .time = 200, .loopCount = 2}});
    int ends = 0;
    sprite->ended.add([&] { ++ends; });
    const auto frameAfter = [&](double milliseconds) {
        engine.advance(milliseconds);
        return sprite->frame();
    };
    EXPECT_EQ(frameAfter(500), 0) << "a new one stands";
    sprite->play();
    EXPECT_EQ(frameAfter(100), 1);
    EXPECT_EQ(frameAfter(300), 0);
    sprite->timeScale = 2;
    // At double speed 100 ms count as 200, two frames on.
    EXPECT_EQ(frameAfter(100), 2);

    const Ref<Group> away(new Group);
    // In a group that is not on the stage the sprite's time stands still.
    away->insert(sprite);
    EXPECT_EQ(frameAfter(100), 2);
    stage().insert(sprite);
    sprite->timeScale = 1;
    sprite->setSequence("back");
    EXPECT_EQ(frameAfter(150), 0) << "a chosen sequence stands";
    sprite->play();
    // 350 ms is the fourth step, the second frame of the second round. 50 ms later it ends, and
    // that frame stays.
    EXPECT_EQ(frameAfter(350), 1);
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(frameAfter(1000), 1);
    EXPECT_EQ(ends, 1);
    // frame() is a place in the sequence, not in the sheet; place 1 of {3, 1} happens to be
    // picture 1.
    EXPECT_EQ(sprite->fill.picture, sheet->picture(1));
}

}  // namespace
}  // namespace ruxi
