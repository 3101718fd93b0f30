#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/saved_drawings.h"
#include "app/drawings_fixture.h"
#include "app/scenes.h"
#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/options.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/draw/picture_codec.h"
#include "lib/config/app.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "lib/storage/crypto.h"
#include "strokes/records/draw_data_reader.h"
#include "test_run.h"

namespace ruxi {

namespace {

namespace fs = std::filesystem;

// Nothing can be written beyond so many bytes of a file.
class FullDisk {
  public:
    explicit FullDisk(rlim_t size) {
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual_);
        const rlimit full{size, usual_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &usual_); }

  private:
    rlimit usual_;
};

struct DrawingPageTest : testing::Test {
    const fs::path home = fs::path(testing::TempDir()) / "ruxi-drawing-page";
    std::optional<Engine> engine;

    DrawingPageTest() { start(); }
    void start(int width = 0, int height = 0) {
        engine.reset();
        engine.emplace(Options{.headless = true, .width = width, .height = height, .home = home, .seed = 5});
        enterScenes();
        setUpApp({});
    }
    // The files as they are at this moment are all that is left.
    void killAndStart() {
        const fs::path left = home.string() + "-left";
        fs::copy(home, left, fs::copy_options::recursive);
        engine.reset();
        fs::remove_all(home);
        fs::rename(left, home);
        start();
    }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }
    void open(const SavedDrawing& drawing = {}) {
        gotoScene(scene_info::home());
        engine->advance(100);
        gotoScene(scene_info::tutorial_draw({.dataDir = drawing.dataDir, .type = drawing.type}));
        engine->advance(2000);
    }
    // Which of the lines from 400 to 800 a child sees. The paper is pale, and the crayon
    // leaves little gaps.
    std::string seen() {
        const Pixels pixels = engine->picture();
        const auto isDark = [&pixels](int x, int y) {
            return pixels.rgba[(static_cast<std::size_t>(y) * pixels.width + x) * 4] < 128;
        };
        std::string lines;
        for (int y = 400; y <= 800; y += 100)
            for (int x = 300; x < 400; ++x)
                if (isDark(x, y / 2)) {
                    lines += std::to_string(y) + " ";
                    break;
                }
        return lines;
    }
    // What the list tells, oldest first: "name type", with "new" for names made up.
    static std::string list() {
        std::string text;
        for (const Json& entry : Data.loadJson("saved.data").value_or(Json::array())) {
            const auto name = entry["name"].get<std::string>();
            text += (name.size() == 12 ? "new" : name) + " " + entry["type"].get<std::string>() + "; ";
        }
        return text;
    }
    static SavedDrawing newestDrawing() { return SavedDrawings().all().at(0); }
};

// A line from edge to edge.
std::string line(int y) {
    const std::string at = "," + std::to_string(y);
    return "drag 400" + at + " 700" + at + " 1100" + at + " over 200ms\nwait 700ms\n";
}
const char* const leave = "tap \"drop\"\nwait 800ms\ntap \"back\"\nwait 1500ms\n";
const char* const finish =
    "wait 5000ms\ntap \"next\"\nwait 1500ms\ntap \"finish\"\nwait 500ms\ntap \"draw_complete/back\"\nwait "
    "1500ms\n";

// The strokes that can be read; -1 when there is anything else.
int strokesIn(const std::string& dataDir) {
    DrawDataReader reader(readFile(dataDir + "draw.pack").value_or("?"));
    for (int count = 0;;) {
        const DrawRecord::Kind kind = reader.read().kind;
        if (kind == DrawRecord::Kind::end) return count;
        if (kind == DrawRecord::Kind::error) return -1;
        count += kind == DrawRecord::Kind::fingerEnd;
    }
}

TEST_F(DrawingPageTest, AChildDrawsItsFirstPictureAndFindsItAgain) {
    ASSERT_TRUE(startProgram({}, "home"));
    systemEvents().emit(SystemEvent::applicationStart);
    std::ifstream lines(sourceFile("tests/app/first_road_test.play"));
    ASSERT_EQ(Play(*engine).run(lines), 0);

    EXPECT_EQ(list(), "new tutorial_draw; ");
    const std::string dataDir = newestDrawing().dataDir;
    EXPECT_EQ(strokesIn(dataDir), 7);
    const std::optional<DrawingDocument> document = loadDrawing(dataDir + "data.json");
    ASSERT_TRUE(document);
    EXPECT_EQ(document->editTimes, 2);
    EXPECT_EQ(document->info.attachments.size(), 2u);
    std::string digests;
    for (const char* name : {"1.png", "2.png", "thumb.png", "data.json", "draw.pack"})
        digests += (digests.empty() ? "" : ",") + calculateMD5(dataDir + name).value();
    EXPECT_EQ(readFile(dataDir + "check.sign"), digests);
    EXPECT_EQ(listFolder(dataDir)->size(), 6u);
}

TEST_F(DrawingPageTest, AfterAKillInTheMiddleOfAStrokeAllOthersAreThere) {
    open();
    play(line(400) + "tap 700,500\n" + line(600) + "press 400,800\nmove 700,800\nmove 900,800");
    killAndStart();
    EXPECT_EQ(list(), "new temp; ");
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 3);
    open(newestDrawing());
    EXPECT_EQ(seen(), "400 500 600 ");
    play(line(800) + finish);
    EXPECT_EQ(list(), "new tutorial_draw; ");
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 4);
}

TEST_F(DrawingPageTest, AKillInsideTheFirstSaveLeavesTheStrokes) {
    open();
    {
        FullDisk disk(200);  // with room for the strokes, and for no document
        play(line(400));
    }
    killAndStart();
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
    open(newestDrawing());
    EXPECT_EQ(seen(), "400 ");
}

TEST_F(DrawingPageTest, AFullDiskTakesNothingAway) {
    open();
    play(line(400));
    {
        FullDisk disk(30);
        play(line(500) + "expect \"alert\"\nwait 600ms\ntap \"alert-1\"\n" + line(600) +
             "expect no \"alert\"");
        EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
        play(std::string(finish) + "wait 600ms\ntap \"alert-1\"\nwait 800ms\nexpect scene tutorial_draw");
        EXPECT_EQ(list(), "new temp; ");
        EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
    }
    play("tap \"draw_complete/back\"\nwait 1500ms\nexpect scene home");
    EXPECT_EQ(list(), "new tutorial_draw; ");
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 3);
}

TEST_F(DrawingPageTest, OnAFullDiskBackWarnsBeforeItLeaves) {
    open();
    play(line(400));
    FullDisk disk(30);
    const std::string dismiss = "wait 600ms\ntap \"alert-1\"\nwait 5000ms\nexpect scene tutorial_draw\n";
    play(line(500) + dismiss + leave + dismiss);
    play(line(600) + leave + dismiss);  // there is more to lose now
    play("tap \"back\"\nwait 1500ms\nexpect scene home");
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
}

TEST_F(DrawingPageTest, AFailedQuickSaveIsTriedAgainOnLeavingAndAtExit) {
    for (const bool exits : {false, true}) {
        open();
        {
            FullDisk disk(30);
            play(line(400) + "wait 600ms\ntap \"alert-1\"\nwait 500ms");
        }
        if (exits)
            start();
        else
            gotoScene(scene_info::home());
        engine->advance(100);
        ASSERT_EQ(SavedDrawings().all().size(), exits ? 2u : 1u);
        EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
    }
}

TEST_F(DrawingPageTest, ANewDrawingTakesNoOlderOneAway) {
    open();
    play(line(400) + line(500));
    start();  // with the same seed
    ASSERT_TRUE(deleteFile("saved.data_c"));
    gotoScene(scene_info::tutorial_draw());
    play("wait 2000ms\n" + line(600));
    start();
    gotoScene(scene_info::tutorial_draw());
    play("wait 2000ms\n" + line(600));
    EXPECT_EQ(list(), "new temp; new temp; new temp; ");
    EXPECT_EQ(strokesIn(SavedDrawings().all().back().dataDir), 2);
}

TEST_F(DrawingPageTest, TheEndOfTheProgramKeepsThePicturesToo) {
    open();
    play(line(600));
    systemEvents().emit(SystemEvent::applicationExit);
    start();
    EXPECT_EQ(list(), "new tutorial_draw; ");
    EXPECT_TRUE(fileExists(newestDrawing().dataDir + "thumb.png"));
}

TEST_F(DrawingPageTest, FilesThatCannotBeReadAreKeptAside) {
    keepDrawing("a", {{{"brush_test04", 60}, 1, {{400, 400}, {700, 400}, {1100, 400}}}});
    const std::string damaged = "?" + readFile("data/a/draw.pack")->substr(1);
    writeFile("data/a/draw.pack", damaged);
    writeFile("data/a/1.png", "the only picture");
    deleteFile("data/a/data.json");
    ASSERT_EQ(mkfifo(fullPath("data/a/data.json")->c_str(), 0600), 0);
    open(newestDrawing());
    play(line(600));
    EXPECT_TRUE(fileExists("data/a/data.json.bad"));
    play(leave);
    EXPECT_EQ(readFile("data/a/draw.pack.bad"), damaged);
    EXPECT_EQ(readFile("data/a/1.png.bad"), "the only picture");
    EXPECT_EQ(strokesIn("data/a/"), 1);
}

// A game's drawing is made from its strokes alone; where they are damaged, its thumbnail is the last picture.
TEST_F(DrawingPageTest, TheLastPictureOfADamagedGameIsKept) {
    keepDrawing("whole", {{{"brush_test04", 60}, 1, {{400, 400}, {700, 400}, {1100, 400}}}});
    const std::string strokes = readFile("data/whole/draw.pack").value();
    const struct {
        const char* name;
        std::string damaged;
        int strokesLeft;
    } games[] = {
        {"no stream", "?" + strokes, 0},
        {"a false record", strokes + "\x90" + strokes, 1},
        {"broken off between two points", strokes.substr(0, strokes.size() - 3), 0},
    };
    for (const auto& [name, damaged, strokesLeft] : games) {
        SCOPED_TRACE(name);
        keepDrawing(name, {}, {.type = "remote_vs_draw"}, "remote_vs_draw");
        const std::string folder = std::string("data/") + name + "/";
        writeFile(folder + "draw.pack", damaged);
        writeFile(folder + "thumb.png", "the last picture");
        open(newestDrawing());
        play(line(600) + "wait 5000ms\nexpect \"next\"\n" + leave);
        EXPECT_EQ(readFile(folder + "draw.pack.bad"), damaged);
        EXPECT_EQ(readFile(folder + "thumb.png.bad"), "the last picture");
        EXPECT_EQ(strokesIn(folder), strokesLeft + 1);
    }
}

// The shapes of these windows give canvases of fractional and of odd sizes.
TEST_F(DrawingPageTest, WhatIsNotDrawnOverStaysPixelForPixel) {
    const auto oldLine = [](const std::string& dataDir) {
        const RawPicture outline = decodeRaw(readFile(dataDir + "1.png").value()).value();
        std::string pixels;
        for (int y = -700; y < -550; ++y) {
            const std::size_t row = outline.height / 2 + y;
            pixels.append(&outline.rgba[(row * outline.width + outline.width / 2 - 400) * 4], 800 * 4);
        }
        return pixels;
    };
    for (const bool hasCourse : {false, true}) {
        start(900, 1000);
        open();
        play(line(400) + leave);
        const std::string dataDir = newestDrawing().dataDir, first = oldLine(dataDir);
        ASSERT_NE(first, std::string(first.size(), 0));
        if (hasCourse) writeFile(dataDir + "course.json", "{}");
        for (const auto& [width, height] : {std::pair{900, 1000}, {1001, 1000}, {540, 1200}}) {
            start(width, height);
            open(newestDrawing());
            play(line(1200) + leave);
            ASSERT_EQ(newestDrawing().type, "tutorial_draw");
            EXPECT_TRUE(oldLine(dataDir) == first) << width << (hasCourse ? " with a course" : "");
        }
    }
}

TEST_F(DrawingPageTest, AStickerIsKeptWhereItSlidTo) {
    keepDrawing("a", {{{"brush_test04", 60}, 1, {{400, 400}, {700, 400}, {1100, 400}}}});
    open(newestDrawing());
    play(
        "tap \"next\"\nwait 2500ms\ntap \"paster-3\"\nwait 300ms\ndrag \"cat\" 158,1700 10,1000 over "
        "500ms\nwait 500ms");
    start();
    const AttachmentRecord cat = loadDrawing("data/a/data.json").value().info.attachments.at(0);
    EXPECT_GE(768 + cat.transform.position.x - cat.size.x * cat.transform.scale.x / 2, -1);
}

TEST_F(DrawingPageTest, AnUnfinishedDrawingThatIsFinishedHangsOnTheFirstPage) {
    keepDrawing("a", {{{"brush_test04", 60}, 1, {{400, 400}, {700, 400}, {1100, 400}}}});
    keepDrawing("b", {});
    setVariable("galleryPageNo", 2);
    open({"data/a/", "temp"});
    play(finish);
    EXPECT_EQ(list(), "b temp; a tutorial_draw; ");
    EXPECT_EQ(getVariable("galleryPageNo", 0), 1);
}

TEST_F(DrawingPageTest, ALongDrawingIsPaintedBehindTheOverlay) {
    std::vector<DrawnLine> lines(120, {{"brush_test04", 100}, 1, {{400, 400}, {700, 400}, {1100, 400}}});
    lines.push_back({{"brush_test04", 60}, 1, {{400, 600}, {700, 600}, {1100, 600}}});
    keepDrawing("a", lines);
    const std::string stream = *readFile("data/a/draw.pack");
    for (const bool waits : {false, true}) {
        gotoScene(scene_info::home());
        engine->advance(100);
        gotoScene(scene_info::tutorial_draw({.dataDir = "data/a/", .type = "temp"}));
        const Pixels first = engine->picture();
        engine->advance(50);
        EXPECT_TRUE(loading::isShown());
        EXPECT_FALSE(engine->picture().rgba == first.rgba) << "the overlay keeps moving";
        EXPECT_FALSE(findShown("drop"));
        if (waits) engine->advance(5000);
    }
    EXPECT_EQ(seen(), "400 600 ");
    EXPECT_EQ(readFile("data/a/draw.pack"), stream);
    play(line(800));
    EXPECT_EQ(strokesIn("data/a/"), 122);
}

TEST_F(DrawingPageTest, AReopenedDrawingStaysAsItIsUntilItIsChanged) {
    for (const char* name : {"a", "b"})
        keepDrawing(name, {{{"brush_test04", 60}, 1, {{400, 400}, {700, 400}, {1100, 400}}}}, {},
                    "tutorial_draw");
    open({"data/a/", "tutorial_draw"});
    play(leave);
    EXPECT_EQ(list(), "a tutorial_draw; b tutorial_draw; ");
    open({"data/a/", "tutorial_draw"});
    play(finish);
    EXPECT_EQ(list(), "a tutorial_draw; b tutorial_draw; new tutorial_draw; ");
    EXPECT_EQ(strokesIn(newestDrawing().dataDir), 1);
    open({"data/a/", "tutorial_draw"});
    play(line(600));
    EXPECT_EQ(list(), "b tutorial_draw; new tutorial_draw; a temp; ");
    play(leave);
    EXPECT_EQ(list(), "b tutorial_draw; new tutorial_draw; a tutorial_draw; ");
    EXPECT_EQ(strokesIn("data/a/"), 2);
}

// Screens differ in shape, and a drawing may come from a wider one.
TEST_F(DrawingPageTest, WhatLiesBesideTheScreenIsKeptToo) {
    const Vec2 sheet{2400, 2048};
    keepDrawing("a", {{{"brush_test04", 100}, 1, {{-350, 400}, {-300, 400}, {-250, 400}}}},
                {.canvasSize = sheet});
    for (int visit = 1; visit <= 2; ++visit) {  // first made of its strokes, then of its pictures
        open(newestDrawing());
        play(line(600) + leave);
        const std::optional<RawPicture> outline = decodeRaw(readFile("data/a/1.png").value_or(""));
        ASSERT_TRUE(outline);
        const int left = static_cast<int>(sheet.x) / 2 - 768 - 300;
        int drawn = 0;
        for (int y = 380; y < 420; ++y)
            drawn += outline->rgba.at((std::size_t(y) * outline->width + left) * 4 + 3) != 0;
        EXPECT_GT(drawn, 10) << "visit " << visit;
    }
}

// A hand rests on the tray while another one draws. Three touches there are meant.
TEST_F(DrawingPageTest, TheTrayHearsNothingOfAHandThatDraws) {
    const auto colour = [this] {
        const std::string dataDir = newestDrawing().dataDir;
        DrawDataReader reader(readFile(dataDir + "draw.pack").value());
        Colour last;
        for (DrawRecord record = reader.read(); record.kind != DrawRecord::Kind::end; record = reader.read())
            if (record.kind == DrawRecord::Kind::brush) last = record.brush.color;
        return last;
    };
    open();
    const std::string tapBlue = "press 412,1908 finger 2\nrelease finger 2\n";
    play("press 400,400 finger 1\nmove 500,400 finger 1\n" + tapBlue + "release finger 1\n" + line(500));
    EXPECT_NE(colour(), Colour::fromHex("0066cc"));
    play("press 400,600 finger 1\nmove 500,600 finger 1\n" + tapBlue + tapBlue + tapBlue +
         "release finger 1\n" + line(700));
    EXPECT_EQ(colour(), Colour::fromHex("0066cc"));
}

TEST_F(DrawingPageTest, SomethingToDrawOnIsKeptWithTheStrokes) {
    const auto openApple = [this] {
        gotoScene(scene_info::home());
        engine->advance(100);
        gotoScene(scene_info::tutorial_draw({.objectFile = "assets/images/scene/home/food.png"}));
        engine->advance(6000);
    };
    const auto isAppleSeen = [this] {
        const Pixels pixels = engine->picture();
        const auto* rgba = &pixels.rgba[(std::size_t{430} * pixels.width + 384) * 4];
        return rgba[0] > 200 && rgba[1] < 120;
    };
    openApple();
    EXPECT_TRUE(isAppleSeen());
    play(leave);
    EXPECT_EQ(list(), "") << "nothing was drawn";
    openApple();
    play(line(400) + leave);
    open(newestDrawing());
    EXPECT_TRUE(isAppleSeen());
}

// Whatever became of the strokes, the picture stays, and goes on from there.
TEST_F(DrawingPageTest, WhereStrokesGotLostThePictureGoesOn) {
    open();
    play(line(400) + line(500) + leave);
    const std::string dataDir = newestDrawing().dataDir, stream = *readFile(dataDir + "draw.pack");
    const fs::path folder = home / "documents" / dataDir, whole = home / "whole";
    fs::copy(folder, whole, fs::copy_options::recursive);
    const std::string cases[] = {"", stream.substr(0, stream.size() / 2 + 5),
                                 stream.substr(0, 15) + '\x9a' + stream.substr(16)};
    for (const std::string& damaged : cases) {
        SCOPED_TRACE(damaged.size());
        fs::remove_all(folder);
        fs::copy(whole, folder, fs::copy_options::recursive);
        ASSERT_TRUE(writeFile(dataDir + "draw.pack", damaged));
        std::string lines = "400 500 ";
        for (const int y : {600, 700, 800}) {
            open(newestDrawing());
            EXPECT_EQ(seen(), lines);
            play(line(y));
            lines += std::to_string(y) + " ";
            if (y == 700) play(leave);
        }
        start();
        open(newestDrawing());
        EXPECT_EQ(seen(), lines);
        EXPECT_EQ(list(), "new tutorial_draw; ");
        start();
    }
}

TEST_F(DrawingPageTest, NothingOutsideTheDrawingsIsOpened) {
    keepDrawing("a", {});
    for (const char* dataDir :
         {"data/../", "data//", "data/./", "data/a/../../", "/etc/", "data/a", "a/", "data/a/b/"}) {
        EXPECT_FALSE((SavedDrawing{dataDir, "temp"}.isSafe())) << dataDir;
    }
    open({"data/../", "temp"});
    play(line(400));
    EXPECT_EQ(list(), "a temp; new temp; ");
    EXPECT_FALSE(fileExists("draw.pack"));
}

}  // namespace

}  // namespace ruxi
