#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "app/drawings/saved_drawings.h"
#include "app/drawings_fixture.h"
#include "app/scenes.h"
#include "app/ui/open_drawing.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/display/capture.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "lib/storage/crypto.h"
#include "lib/system/screen.h"
#include "test_run.h"

namespace ruxi {

namespace {

namespace fs = std::filesystem;

bool isAbout(const Pixels& pixels, int x, int y, const Colour& colour) {
    const unsigned char* rgba = &pixels.rgba.at((static_cast<std::size_t>(y) * pixels.width + x) * 4);
    return std::abs(rgba[0] / 255.0 - colour.r) < 0.3 && std::abs(rgba[1] / 255.0 - colour.g) < 0.3 &&
           std::abs(rgba[2] / 255.0 - colour.b) < 0.3;
}

// The program from its start, in folders of its own.
struct GalleryTest : testing::Test {
    const fs::path home = fs::path(testing::TempDir()) / "ruxi-gallery";
    std::optional<Engine> engine;

    GalleryTest() {
        engine.emplace(Options{.headless = true, .home = home, .seed = 5});
        enterScenes();
        setUpApp({});
    }

    void start() {
        ASSERT_TRUE(startProgram({}, "home"));
        systemEvents().emit(SystemEvent::applicationStart);
        engine->advance(1500);
    }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }
    // Whether a replay has drawn there. The picture is half as large as the content.
    bool isPainted(double x, double y) {
        return !isAbout(engine->picture(), static_cast<int>(x / 2), static_cast<int>(y / 2),
                        Colour::fromHex("fbf6ea"));
    }
    static std::vector<std::string> names(const char* list) {
        std::vector<std::string> names;
        for (const Json& entry : Data.load(list, Json::array()))
            names.push_back(entry.is_object() ? entry["name"].get<std::string>() : entry.get<std::string>());
        return names;
    }
};

// A thick line through the middle.
std::vector<DrawnLine> line(const Colour& colour) {
    return {{{"brush_test04", 100, colour}, 1, {{568, 1024}, {768, 1030}, {968, 1024}}}};
}
const Colour red{1, 0, 0, 1}, green{0, 1, 0, 1};

TEST_F(GalleryTest, IsPlayedAndLeavesNothingBehind) {
    for (int i = 1; i <= 9; ++i) keepDrawing("d" + std::to_string(i), line(red));
    start();
    int objects = 0;
    // The first visit makes what lasts for the whole run.
    for (const bool isFirst : {true, false}) {
        std::ifstream lines(sourceFile("tests/app/gallery_test.play"));
        ASSERT_TRUE(lines);
        ASSERT_EQ(Play(*engine).run(lines), 0);
        if (isFirst) objects = RefCounted::liveObjects();
    }
    EXPECT_EQ(RefCounted::liveObjects(), objects);
}

TEST_F(GalleryTest, ThrowsAwayTheDrawingInTheFrame) {
    for (const char* name : {"a", "b", "c", "d", "e"}) keepDrawing(name, line(red));
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"bin\"\nwait 300ms");
    // The newest hangs first. An eager finger taps again while the next frame comes.
    const Vec2 bin = findShown("drawing 2/bin")->worldPlace();
    const std::string tap = "tap " + std::to_string(bin.x) + "," + std::to_string(bin.y) + "\n";
    play(tap + tap + "wait 850ms\nexpect scene gallery");
    EXPECT_EQ(names("saved.data"), (std::vector<std::string>{"a", "b", "c", "e"}));
    EXPECT_EQ(names("delete.data"), (std::vector<std::string>{"data/d"}));
    EXPECT_TRUE(fileExists("data/d/draw.pack"));
    for (int i = 0; i < 4; ++i) play("tap \"drawing 1/bin\"\nwait 850ms");
    EXPECT_TRUE(names("saved.data").empty());
    play("wait 1000ms\nexpect scene home\nexpect no \"gallery\"");
}

TEST_F(GalleryTest, AFingerThatIsHeldWhileAFrameGoesDoesNothing) {
    for (const char* name : {"a", "b"}) keepDrawing(name, line(red));
    start();
    play(
        "tap \"gallery\"\nwait 1500ms\ntap \"bin\"\nwait 300ms\n"
        "press \"drawing 1/bin\" finger 1\npress \"close\" finger 2\nrelease finger 1\n"
        "wait 50ms\nrelease finger 2\nwait 500ms\nexpect \"drawing 1/bin\"\nexpect no \"drawing 2\"");
}

// Two clicks, 300 ms apart.
TEST_F(GalleryTest, ADoubleClickDoesOneThing) {
    for (const char* name : {"a", "b", "c"}) keepDrawing(name, line(red));
    start();
    const auto clickTwice = [this](const char* button) {
        const Vec2 place = findShown(button)->worldPlace();
        const std::string tap = "tap " + std::to_string(place.x) + "," + std::to_string(place.y) + "\n";
        play(tap + "wait 240ms\n" + tap + "wait 1000ms");
    };
    play("tap \"gallery\"\nwait 1500ms\ntap \"drawing 1/video\"\nwait 1000ms");
    clickTwice("ui7-icon-x");
    play("expect \"bin\"\ntap \"bin\"\nwait 300ms");
    clickTwice("drawing 1/bin");
    EXPECT_EQ(names("saved.data"), (std::vector<std::string>{"a", "b"}));
}

TEST_F(GalleryTest, KeepsADrawingWhenTheListCannotBeSaved) {
    keepDrawing("a", line(red));
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"bin\"\nwait 300ms");
    fs::create_directories(home / "documents" / "saved.data_c@tmp" / "in the way");
    play("tap \"drawing 1/bin\"\nwait 500ms\nexpect \"drawing 1\"");
    EXPECT_TRUE(names("delete.data").empty());
}

TEST_F(GalleryTest, ADamagedListTakesNoDrawingAway) {
    expectUnhandledErrors();
    // By name they would come in another order.
    for (const char* name : {"c", "thrown away", "b", "a"}) {
        keepDrawing(name, line(red));
        const auto age = std::chrono::minutes(name[0] - 'a');
        fs::last_write_time(home / "documents/data" / name / "draw.pack",
                            fs::file_time_type::clock::now() - age);
    }
    writeFile("data/b/check.sign", *calculateMD5("data/b/draw.pack"));  // finished
    Data.save("delete.data", Json{"data/thrown away"});
    for (const char* damage : {"", "no list at all"}) {
        writeFile("saved.data_c", damage);
        const SavedDrawings found;
        ASSERT_EQ(names("saved.data"), (std::vector<std::string>{"c", "b", "a"})) << damage;
        EXPECT_EQ(found.all()[0].type, "temp");
        EXPECT_EQ(found.all()[1].type, "tutorial_draw");
    }
}

// What the list names may come from anywhere.
TEST_F(GalleryTest, ShowsOnlyWhatLiesInAFolderOfItsOwn) {
    keepDrawing("a", line(red));
    Json list = Data.load("saved.data", Json::array());
    for (const Json& name : Json{"..", "", ".", "a/../../b", 7, "../../etc"})
        list.push_back({{"name", name}});
    list.push_back("a");
    ASSERT_TRUE(Data.save("saved.data", list));
    start();
    play("tap \"gallery\"\nwait 1500ms\nexpect \"drawing 1\"\nexpect no \"drawing 2\"");
}

TEST_F(GalleryTest, APictureIsMadeAnewWhenItIsMissingDamagedOrTooOld) {
    const std::string old = [] {
        Pixels pixels{64, 64, {}};
        for (int i = 0; i < 64 * 64; ++i) pixels.rgba.insert(pixels.rgba.end(), {0, 255, 0, 255});
        return *encodePng(pixels);
    }();
    struct Case {
        const char* name;
        const char* type;
        std::string thumbnail;  // empty: missing
        int secondsAfter;       // the strokes
        bool isMadeAnew;
        bool hasNewerStickers = false;
        int strokesAge = 3600;
    };
    const std::vector<Case> cases = {
        {"missing", "temp", "", 0, true},
        {"damaged", "tutorial_draw", old.substr(0, 60), 9, true},
        {"drawn-on", "temp", old, -9, true},
        {"finished", "tutorial_draw", old, -9, false},
        {"stuck-on", "temp", old, 9, true, true},
        {"made before the clock was set back", "temp", old, 7200, true},
        {"drawn before the clock was set back", "temp", old, -7300, false, false, -7200},
        {"current", "temp", old, 9, false}};
    for (const Case& each : cases) {
        keepDrawing(each.name, line(red), {}, each.type);
        const fs::path folder = home / "documents" / "data" / each.name;
        if (each.thumbnail.empty()) continue;
        ASSERT_TRUE(writeFile(std::string("data/") + each.name + "/thumb.png", each.thumbnail));
        const auto strokes =
            fs::last_write_time(folder / "draw.pack") - std::chrono::seconds(each.strokesAge);
        fs::last_write_time(folder / "draw.pack", strokes);
        fs::last_write_time(folder / "thumb.png", strokes + std::chrono::seconds(each.secondsAfter));
        fs::last_write_time(folder / "data.json",
                            strokes + std::chrono::seconds(each.hasNewerStickers ? 20 : 0));
    }
    start();
    play("tap \"gallery\"\nwait 1500ms");
    for (const Case& each : cases) {
        const auto thumbnail =
            decodePicture(readFile(std::string("data/") + each.name + "/thumb.png").value_or(""));
        ASSERT_TRUE(thumbnail) << each.name;
        EXPECT_TRUE(
            isAbout(*thumbnail, thumbnail->width / 2, thumbnail->height / 2, each.isMadeAnew ? red : green))
            << each.name;
    }
}

TEST_F(GalleryTest, APictureThatIsBeingMadeIsNotInTheWay) {
    keepDrawing("long", std::vector<DrawnLine>(3000, line(red)[0]));
    start();
    play("tap \"gallery\"\nwait 1500ms");
    ASSERT_FALSE(fileExists("data/long/thumb.png"));
    play("tap \"back\"\nwait 2000ms\nexpect scene home");
}

TEST_F(GalleryTest, AReplayOfDamagedStrokesShowsWhatIsLeftAndCanBeClosed) {
    std::vector<DrawnLine> lines = line(red);
    lines[0].way.push_back({28000, 1024});
    keepDrawing("game", lines, {.type = "remote_vs_draw"}, "remote_vs_draw");
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"drawing 1/video\"\nwait 1000ms");
    EXPECT_TRUE(isPainted(720, 1024));
    play("tap \"ui7-icon-x\"\nwait 500ms");
}

TEST_F(GalleryTest, APhotoShowsTheDrawingOnItsSheet) {
    struct Case {
        const char* name;
        DrawingInfo info;
        Vec2 from, to;  // where the line is seen
    };
    const Case cases[] = {
        {"in its place", {}, {300, 500}, {700, 500}},
        {"centred", {.bounds = Bounds{300, 500, 700, 500}}, {568, 1024}, {968, 1024}},
        {"from a wider screen", {.canvasSize = {3072, 2048}}, {534, 762}, {734, 762}},
        {"of a game for two", {.canvasSize = {2304, 3072}, .type = "remote_vs_draw"}, {302, 502}, {700, 502}},
    };
    setPhotosHome(home);
    for (const Case& each : cases)
        keepDrawing(each.name, {{{"brush_test04", 100, red}, 1, {{300, 500}, {500, 500}, {700, 500}}}},
                    each.info);
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"camera\"\nwait 300ms");
    int frame = std::size(cases);
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        fs::remove_all(home / "Pictures");
        play("tap \"drawing " + std::to_string(frame--) + "/camera\"\nwait 2500ms");
        std::vector<fs::path> photos;
        for (const auto& entry : fs::recursive_directory_iterator(home / "Pictures"))
            if (entry.is_regular_file()) photos.push_back(entry.path());
        ASSERT_EQ(photos.size(), 1u);
        std::ifstream file(photos[0], std::ios::binary);
        const auto photo = decodePicture(std::string(std::istreambuf_iterator<char>(file), {}));
        ASSERT_TRUE(photo);
        EXPECT_EQ(photo->width, 1536);
        EXPECT_EQ(photo->height, 2048);
        const int left = static_cast<int>(each.from.x), right = static_cast<int>(each.to.x),
                  y = static_cast<int>(each.from.y);
        EXPECT_TRUE(isAbout(*photo, (left + right) / 2, y, red));
        for (const int x : {left - 80, right + 80}) EXPECT_TRUE(isAbout(*photo, x, y, Colour{}));
    }
}

TEST_F(GalleryTest, AReplayIsSeenInTheMiddleAndEndsWithTheStickers) {
    DrawingInfo info;
    info.bounds = Bounds{300, 400, 700, 600};  // from before the second line
    info.attachments.push_back({.filename = "assets/images/scene/draw/export/pasters/heart.png",
                                .transform = {.position = {-268, -24}, .scale = {2, 2}}});
    const BrushLook thick{"brush_test04", 100, red};
    keepDrawing("a",
                {{thick, 1, {{300, 500}, {500, 500}, {700, 500}}},
                 {thick, 1, {{300, 1500}, {500, 1500}, {700, 1500}}}},
                info);
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"video\"\nwait 500ms");
    EXPECT_FALSE(isPainted(768, 1024));
    engine->advance(1000);
    for (const double y : {524, 1024, 1524}) EXPECT_TRUE(isPainted(768, y)) << y;
}

TEST_F(GalleryTest, ADrawingFromAWideWindowIsReplayedAsLargeAsItFits) {
    const DrawingInfo wide{.canvasSize = {3642, 2048}};
    const BrushLook thick{"brush_test04", 100, red};
    keepDrawing("all over it", {{thick, 1, {{-900, 500}, {-880, 500}, {2380, 500}, {2400, 500}}}}, wide);
    keepDrawing("at its left", {{thick, 1, {{-700, 500}, {-680, 500}, {80, 500}, {100, 500}}}}, wide);
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"drawing 1/video\"\nwait 1500ms");
    const auto isPainted = [this](int x) {  // the picture is half as large as the content
        return !isAbout(engine->picture(), x / 2, 512, Colour::fromHex("fbf6ea"));
    };
    for (const int x : {400, 1136}) EXPECT_TRUE(isPainted(x)) << x;
    for (const int x : {300, 1236}) EXPECT_FALSE(isPainted(x)) << x;
    play("tap \"ui7-icon-x\"\nwait 800ms\ntap \"drawing 2/video\"\nwait 1500ms");
    for (const int x : {60, 1476}) EXPECT_TRUE(isPainted(x)) << x;
}

// A finished drawing is opened by its pictures, an unfinished one by its strokes.
TEST_F(GalleryTest, ADrawingFromAWindowOfAnotherShapeIsOpenedWhole) {
    const BrushLook thick{"brush_test04", 100, red};
    keepDrawing("wide", {{thick, 1, {{-900, 500}, {-800, 500}, {-700, 500}}}}, {.canvasSize = {3642, 2048}});
    keepDrawing("game", {{thick, 1, {{168, 500}, {268, 500}, {368, 500}}}},
                {.canvasSize = {2304, 3072}, .type = "remote_vs_draw"}, "remote_vs_draw");
    const std::pair<double, Vec2> cases[] = {{268, {1536, 2048}}, {-800, {3642, 2048}}};
    start();
    for (const auto& [x, sheet] : cases)
        for (const int visit : {1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << x << ", visit " << visit);
            // What was changed last hangs first.
            play("tap \"gallery\"\nwait 1500ms\ntap \"drawing " +
                 std::string(visit == 1 && x < 0 ? "2" : "1") + "\"\nwait 2500ms");
            EXPECT_EQ(screen().size(), sheet);
            const Vec2 place = viewport().toWindow(768, 1024).apply(Vec2{x, 500});
            EXPECT_TRUE(
                isAbout(engine->picture(), static_cast<int>(place.x), static_cast<int>(place.y), red));
            play(
                "drag 768,700 868,700 over 200ms\nwait 1500ms\ntap \"drop\"\nwait 600ms\ntap \"back\"\n"
                "wait 2500ms\nexpect scene gallery\ntap \"back\"\nwait 2000ms");
        }
}

TEST_F(GalleryTest, ADrawingFromAnotherWindowIsNoSmallerThanWhatWasDrawnNeeds) {
    const AttachmentRecord highAbove{.filename = "assets/images/scene/game/win/ribbon1.png",
                                     .transform = {.position = {0, -2500}}};
    const struct {
        const char* name;
        Vec2 from, sheet;
        bool isLesson, isTakenBack;
        std::vector<AttachmentRecord> stickers;
        Vec2 shown;
    } cases[] = {{"in the middle", {700, 500}, {4096, 2048}, false, false, {}, {1536, 2048}},
                 {"high up", {700, -500}, {4096, 3400}, false, false, {}, {1536, 3400}},
                 {"beside a lesson", {-900, 500}, {4096, 2048}, true, false, {}, {3400, 2048}},
                 {"below a sticker", {-900, 500}, {4096, 2048}, true, false, {highAbove}, {3400, 2048}},
                 {"taken back", {-900, 500}, {4096, 2048}, true, true, {}, {1536, 2048}}};
    start();
    for (const auto& each : cases) {
        const Vec2 from = each.from;
        keepDrawing(each.name,
                    {{{"brush_test04", 100, red}, 1, {from, from + Vec2{100, 0}, {from.x + 200, 1000}}}},
                    {.canvasSize = each.sheet, .attachments = each.stickers});
        const std::string folder = std::string("data/") + each.name + "/";
        if (each.isLesson) writeFile(folder + "course.json", "{}");
        if (each.isTakenBack) {
            const Ref<DrawDataPacker> packer = packStream();
            packer->load(*readFile(folder + "draw.pack"));
            packer->packUndo(1, false);
            writeFile(folder + "draw.pack", packer->stream());
        }
        openDrawing({folder});
        play("wait 2500ms\nexpect scene tutorial_draw");
        EXPECT_EQ(screen().size(), each.shown) << each.name;
        gotoScene(scene_info::home());
        play("wait 1000ms\nexpect scene home");
    }
}

TEST_F(GalleryTest, AGameForTwoThatReachesDownToTheEdgeIsOpenedAboveTheTray) {
    keepDrawing("game", {{{"brush_test04", 100, red}, 1, {{168, 1950}, {268, 1950}, {368, 1950}}}},
                {.canvasSize = {2304, 3072}, .type = "remote_vs_draw"}, "remote_vs_draw");
    start();
    play("tap \"gallery\"\nwait 1500ms\ntap \"drawing 1\"\nwait 2500ms");
    const Vec2 place = viewport().toWindow(768, 1024).apply(Vec2{268, 1950});
    EXPECT_TRUE(isAbout(engine->picture(), static_cast<int>(place.x), static_cast<int>(place.y), red));
}

// Its canvas is larger than the screen.
TEST_F(GalleryTest, AGameForTwoIsReplayedAsLargeAsItWasDrawnUnlessItReachesBeyondTheScreen) {
    const DrawingInfo info{.canvasSize = {2304, 3072}, .type = "remote_vs_draw"};
    const BrushLook thick{"brush_test04", 100, red};
    keepDrawing("wide", {{thick, 1, {{68, 500}, {-100, 500}, {-232, 500}}}}, info);
    keepDrawing("small", {{thick, 1, {{300, 500}, {500, 500}, {700, 500}}}}, info);
    start();
    play("tap \"gallery\"\nwait 1500ms");
    play("tap \"drawing 1/video\"\nwait 1500ms");
    for (const double x : {400, 600}) EXPECT_TRUE(isPainted(x, 500)) << x;
    for (const double x : {300, 700}) EXPECT_FALSE(isPainted(x, 500)) << x;
    play("tap \"ui7-icon-x\"\nwait 800ms\ntap \"drawing 2/video\"\nwait 1500ms");
    EXPECT_TRUE(isPainted(122, 634));
}

TEST_F(GalleryTest, MusicStaysAsItWasSwitched) {
    keepDrawing("a", line(red));
    start();
    const auto volume = [] { return SoundLoader.plays("bg").at(0).volume(); };
    engine->advance(2000);
    EXPECT_GT(volume(), 0.9);
    systemEvents().emit(SystemEvent::applicationSuspend);
    engine->advance(1100);
    EXPECT_EQ(volume(), 0);
    systemEvents().emit(SystemEvent::applicationResume);
    engine->advance(1100);
    EXPECT_GT(volume(), 0.9);
    play("tap \"music-on\"\nwait 1100ms");
    EXPECT_EQ(volume(), 0);
    play("tap \"gallery\"\nwait 1500ms\ntap \"back\"\nwait 2000ms\nexpect scene home\nexpect \"music-off\"");
    EXPECT_EQ(volume(), 0);
    play("tap \"music-off\"\nwait 1100ms\nexpect \"music-on\"");
    EXPECT_GT(volume(), 0.9);
}

}  // namespace

}  // namespace ruxi
