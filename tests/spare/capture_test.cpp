/*
 * Runs the photo capture as a user meets it: named buttons lead from page to page, simulated
 * fingers move the picture, and the confirmed image arrives through a callback in the fixture.
 * Tests of the cover alone read its picture group and capture bounds, while others compare pixels
 * of the screen with those handed over, or check which page or alert is shown. Album photos come
 * from a temporary folder that a test fills before it opens the album. The remaining tests decode
 * photos directly and check how they are turned upright.
 */
#include "spare/capture/capture.h"

#include <fstream>

#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/display/capture.h"
#include "engine/draw/photos_folder.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "lib/config/app.h"
#include "lib/start/set_up.h"
#include "lib/ui_fixture.h"
#include "monkey.h"
#include "spare/capture/cover.h"
#include "spare/capture/photo_library.h"
#include "spare/capture/photo_orientation.h"
#include "spare/movie/movie_rect.h"

namespace ruxi::spare {
namespace {

struct CaptureTest : UiTest {
    Play play{engine};
    Ref<Image> result;

    CaptureTest() {
        setUpApp({});
        setPhotosHome(fullPath("", Folder::temporary).value());
    }
    Ref<Capture> open(const std::string& coverType) {
        const Ref<Capture> capture =
            create<Capture>(coverType, [this](const Ref<Image>& image) { result = image; });
        capture->showMenu();
        return capture;
    }
    Ref<Cover> addCover() {
        const Ref<Cover> cover = create<Cover>("rect", "character.png", Vec2{1536, 2048});
        cover->enablePinchZoom();
        cover->enableMaskTransform();
        return cover;
    }
    void tapOn(const std::string& name) { play.line("tap \"" + name + "\""); }
    // Two fingers about the centre of the screen, from one distance to another.
    void pinch(double from, double to) {
        // Both fingers stay level with the centre and move apart by equal steps, so the scale
        // should change by to / from: 200 to 300 gives 1.5.
        press(1, {768 - from, 1024});
        press(2, {768 + from, 1024});
        for (int step = 0; step < 20; ++step) {
            moveBy(1, (from - to) / 20, 0);
            moveBy(2, (to - from) / 20, 0);
        }
        lift(1);
        lift(2);
    }
};

TEST_F(CaptureTest, OneFingerPansAndTwoZoomWithinLimits) {
    const Ref<Cover> cover = addCover();
    const Group& picture = cover->pictureGroup();
    press(1, {700, 900});
    moveBy(1, 50, -30);
    lift(1);
    EXPECT_EQ(picture.localToContent({}), (Vec2{818, 994}));
    pinch(200, 300);
    EXPECT_NEAR(picture.xScale, 1.5, 0.03);
    // Four times 1.5 would be 6, and the pinch after it would shrink 2 to 0.25. The limits hold
    // the scale at 2 and 0.5.
    pinch(100, 400);
    EXPECT_EQ(picture.yScale, 2);
    pinch(400, 50);
    EXPECT_EQ(picture.yScale, 0.5);
    EXPECT_FALSE(findShown("dot"));
}

TEST_F(CaptureTest, FingersOnOnePointDoNotLoseThePicture) {
    const Ref<Cover> cover = addCover();
    press(1, {700, 900});
    // The fingers are 0 apart, so a scale taken as a quotient of distances would divide by zero.
    // It has to stay 1, while the midpoint moves by half of 10 and takes the picture along by 5.
    press(2, {700, 900});
    moveBy(2, 10, 0);
    EXPECT_EQ(cover->pictureGroup().xScale, 1);
    EXPECT_EQ(cover->pictureGroup().x, 5);
}

TEST_F(CaptureTest, InTheSimulatorADotStaysUntilItIsTappedTwice) {
    app().pf.isSimulator = true;
    addCover();
    tap({700, 900});
    engine.advance(1000);
    EXPECT_TRUE(findShown("dot"));
    tap({700, 900});
    tap({700, 900});
    EXPECT_FALSE(findShown("dot"));
}

TEST_F(CaptureTest, AHandleStopsAtItsLimitAndWaitsForTheFinger) {
    const Ref<Cover> cover = addCover();
    press(1, {1280, 1024});
    // The window starts 1024 wide about x 768, with its handle at 1280, and the finger overshoots
    // both limits, 1280 and 512. Coming back from 1530 to 1450 must not narrow it yet, as a handle
    // that followed each step would do. The changed y shows that a side handle leaves the height
    // alone.
    for (const auto& [x, width] : {std::pair{1530., 1280.}, {1450, 1280}, {1230, 1177.6}, {500, 512}}) {
        move(1, {x, 1100});
        EXPECT_NEAR(cover->getCaptureBounds().width(), width, 0.01) << x;
        EXPECT_EQ(cover->getCaptureBounds().height(), 1024);
    }
}

TEST_F(CaptureTest, TheResultIsWhatTheWindowShowed) {
    const Ref<Capture> capture = open("circle");
    capture->editStandIn(true);
    pinch(200, 300);
    press(1, {1280, 1024});
    moveBy(1, -125, 0);
    lift(1);
    pinch(300, 240);
    // The drag has left a window of 768 by 1024: 768 ± 384 across and 1024 ± 512 down. It is
    // captured before the tap, since it has to hold what was visible on confirming.
    const Pixels window = captureScreen({384, 512, 1152, 1536}).value();
    tapOn("captureOk");

    const Pixels cut = captureObject(*result).value();
    ASSERT_EQ(cut.rgba.size(), window.rgba.size());
    int kept = 0, changed = 0, clearButCutOff = 0;
    // Counts opaque pixels, opaque ones whose red differs from the screen, and transparent ones
    // where the screen was bright. Many of the last kind would mean that the window showed more
    // than was cut.
    for (std::size_t i = 0; i < cut.rgba.size(); i += 4) {
        kept += cut.rgba[i + 3] == 255;
        changed += cut.rgba[i + 3] == 255 && std::abs(cut.rgba[i] - window.rgba[i]) > 8;
        clearButCutOff += cut.rgba[i + 3] == 0 && window.rgba[i] > 220;
    }
    EXPECT_NEAR(kept, pi * 384 * 512, 15000);
    EXPECT_LT(changed, 5000);  // the handles
    EXPECT_LT(clearButCutOff, 100);
    EXPECT_FALSE(capture->isRemoved());
}

TEST_F(CaptureTest, WhereThePhotoLeavesTheWindowEmptyItShowsWhatIsCut) {
    open("rect")->editPicture("character.png", {300, 400}, true);
    pinch(400, 50);
    const Pixels corner = captureScreen({300, 560, 310, 570}).value();
    tapOn("captureOk");
    const Pixels cut = captureObject(*result).value();
    // The first pixel of the cut is its upper left corner. The captured patch lies elsewhere in
    // the same empty margin, so the colours can be compared although the places differ.
    for (int channel = 0; channel < 4; ++channel) EXPECT_NEAR(cut.rgba[channel], corner.rgba[channel], 2);
}

TEST_F(CaptureTest, TheCameraPictureTurnsWithTheDevice) {
    open("circle")->callCamera();
    const Group& picture = findShown("camera_page").as<Group>()->child(0).as<Cover>()->pictureGroup();
    for (const auto& [type, rotation] :
         {std::pair{"portraitUpsideDown", -180}, {"landscapeLeft", -180}, {"portrait", 0}}) {
        programEvents("orientation").emit({"orientation", type});
        EXPECT_EQ(picture.rotation, rotation) << type;
    }
}

TEST_F(CaptureTest, AnAlbumOfSeveralPagesSurvivesAllFingers) {
    std::filesystem::create_directories(photosFolder());
    for (int i = 0; i < 20; ++i)
        std::ofstream(photosFolder() / (std::to_string(i) + ".png"))
            << *readFile("assets/images/scene/common/close.png", Folder::resource);
    Ref<Capture> capture = open("circle");
    tapOn("album");
    play.line("drag 1200,900 200,900 over 200ms");
    engine.advance(1000);
    tapOn("photo 10");
    EXPECT_TRUE(findShown("edit_page"));

    // The run before may have closed its capture, so each seed gets a new one, with the cover type
    // alternating.
    for (unsigned seed = 1; seed <= 12; ++seed) {
        capture->removeSelf();
        capture = open(seed % 2 ? "circle" : "plain");
        Monkey(engine, seed, {.targets = {"album", "camera", "photo 2", "captureOk", "back2", "R", "U"}})
            .playUntil([&] { return capture->isRemoved(); }, 8000);
    }
    finishFileWork();
}

TEST(PhotoOrientationTest, EachOfTheEightComesUpright) {
    const auto pixels = [](std::string_view letters) {
        PixelBytes rgba;
        for (const char letter : letters) rgba.insert(rgba.end(), 4, letter);
        return rgba;
    };
    // The stored picture is abc above def. Orientation 6 gives da, eb, fc, a quarter turn
    // clockwise that makes the old top row the right column. From 5 on the sides are swapped, so
    // the width becomes 2.
    const char* shown[] = {"abcdef", "cbafed", "fedcba", "defabc", "adbecf", "daebfc", "fcebda", "cfbead"};
    for (int orientation = 1; orientation <= 8; ++orientation) {
        const RawPicture picture = upright({3, 2, pixels("abcdef")}, orientation);
        EXPECT_EQ(picture.rgba, pixels(shown[orientation - 1])) << orientation;
        EXPECT_EQ(picture.width, orientation <= 4 ? 3 : 2);
    }
}

TEST_F(CaptureTest, APhotoTakenSidewaysIsTurnedByItsTag) {
    using namespace std::string_literals;
    const std::string movie = readFile(sampleMovie, Folder::resource).value();
    const std::string jpeg = movie.substr(0, jpegLength(movie).value());
    // The photo is stored 576 wide and becomes 768 wide by a quarter turn. The first two blocks
    // turn it. With the last three it still has to be decoded, at its stored width.
    const struct {
        std::string exif;
        int width;
    } cases[] = {{"MM\0*\0\0\0\x08\0\1\x01\x12\0\3\0\0\0\1\0\6\0\0"s, 768},
                 {"II*\0\x08\0\0\0\1\0\x12\x01\3\0\1\0\0\0\x08\0\0\0"s, 768},
                 {"MM\0*\0\0\0\x08\0\1\x01\x12\0\3\0\0\0\1\0\x09\0\0"s, 576},
                 {"MM\0*\0\0\0\x08\xff\xff\x01\x12"s, 576},
                 {"MM\0*\xff\xff\xff\xff"s, 576}};
    for (const auto& [exif, width] : cases) {
        // The segment goes right behind the two opening bytes of the JPEG. Its length includes the
        // 2 length bytes and the 6 of the Exif mark, so a block of 22 bytes gives 30. Only the low
        // length byte is computed, which limits a block to 247 bytes.
        const std::string segment = "\xff\xe1\0"s + static_cast<char>(exif.size() + 8) + "Exif\0\0"s + exif;
        EXPECT_EQ(decodePhoto(std::string(jpeg).insert(2, segment), 4096).value().width, width);
    }
}

TEST_F(CaptureTest, WithoutALibraryItClosesAndSaysSoButTheSimulatorHasAPhoto) {
    const Ref<Capture> capture = open("rect");
    tapOn("album");
    EXPECT_TRUE(capture->isRemoved());
    engine.advance(600);
    tapOn("alert-1");
    engine.advance(500);

    app().pf.isSimulator = true;
    open("rect");
    tapOn("album");
    EXPECT_TRUE(findShown("edit_page"));
}

TEST_F(CaptureTest, ADamagedPhotoSaysSoAndTheAlbumStays) {
    std::filesystem::create_directories(photosFolder());
    // An ending in capitals still counts as a photo and the text file does not, so photo 1 is the
    // only entry. Its 900 bytes are too few to decode, which has to end in an alert when it is
    // tapped.
    std::ofstream(photosFolder() / "half.PNG") << readFile("character.png", Folder::resource)->substr(0, 900);
    std::ofstream(photosFolder() / "notes.txt") << "no photo";
    open("rect");
    tapOn("album");
    finishFileWork();
    EXPECT_FALSE(findShown("photo 2"));
    tapOn("photo 1");
    engine.advance(500);
    EXPECT_TRUE(findShown("alert-1"));
    EXPECT_TRUE(findShown("album_page"));
}

}  // namespace
}  // namespace ruxi::spare
