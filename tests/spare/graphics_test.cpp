/*
 * Checks curves, sprite sheets, image cuts, alignment, folder helpers and kept snapshots against
 * worked-out numbers and pixels read back. The sheet and snapshot tests go through real files in
 * the temporary folder, so what is written there must be readable by the engine's own loaders.
 * Saving a snapshot is spread over time: a request comes first, and the engine must advance before
 * its result can be checked.
 */
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/draw_fixture.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/graphics/pictures.h"
#include "lib/ui_fixture.h"
#include "spare/graphics/bezier.h"
#include "spare/graphics/folder_tools.h"
#include "spare/graphics/magnet.h"
#include "spare/graphics/snapshot_keeper.h"
#include "spare/graphics/sprite_cut.h"
#include "spare/graphics/sprite_sheet_packer.h"
#include "spare/helpers/plane.h"

namespace ruxi::spare {
namespace {

using Numbers = std::vector<double>;

TEST(BezierTest, GivesTheControlPointsOfItsVariants) {
    // The numbers are x and y in turn, so these are four points of a cubic. The ninth number has
    // no partner and is left out.
    const Bezier cubic({0, 0, 0, 80, 80, 80, 80, 0, 99});
    Bezier line({0, 0, 10, 20});
    line.degreeUp();
    // Raising the line puts a point halfway, at (5, 10). The derivative takes three times the step
    // between neighbours: (0, 80) gives (0, 240). Subdividing cuts in the middle by default, and
    // the joint (40, 60) is listed for both halves.
    const std::pair<Numbers, Numbers> cases[] = {
        {cubic.controlPolygon(1, 2), {0, 80, 80, 80}},
        {line.controlPolygon(), {0, 0, 5, 10, 10, 20}},
        {cubic.derivation().controlPolygon(), {0, 240, 240, 0, 0, -240}},
        {Bezier(cubic).subdivide().controlPolygon(),
         {0, 0, 0, 40, 20, 60, 40, 60, 40, 60, 60, 60, 80, 40, 80, 0}},
    };
    for (const auto& [got, expected] : cases) EXPECT_EQ(got, expected);
    EXPECT_EQ(cubic.polygon().size(), 64u);

    Bezier raised = cubic;
    raised.degreeUp();
    EXPECT_EQ(raised.degree(), 4);
    // At 0.25 the weights of the last two points are 9/64 and 1/64, so x is 80 * 10/64 = 12.5.
    // Raising the degree must not move any of these points.
    for (const auto& [t, point] : {std::pair(0.0, Vec2{0, 0}), {0.25, {12.5, 45}}, {1, {80, 0}}}) {
        EXPECT_EQ(cubic.eval(t), point);
        EXPECT_NEAR(distance(raised.eval(t), point), 0, 1e-9);
    }
    EXPECT_THROW(cubic.eval(1.5), ProgramError);
    EXPECT_THROW(raised.subdivide(-0.1), ProgramError);
}

using SpareGraphicsTest = UiTest;

TEST_F(SpareGraphicsTest, ThePackedSheetReadsBackWithEveryImageInItsFrame) {
    // Images lie 8 apart and 4 from the border: the second of two 100-high images starts at 4 +
    // 100 + 8 = 112. Larger ones are placed first, whatever the order of adding. In the last case
    // the 42 by 62 image leaves 22 free below it, from 274 to 296, which the 42 by 22 image fills
    // exactly.
    const struct {
        std::vector<Vec2> sizes, places;
        Vec2 sheet;
    } cases[] = {
        {{{100, 100}, {100, 100}}, {{4, 4}, {4, 112}}, {100, 208}},
        {{{200, 100}, {100, 100}}, {{4, 4}, {212, 4}}, {308, 100}},
        {{{92, 92}, {200, 200}, {100, 100}}, {{112, 212}, {4, 4}, {4, 212}}, {200, 308}},
        // The gap is split, and the last one takes the part that has its height.
        {{{192, 192}, {92, 92}, {42, 62}, {42, 22}}, {{4, 4}, {4, 204}, {104, 204}, {104, 274}}, {192, 292}},
    };
    const Colour colours[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}};
    for (const auto& [sizes, places, sheet] : cases) {
        SpriteSheetPacker packer("sheet", Folder::temporary);
        for (std::size_t i = 0; i < sizes.size(); ++i) {
            // Position, rotation and anchor are set to odd values because none of them may show in
            // the sheet.
            const Ref<Rect> image = rect(30, 40, sizes[i].x, sizes[i].y, colours[i]);
            image->name = std::to_string(i);
            image->rotation = 30;
            image->anchorX = 0;
            packer.addImage(image);
        }
        packer.pack();
        EXPECT_EQ((Vec2{packer.width(), packer.height()}), sheet);
        ASSERT_TRUE(packer.writeSpriteFile());

        const SheetFile file = readSheetFile("sheet", Folder::temporary).value();
        const Pixels pixels = decodePicture(readFile("sheet.png", Folder::temporary).value()).value();
        // The packer's own size leaves out the border of 4 on both sides, which the file includes.
        EXPECT_EQ((Vec2{file.width, file.height}), (sheet + Vec2{8, 8}));
        ASSERT_EQ(Numbers({1.0 * pixels.width, 1.0 * pixels.height}), Numbers({file.width, file.height}));
        for (std::size_t i = 0; i < sizes.size(); ++i) {
            // Frames are found by name, since packing may change their order.
            const Frame frame = file.frames.at(file.frameIndex.at(std::to_string(i)));
            EXPECT_EQ((Vec2{frame.x, frame.y}), places[i]);
            // The two opposite corner pixels show that the frame is neither shifted nor a pixel
            // too large.
            expectColour(pixelAt(pixels, frame.x, frame.y), colours[i]);
            expectColour(pixelAt(pixels, frame.x + frame.width - 1, frame.y + frame.height - 1), colours[i]);
        }
    }
}

TEST_F(SpareGraphicsTest, ThePackerSaysWhenItWroteNothing) {
    for (const std::string name : {"unpacked", "no/folder", "../outside"}) {
        SpriteSheetPacker packer(name, Folder::temporary);
        packer.addImages({rect(0, 0, 10, 10, {})});
        // The first name fails because nothing was packed, the other two because of where they
        // point.
        if (name != "unpacked") packer.pack();
        EXPECT_FALSE(packer.writeSpriteFile()) << name;
        EXPECT_FALSE(fileExists(name + ".json", Folder::temporary));
    }
}

TEST_F(SpareGraphicsTest, ACutRaisesASmallSheetForItselfOnly) {
    const std::string small = "assets/images/ui/eye/ball.png", large = "assets/images/ui/eye/white.png";
    // The cut is measured on a picture 320 wide: 80 / 320 gives 0.25 and 160 / 320 gives 0.5. The
    // height is not given, so it is the full 320. The recorded size of the small picture stays at
    // 160 for its other users.
    const Ref<SpriteCut> cut =
        createSpriteCut(stage(), small, large, {.x = 80, .width = 160})->clone(stage());
    EXPECT_EQ((Vec2{cut->width(), cut->height()}), (Vec2{160, 320}));
    EXPECT_EQ(cut->fill.picture.area, (TextureArea{0.25, 0, 0.5, 1}));
    EXPECT_EQ(recordedSize(small)->width, 160);
}

TEST(MagnetTest, PlacesAgainstTheWindowOrTheGroup) {
    Engine engine(
        {.headless = true, .width = 600, .height = 1200, .home = testing::TempDir() + "ruxi-magnet"});
    const Ref<Container> panel = create<Container>(700, 700, 400, 600);
    const Ref<Rect> inside = createIn<Rect>(*panel, 0, 0, 40, 60), outside = create<Rect>(0, 0, 40, 60);
    // The panel leaves (400 - 40) / 2 = 180 sideways and 270 up and down. Corners keep the offset
    // as a margin, so right is 180 - 5 and top is -270 + 7. A single side changes one axis only
    // and takes the first offset number: -270 + 5 = -265.
    const std::pair<const char*, Vec2> cases[] = {
        {"nowhere", {1, 2}},         {"top", {1, -265}},         {"right", {175, 2}},
        {"topLeft", {-175, -263}},   {"topCenter", {5, -263}},   {"topRight", {175, -263}},
        {"centerLeft", {-175, 7}},   {"center", {5, 7}},         {"centerRight", {175, 7}},
        {"bottomLeft", {-175, 263}}, {"bottomCenter", {5, 263}}, {"bottomRight", {175, 263}},
    };
    for (const auto& [name, place] : cases) {
        // Reset each time, because some names leave one or both axes as they were.
        inside->x = 1;
        inside->y = 2;
        magnet::alignTo(name, *inside, {5, 7});
        EXPECT_EQ((Vec2{inside->x, inside->y}), place) << name;
    }
    // The margins run top, right, bottom, left: the panel spans 500 to 900, so 4 on the left gives
    // 504 and 2 on the right gives 898.
    magnet::snapToParent(*inside, {1, 2, 3, 4});
    EXPECT_EQ(inside->contentBounds(), (Bounds{504, 401, 898, 997}));

    // Only with a visible area that starts above zero does the next check tell it apart from the
    // content area.
    ASSERT_LT(viewport().originY, 0);
    magnet::snapToParent(*outside);
    EXPECT_EQ(outside->contentBounds(), viewport().visibleArea());
    EXPECT_EQ(Vec2(magnet::getPercentX(50), magnet::getPercentY(50)), Vec2(768, 1536));
    // One window pixel is 1536 / 600 = 2.56 units, and the point moves to the nearest whole pixel.
    EXPECT_LT(distance(pixelPerfectClamp({3, -1}), {2.56, 0}), 1e-9);
}

TEST_F(SpareGraphicsTest, FolderToolsLeaveTheBaseFolderAndFilesAlone) {
    const Folder base = Folder::temporary;
    ASSERT_TRUE(newAFloder("x", "", base) && newAFloder("a", "x", base) && writeFile("x/a/c.png", "c", base));
    // A missing parent is not created along the way.
    EXPECT_FALSE(newAFloder("a", "missing", base));
    // These name the base folder itself in several spellings, and last a file; neither may be
    // deleted.
    for (const char* path : {"", ".", "./", "/", "x/..", "x/a/c.png"})
        EXPECT_FALSE(deleteTargetDirectory(path, base, true)) << path;
    EXPECT_TRUE(fileExists("x/a/c.png", base));
    EXPECT_TRUE(deleteTargetDirectory("x", base, true));
    // With true as the last argument x is emptied but stays.
    EXPECT_TRUE(hasFloder("x", base) && !hasFloder("x/a", base));
}

struct SnapshotKeeperTest : UiTest {
    // The flag is set for the whole test and put back in the destructor, which runs while the base
    // fixture still exists.
    SnapshotKeeperTest() { app().pf.isAndroid = true; }
    ~SnapshotKeeperTest() override { app().pf.isAndroid = false; }

    static void paint(Snapshot& snapshot, const Ref<Rect>& shape) {
        snapshot.canvas().insert(shape);
        snapshot.invalidateCanvas();
    }
    static std::size_t keptFiles() {
        // A folder that cannot be listed counts as empty.
        return listFolder("tmp_for_android", Folder::temporary).value_or(std::vector<std::string>()).size();
    }
};

TEST_F(SnapshotKeeperTest, AResumeBringsBackWhatWasSaved) {
    SnapshotKeeper keeper;
    const Ref<KeptSnapshot> snapshot = keeper.newSnapshot(stage(), 200, 100);
    // Removed before its first save could run, it must leave no file, as the count of one below
    // confirms.
    keeper.newSnapshot(stage(), 10, 10)->removeSelf();
    engine.advance(50);
    snapshot->rotation = 40;
    snapshot->xScale = -2;
    snapshot->alpha = 0.5;
    paint(*snapshot, rect(-50, 0, 100, 60, {1, 0, 0}));
    // The second request comes while the first is still waiting and alpha is raised to 1. That 1
    // must not be taken for the value to restore, which is 0.5.
    for (int i = 0; i < 2; ++i) {
        snapshot->shouldSave = true;
        snapshot->save2file();
    }
    EXPECT_EQ(snapshot->alpha, 1);
    engine.advance(50);
    EXPECT_EQ(snapshot->alpha, 0.5);
    const Pixels saved = capturePixels(*snapshot->texture()).value();

    paint(*snapshot, rect(0, 0, 200, 100, {0, 1, 0}));
    // Without shouldSave the call does nothing, so the resume brings back the red picture and not
    // the green one.
    snapshot->save2file();  // not asked for
    engine.advance(50);
    systemEvents().emit(SystemEvent::applicationSuspend);
    systemEvents().emit(SystemEvent::applicationResume);
    EXPECT_TRUE(capturePixels(*snapshot->texture())->rgba == saved.rgba);

    // The file keeps its name, and the picture of the first resume is still loaded.
    paint(*snapshot, rect(50, 0, 100, 60, {0, 0, 1}));
    snapshot->shouldSave = true;
    snapshot->save2file();
    engine.advance(50);
    const Pixels savedAgain = capturePixels(*snapshot->texture()).value();
    systemEvents().emit(SystemEvent::applicationResume);
    EXPECT_TRUE(capturePixels(*snapshot->texture())->rgba == savedAgain.rgba);
    EXPECT_EQ(keptFiles(), 1u);
    EXPECT_TRUE(keeper.clearCache());
    EXPECT_EQ(keptFiles(), 0u);
}

TEST_F(SnapshotKeeperTest, CapturesAreKeptOnAndroidOnly) {
    for (const bool isAndroid : {false, true}) {
        app().pf.isAndroid = isAndroid;
        SnapshotKeeper keeper;
        const Ref<Rect> shape = create<Rect>(300, 400, 60, 40);
        const int before = stage().count();
        // The capture takes exactly the place of the shape and adds one object to the stage.
        EXPECT_EQ(keeper.capture(*shape)->contentBounds(), shape->contentBounds());
        EXPECT_EQ(stage().count(), before + 1);
        // The bool serves as the expected number: one file on Android, none elsewhere. The screen
        // is captured only after this count.
        EXPECT_EQ(keptFiles(), isAndroid);
        EXPECT_EQ(keeper.captureScreen()->contentBounds(), viewport().visibleArea());
    }
}

TEST_F(SnapshotKeeperTest, AFailedWriteIsReported) {
    SnapshotKeeper keeper;
    // Deleted after the keeper was made, so that its writes have no folder to go to.
    deleteTree("tmp_for_android", Folder::temporary);
    std::vector<bool> results;
    // A new snapshot saves itself without being asked, so the listener must be added before the
    // engine advances.
    keeper.newSnapshot(stage(), 10, 10)->saved.add([&](bool isWritten) { results.push_back(isWritten); });
    engine.advance(50);
    EXPECT_EQ(results, std::vector{false});
    EXPECT_FALSE(keeper.captureBounds({0, 0, 10, 10}));
}

}  // namespace
}  // namespace ruxi::spare
