#include "spare/capture/capture.h"

#include <fstream>

#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/draw/capture.h"
#include "engine/draw/photos_folder.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "lib/config/app.h"
#include "lib/start/set_up.h"
#include "lib/ui_fixture.h"
#include "spare/capture/cover.h"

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
    pinch(100, 400);
    EXPECT_EQ(picture.yScale, 2);
    pinch(400, 50);
    EXPECT_EQ(picture.yScale, 0.5);
    EXPECT_FALSE(findShown("dot"));
}

TEST_F(CaptureTest, FingersOnOnePointDoNotLoseThePicture) {
    const Ref<Cover> cover = addCover();
    press(1, {700, 900});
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
    const Pixels window = captureScreen({384, 512, 1152, 1536}).value();
    tapOn("captureOk");

    const Pixels cut = captureObject(*result).value();
    ASSERT_EQ(cut.rgba.size(), window.rgba.size());
    int kept = 0, changed = 0, clearButCutOff = 0;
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

TEST_F(CaptureTest, WithoutALibraryItClosesAndSaysSoButTheSimulatorHasAPhoto) {
    const Ref<Capture> capture = open("rect");
    tapOn("album");
    EXPECT_TRUE(capture->isRemoved());
    engine.advance(500);
    tapOn("alert-1");
    engine.advance(500);

    app().pf.isSimulator = true;
    open("rect");
    tapOn("album");
    EXPECT_TRUE(findShown("edit_page"));
}

TEST_F(CaptureTest, ADamagedPhotoSaysSoAndTheAlbumStays) {
    std::filesystem::create_directories(photosFolder());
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
