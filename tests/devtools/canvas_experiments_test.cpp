/*
 * Plays scripted touches on the drawing experiments in a headless engine and checks what reaches
 * the canvas. The evidence is either the list of dabs a canvas has recorded, which gives exact
 * places, or the alpha of captured pixels, which shows joins, widths and soft edges. The fixture
 * sets the app up before each test, and its `play` feeds lines to the same engine that the tests
 * advance.
 */
#include <gtest/gtest.h>

#include "devtools/experiments/brush_page.h"
#include "devtools/experiments/canvas_scale.h"
#include "devtools/experiments/region_canvas.h"
#include "devtools/experiments/soft_line.h"
#include "devtools/experiments/spline_canvas.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "lib/start/set_up.h"

namespace ruxi::devtools {

namespace {

// The order of the members matters: `engine` is built from `options`, and `play` from `engine`.
struct CanvasExperimentsTest : testing::Test {
    const Options options{
        .headless = true, .home = testing::TempDir() + "ruxi-canvas-experiments", .seed = 1};
    Engine engine{options};
    Play play{engine};

    void SetUp() override { setUpApp(options); }
    template <class Experiment>
    Ref<Experiment> open() {
        const Ref<Experiment> experiment = create<Experiment>();
        experiment->start({});
        return experiment;
    }
};

// `place` counts from the middle of the picture.
int alphaAt(const Pixels& pixels, Vec2 place) {
    // The casts cut towards zero. In a picture of 400 by 300, {-193, 0} is column 7 of row 150,
    // and its alpha is byte (150 * 400 + 7) * 4 + 3. Places must lie inside the picture, since a
    // column past the edge would be read from another row.
    const int x = pixels.width / 2 + static_cast<int>(place.x),
              y = pixels.height / 2 + static_cast<int>(place.y);
    return pixels.rgba.at((y * pixels.width + x) * 4 + 3);
}

// std::get throws for an entry that holds another alternative, so this suits textures made of
// stamps alone.
std::vector<Vec2> dabsOf(const BaseCanvas& canvas) {
    std::vector<Vec2> places;
    for (int i = 0; i < canvas.texture()->count(); ++i)
        for (const Stamp& stamp : std::get<1>(canvas.texture()->entry(i))->stamps)
            places.push_back({stamp.x, stamp.y});
    return places;
}

TEST_F(CanvasExperimentsTest, TheBrushPageSetsSizeDirectionAndPreset) {
    const Ref<BrushTest> page = open<BrushTest>();
    const BaseBrush& brush = page->brush();
    engine.advance(2000);
    const struct {
        const char* line;
        const char* preset;
        double size;
        bool isRandom, isTracking, isErasing;
    } steps[] = {
        {"drag \"size\" 1420,300 over 300ms", "default", 90, false, false, false},
        {"drag \"size\" 1420,1700 over 300ms", "default", 7.5, false, false, false},
        {"tap \"default\"", "default", 7.5, false, false, false},
        {"tap \"brush01\"", "brush01", 40, true, false, false},
        {"tap \"Track Dir\"", "brush01", 40, false, true, false},
        {"tap \"Random\"", "brush01", 40, true, false, false},
        {"tap \"Random\"", "brush01", 40, false, false, false},
        {"tap \"eraser\"", "brushEraser", 60, false, false, true},
        {"tap 550,1958", "brush01", 40, true, false, false},
    };
    // Each step starts from the state the one before has left. Random and tracking exclude each
    // other, and a second tap on "Random" leaves both off; choosing brush01 again brings back its
    // size of 40 and its random direction.
    for (const auto& step : steps) {
        SCOPED_TRACE(step.line);
        play.line(step.line);
        engine.advance(400);
        EXPECT_EQ(brush.name, step.preset);
        EXPECT_NEAR(brush.getSize(), step.size, 1e-6);
        EXPECT_EQ(brush.randomDirection, step.isRandom);
        EXPECT_EQ(brush.trackDirection, step.isTracking);
        EXPECT_EQ(brush.isEraserMode(), step.isErasing);
    }
}

TEST_F(CanvasExperimentsTest, ARegionCanvasPaintsOnlyInside) {
    const Bounds region{100, 100, 300, 300};
    const Ref<RegionCanvas> canvas = create<RegionCanvas>(
        CanvasOptions{1000, 1000, std::make_shared<BaseBrush>()}, Poly::createByBounds(region, {}, nullptr));
    play.line("tap 50,50");
    play.line("drag 20,50 450,50 over 200ms");
    // The drag at y 50 crosses the region's whole width, but above its upper edge at 100.
    EXPECT_EQ(dabsOf(*canvas).size(), 0);
    play.line("tap 200,200");
    EXPECT_EQ(dabsOf(*canvas).size(), 1);
    play.line("drag 20,200 450,200 over 200ms");
    // Without a good number of dabs the loop below would prove little.
    EXPECT_GT(dabsOf(*canvas).size(), 100);
    for (const Vec2 dab : dabsOf(*canvas)) ASSERT_TRUE(region.contains(dab));
}

TEST_F(CanvasExperimentsTest, ASplineCanvasStampsATapOnceAndJoinsRibbonsUntilAFingerIsLifted) {
    const Ref<SplineCanvas> canvas = create<SplineCanvas>({800, 800, std::make_shared<BaseBrush>()});
    for (const char* line : {"press 300,300", "move 300.4,300", "release"}) play.line(line);
    EXPECT_EQ(dabsOf(*canvas), (std::vector<Vec2>{{300, 300}}));

    // The gap from -200 to -100 must be filled, as no finger was lifted between the two ribbons;
    // the doubled point must not break the join. After the tap the gap from 0 to 100 stays empty.
    canvas->drawMesh(std::vector<Vec2>{{-300, 0}, {-200, 0}});
    canvas->drawMesh(std::vector<Vec2>{{-100, 0}, {-100, 0}, {0, 0}});
    play.line("tap 300,300");
    canvas->drawMesh(std::vector<Vec2>{{100, 0}, {200, 0}});
    const Pixels pixels = *capturePixels(*canvas->texture());
    EXPECT_EQ(alphaAt(pixels, {-150, 25}), 255);
    EXPECT_EQ(alphaAt(pixels, {50, 0}), 0);
    EXPECT_NEAR(alphaAt(pixels, {150, 31}), 128, 100);
    EXPECT_EQ(alphaAt(pixels, {150, 34}), 0);
}

TEST_F(CanvasExperimentsTest, ASoftLineHasRoundEndsAndASoftEdge) {
    const Ref<Mesh> line = drawLine(stage(), {0, 0}, {100, 0}, 300);
    ASSERT_EQ(line->contentBounds(), (Bounds{-150, -150, 250, 150}));
    const Pixels pixels = *captureObject(*line);
    // The bounds run from -150 to 250, so their middle is x 50. {-193, 0} is therefore x -143 on
    // the line's own scale, 143 from its start and on the soft edge, while {170, 120} is about 170
    // from the end, outside the round cap of 150.
    const std::pair<Vec2, int> cases[] = {{{0, 130}, 255}, {{0, 142}, 128},  {{0, -143}, 128},
                                          {{180, 0}, 255}, {{-193, 0}, 128}, {{170, 120}, 0}};
    for (const auto& [place, alpha] : cases) EXPECT_NEAR(alphaAt(pixels, place), alpha, 5) << place.x;
    EXPECT_FALSE(drawLine(stage(), {5, 5}, {5, 5}, 300));
}

TEST_F(CanvasExperimentsTest, GeneratedDabsAreSavedAlsoFromBeyondTheScreen) {
    const std::string last = "test/brush/brush_random_crayon_64.png";
    // The home folder outlives a run, so an older picture could otherwise pass for a new one.
    deleteFile(last);
    open<TestCanvasScale>();
    play.line("tap \"genBrush\"");
    engine.advance(200);
    const std::optional<Pixels> pixels = decodePicture(readFile(last).value_or(""));
    ASSERT_TRUE(pixels);
    EXPECT_EQ(Vec2(pixels->width, pixels->height), Vec2(64, 64));
    int painted = 0;
    for (std::size_t i = 3; i < pixels->rgba.size(); i += 4) painted += pixels->rgba[i] > 0;
    EXPECT_GT(painted, 100);
}

}  // namespace

}  // namespace ruxi::devtools
