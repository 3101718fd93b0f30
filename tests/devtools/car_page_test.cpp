/*
 * Runs the car game from an empty home folder: paints with scripted fingers, saves, and reads the
 * result back from the page, from the loaded document or from the raw JSON. `CarPageRun` holds one
 * engine and the usual moves, and the fixture inherits it, so each test has a run of its own; the
 * reopening test builds several runs over one home to show what survives on disk. The usual path
 * is `open`, `paint`, `finish`, in this order, because the button that `finish` taps first is not
 * there before something is painted. File work has to be finished before a saved car is looked
 * for.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/car/document/car_config.h"
#include "app/car/document/carriage.h"
#include "app/car/scene_draw/custom_page.h"
#include "app/car/scene_draw/scene_draw.h"
#include "app/scenes.h"
#include "devtools/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/config/hints.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/system/screen.h"
#include "monkey.h"
#include "skeleton/view/spine_json_importer.h"
#include "spare/touch/build_rule_manager.h"

namespace ruxi::car {

namespace {

// Every caller gets the same path, so a call also wipes what an earlier run has saved there.
std::string emptyHome() {
    const std::string home = testing::TempDir() + "ruxi-car-page";
    std::filesystem::remove_all(home);
    return home;
}

// One run of the program.
struct CarPageRun {
    Engine engine;

    explicit CarPageRun(const Options& options) : engine(options) {
        enterScenes();
        devtools::enterDeveloperScenes();
        setUpApp({});
    }
    void play(std::initializer_list<std::string> lines) {
        for (const std::string& line : lines) Play(engine).line(line);
    }
    void tap(const std::string& name) { play({"tap \"" + name + "\"", "wait 1200ms"}); }
    // Going home first makes the scene start anew even if it is the current one, as when the
    // courses are opened one after another in "draw".
    void open(const SceneDescription& scene) {
        gotoScene(scene_info::home());
        engine.tick();
        gotoScene(scene);
        engine.advance(2000);
    }
    // The stroke is a closed rectangle of 900 by 300. The long wait is for "confirm", which is
    // still missing 4500 ms after a dab and is there 1000 ms later.
    void paint() { play({"drag 300,1300 1200,1300 1200,1600 300,1600 300,1300 over 800ms", "wait 5500ms"}); }
    void finish() {
        tap("confirm");
        tap("level 2");
        // Waits for the queued writing, so that the time that follows is spent with the files
        // already on disk.
        finishFileWork();
        engine.advance(1500);
    }
    // The finger first leaves the cell straight along its column to y 1750 and only then heads for
    // the target. The cell must be on the screen, and fractions of a place are cut off.
    void pull(const std::string& cell, Vec2 to) {
        const std::string place = std::to_string(int(to.x)) + "," + std::to_string(int(to.y));
        const std::string above = std::to_string(int(findTouchable(cell)->worldPlace().x)) + ",1750";
        play({"press \"" + cell + "\"", "move " + above, "move " + place, "release", "wait 400ms"});
    }
    SavedDrawing saveCar() {
        open(scene_info::draw());
        paint();
        finish();
        return newestCar().value();
    }
    // Gives the JSON as it is on disk, before `readCarDocument` has judged or changed it, so that
    // tests can alter single values.
    static Json documentOf(const SavedDrawing& car) {
        return *decodeJson(*readFile(car.dataDir + "data.json")).value;
    }
    // The reference is good only while this page stays open; after another `open` it has to be
    // fetched again.
    static CustomPage& page() { return *findShown("car page").as<CustomPage>(); }
    static CanvasLayer& layer() { return page().canvasLayer(); }
    static std::size_t paintedCount() { return layer().canvas().cells->painted().size(); }
};

// `emptyHome` runs before the engine is built, so the engine never sees the files of an earlier
// test.
struct CarPageTest : testing::Test, CarPageRun {
    CarPageTest() : CarPageRun({.headless = true, .home = emptyHome()}) {}
};

TEST_F(CarPageTest, APaintedCarHangsInTheGalleryAndCannotBeOpenedThere) {
    open(scene_info::draw());
    EXPECT_FALSE(findShown("confirm"));
    const SavedDrawing car = saveCar();
    EXPECT_EQ(scenes().currentName(), "game");
    EXPECT_EQ(listFolder(car.folder())->size(), 3u);
    const CarDocument document = loadCarDocument(car).value();
    EXPECT_GT(document.shapeInfo.grids.size(), 40u);
    EXPECT_EQ(document.wheels.size(), 2u);
    // The body is saved at one pixel for each unit of the canvas.
    EXPECT_EQ(loadCarPicture(car, "body")->pixelWidth(), document.canvasSize.x);

    open(scene_info::gallery());
    tap("drawing 1");
    EXPECT_EQ(scenes().currentName(), "gallery");
    EXPECT_FALSE(findShown("video"));
}

TEST_F(CarPageTest, DabsMarkCellsAndCountAndTheEraserKeepsTheChosenBrushWaiting) {
    open(scene_info::draw());
    tap("eraser");
    // Brushes chosen while erasing do not end the erasing. They only wait, and the tap on a colour
    // brings the last chosen one, brush_hearts, into use.
    tap("brush2");
    tap("brush_hearts");
    EXPECT_TRUE(layer().canvas().brush().isEraserMode());
    tap(colors()[0].entries[2].color);
    EXPECT_EQ(layer().canvas().brush().name, "brush_hearts");
    play({"tap 700,900", "wait 4500ms", "expect no \"confirm\"", "wait 1000ms", "expect \"confirm\""});
    EXPECT_EQ(paintedCount(), 1u);
    tap("eraser");
    play({"tap 700,900"});
    // The eraser unmarks the cell again instead of only clearing its pixels.
    EXPECT_EQ(paintedCount(), 0u);
}

TEST_F(CarPageTest, AFailedSaveLosesNothing) {
    open(scene_info::draw());
    paint();
    // A plain file now has the name of the folder that saving needs, so the save must fail.
    writeFile("data", "in the way");
    finish();
    play({"expect text \"" + translated(saveHint) + "\""});
    tap("alert-1");
    deleteFile("data");
    // The same page is saved again without new paint; the cells can only come from the stroke made
    // before the failure.
    finish();
    EXPECT_GT(loadCarDocument(newestCar().value())->shapeInfo.grids.size(), 40u);
}

TEST_F(CarPageTest, ACarOfATallerScreenIsFittedAsOneAndKeepsUnknownStickers) {
    const SavedDrawing car = saveCar();
    const CarDocument before = loadCarDocument(car).value();
    Json json = documentOf(car);
    // Doubling the stored size makes the car look as if it came from a screen twice as wide and
    // high, so opening it has to shrink it.
    json["info"]["layout"]["canvas"][0]["wh"] = {before.canvasSize.x * 2, before.canvasSize.y * 2};
    // The first sticker has a name the game does not know and must be kept for later. The second
    // has a known name but a false filename, which must give way to the game's own.
    json["info"]["layout"]["attachments"] = Json::parse(
        R"([{"name": "future.png", "transform": {"position": [200, 100], "scale": [1, 1]}},
            {"name": "puppy.png", "filename": "../x", "transform": {"position": [0, 0], "scale": [1, 1]}}])");
    writeFile(car.dataDir + "data.json", encodeJson(json));

    open(scene_info::draw({.dataDir = car.dataDir}));
    finish();
    // A reopened car is saved over itself and does not become a second drawing.
    ASSERT_EQ(SavedDrawings().all().size(), 1u);
    const CarDocument after = loadCarDocument(car).value();
    const double scale = after.wheels[0].size.y / before.wheels[0].size.y;
    EXPECT_LT(scale, 0.9);
    // Everything must follow one rule, new = old * scale + shift, which is measured here on the
    // first wheel. If it went from (400, 600) to (300, 500) at scale 0.5, the shift would be (100,
    // 200), and the sticker at (200, 100) would belong at (200, 250).
    const Vec2 shift = after.wheels[0].transform.position - before.wheels[0].transform.position * scale;
    EXPECT_LT(distance(after.unknownAttachments.at(0).transform.position, Vec2{200, 100} * scale + shift),
              1e-6);
    EXPECT_EQ(after.attachments.at(0).filename, "attachments/puppy");
    EXPECT_LE(
        distance(after.shapeInfo.grids.back().centre, before.shapeInfo.grids.back().centre * scale + shift),
        36);
}

// Sums alpha as fractions, so a half covered edge pixel counts as half. That keeps the sum close
// to the true area when a picture is scaled: at 0.75 it should fall to 0.5625.
double paintedArea(const SavedDrawing& car) {
    const Pixels body = decodePicture(*readFile(car.dataDir + "body.png")).value();
    double area = 0;
    for (std::size_t i = 3; i < body.rgba.size(); i += 4) area += body.rgba[i] / 255.0;
    return area;
}

TEST(CarReopeningTest, ACarShrinksOnlyAsFarAsTheNarrowestScreenNeedsAndLosesNoPaint) {
    // The second paint is 650 wide and far off the middle yet keeps its size, so width decides and
    // not place. The third is 2000 wide and has to come down to 1500.
    const struct {
        int left, right;  // of the paint, from the middle of the wide screen
        double scale;
    } cases[] = {{-450, 450, 1}, {200, 850, 1}, {-1000, 1000, 0.75}};
    for (const auto& [left, right, scale] : cases) {
        SCOPED_TRACE(left);
        const auto at = [](int x, int y) {
            return std::to_string(screen().CX + x) + "," + std::to_string(y) + " ";
        };
        const std::string home = emptyHome();
        double area = 0;
        // The first size makes the car and the others reopen what the last one saved. Returning to
        // the wide screen must neither undo the shrinking nor repeat it, so the expected scale is
        // the same for all three reopenings.
        for (const auto& [width, height] : {std::pair{1024, 768}, {768, 1024}, {1024, 768}, {540, 1200}}) {
            // The run ends with each turn of the loop, so only the files carry the car to the
            // next.
            CarPageRun run({.headless = true, .width = width, .height = height, .home = home});
            const std::optional<SavedDrawing> saved = newestCar();
            run.open(scene_info::draw({.dataDir = saved ? saved->dataDir : ""}));
            if (!saved)
                run.play({"drag " + at(left, 1300) + at(right, 1300) + at(right, 1550) + "over 500ms"});
            run.page().saveToFile([](bool) {});
            finishFileWork();
            run.engine.tick();
            const SavedDrawing car = newestCar().value();
            // The scale of a wheel tells how far the whole car has been shrunk since it was
            // painted.
            const double shrunk = loadCarDocument(car)->wheels.at(0).transform.scale.x;
            if (!saved) area = paintedArea(car);
            EXPECT_NEAR(shrunk, saved ? scale : 1, 0.02) << width;
            EXPECT_NEAR(paintedArea(car) / area, shrunk * shrunk, 0.005) << width;
        }
    }
}

TEST_F(CarPageTest, HostileDocumentsAreRefusedAndLeftAlone) {
    const SavedDrawing car = saveCar();
    const Json good = documentOf(car);
    // The unchanged document has to be accepted, or the refusals below would say nothing about the
    // changes.
    ASSERT_TRUE(readCarDocument(good));
    // Each entry breaks one value by its JSON pointer: sizes, cells, scales and places out of
    // range, a name that is a path, a wrong type, and seven wheels where six are the most.
    const std::pair<const char*, Json> changes[] = {
        {"/info/layout/canvas/0/wh/0", 5000},
        {"/info/shapeInfo/info/width", 0},
        {"/info/shapeInfo/info/region/width", 1e9},
        {"/info/shapeInfo/grids/0/0", 999},
        {"/info/layout/wheels/0/name", "../../saved"},
        {"/info/layout/wheels/0/transform/scale/0", 0},
        {"/info/layout/wheels/0/transform/scale/1", 15},
        {"/info/layout/wheels/0/transform/position/0", 32000},
        {"/info/layout/wheels", Json(7, good["info"]["layout"]["wheels"][0])},
        {"/info", "text"}};
    for (const auto& [place, value] : changes) {
        // A fresh copy each time, so that every refusal has a single cause.
        Json bad = good;
        bad[Json::json_pointer(place)] = value;
        EXPECT_FALSE(readCarDocument(bad)) << place;
    }
    // A name of the right form for a part that is not known is no reason to refuse the car; the
    // wheel becomes the default one.
    Json unknownComponent = good;
    unknownComponent["info"]["layout"]["wheels"][0]["name"] = "component-999.png";
    EXPECT_EQ(readCarDocument(unknownComponent).value().wheels[0].name, "default");

    writeFile(car.dataDir + "data.json", "{broken");
    open(scene_info::draw({.dataDir = car.dataDir}));
    tap("alert-1");
    // After the alert the page works in another folder, so saving there cannot overwrite the
    // broken file.
    EXPECT_NE(page().entry().dataDir, car.dataDir);
    EXPECT_EQ(readFile(car.dataDir + "data.json"), "{broken");
}

TEST_F(CarPageTest, EveryCourseBringsItsWheelsAndIsReopenedInPlace) {
    ASSERT_EQ(courses().size(), 7u);
    for (const std::string& course : courses()) {
        open(scene_info::draw({.sceneName = course}));
        for (const Ref<Wheel>& wheel : layer().wheels().getAllWheels())
            EXPECT_NE(wheel->name, "defalut") << course;
    }
    // The page of the last course is still open, and the paint goes onto that one.
    paint();
    const Vec2 wheel = layer().wheels().getAllWheels().at(1)->worldPlace();
    const std::vector<GridCell> rim = layer().toData().shapeInfo.grids;
    finish();
    open(scene_info::draw({.dataDir = newestCar()->dataDir}));
    EXPECT_LT(distance(layer().wheels().getAllWheels().at(1)->worldPlace(), wheel), 1);
    // The cells must match exactly, while the wheel may be off by less than a pixel.
    EXPECT_EQ(layer().toData().shapeInfo.grids, rim);
}

TEST_F(CarPageTest, WheelsReplaceEachOtherStopAtSixAndAreSavedWithStickers) {
    open({"car_tools"});
    EXPECT_FALSE(findShown("next"));
    paint();
    tap("next");
    WheelRack& rack = layer().wheels();
    // Dropped on a wheel, the new one takes its place, so there are still two.
    pull("01.png", rack.getAllWheels()[0]->worldPlace());
    EXPECT_EQ(rack.getAttachmentCount(), 2);
    // Wheels come to rest half a step of 32 from the middle of the screen. An offset of 48 or -48
    // leaves 16 or -16, and the sign does not matter.
    EXPECT_EQ(std::abs(std::fmod(rack.getLatestAttachment()->worldPlace().x - screen().CX, 32)), 16);
    // Two wheels are there already, so four of these five fit and the last is turned away.
    for (const Vec2 place : {Vec2{300, 500}, {700, 500}, {1100, 500}, {300, 1000}, {700, 1000}})
        pull("02.png", place);
    EXPECT_EQ(rack.getAttachmentCount(), 6);

    tap("add_wheel");
    // The drawn wheel can be confirmed only once there is a stroke.
    EXPECT_FALSE(findShown("confirm"));
    play({"drag 600,1000 900,1050 over 200ms"});
    tap("confirm");
    tap("next");
    const std::string sticker = attachments()[0].filename;
    pull(sticker, {700, 1400});
    // The two stickers differ only in how low they are dropped, and just one of them is found in
    // the saved car.
    pull(sticker, {700, 2000});
    finish();

    const SavedDrawing car = newestCar().value();
    const CarDocument document = loadCarDocument(car).value();
    EXPECT_EQ(document.attachments.size(), 1u);
    ASSERT_EQ(document.wheels.size(), 6u);
    ASSERT_TRUE(document.wheels.back().custom);
    // The picture of a drawn wheel is saved with the car under the name the wheel has in the
    // document.
    EXPECT_EQ(loadCarPicture(car, document.wheels.back().name)->pixelWidth(), 450);
    open(scene_info::draw({.dataDir = car.dataDir}));
    EXPECT_TRUE(layer().wheels().getLatestAttachment().as<WheelCustom>());
}

TEST_F(CarPageTest, AWheelOnACarThatWasNotPaintedOnIsWorkToo) {
    const SavedDrawing car = saveCar();
    open({"car_tools", CarDrawParams{.dataDir = car.dataDir}});
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    // Opening a saved car is not work yet; the new wheel makes the scene busy without any paint.
    EXPECT_FALSE(scene->isBusy());
    tap("next");
    pull("01.png", {768, 500});
    EXPECT_TRUE(scene->isBusy());
    tap("back1");
    // One step back leads to the painting tools and must not forget the work.
    EXPECT_TRUE(findShown("eraser") && scene->isBusy());
}

TEST_F(CarPageTest, TwoHeldWheelsEachFollowTheirOwnFinger) {
    open({"car_tools"});
    paint();
    tap("next");
    const std::vector<Ref<Wheel>> wheels = layer().wheels().getAllWheels();
    const Vec2 left = wheels[0]->worldPlace(), right = wheels[1]->worldPlace();
    play({"press 340,1640 finger 1", "press 1200,1640 finger 2"});
    // Forty moves of 5 take each finger 200 sideways, in turns, so a mix-up of the fingers would
    // show. The tolerance of 16 is half the step of 32 to which wheels settle.
    for (int step = 1; step <= 40; ++step)
        play({"move " + std::to_string(340 + 5 * step) + ",1600 finger 1",
              "move " + std::to_string(1200 - 5 * step) + ",1600 finger 2"});
    EXPECT_NEAR(wheels[0]->worldPlace().x, left.x + 200, 16);
    EXPECT_NEAR(wheels[1]->worldPlace().x, right.x - 200, 16);
    play({"release finger 1", "release finger 2"});

    // A copy answers a finger of its own too.
    const Vec2 rest = wheels[0]->worldPlace();
    const Ref<Wheel> copy = wheels[0]->clone(*wheels[0]->parent());
    // Moved away from the original, so that the finger meets the copy alone.
    copy->translate(0, -500);
    const Vec2 place = copy->worldPlace();
    play({"drag " + std::to_string(place.x) + "," + std::to_string(place.y) + " " +
          std::to_string(place.x + 200) + "," + std::to_string(place.y) + " over 200ms"});
    EXPECT_NEAR(copy->worldPlace().x, place.x + 200, 16);
    EXPECT_EQ(wheels[0]->worldPlace(), rest);
}

TEST_F(CarPageTest, RandomFingersInEveryStepLeaveACarThatCanBeReadAgain) {
    const unsigned seed = testing::UnitTest::GetInstance()->random_seed();
    // The seed stands in every failure message, so that a failing game can be played again.
    SCOPED_TRACE("seed " + std::to_string(seed));
    Monkey monkey(engine, seed,
                  {.targets = {"01.png", "02.png", "default", "add_wheel", "wheel tab 2", "close", "brush2",
                               "eraser", "lamp1.png", "puppy.png", "guan4.png", "parts", "pipes", "rota",
                               "flipx", "next", "back1"},
                   .goals = {"canvas"}});
    // The number says how often "next" is tapped before the monkey starts, so each of two stages
    // gets two games.
    for (const int steps : {1, 1, 2, 2}) {
        open({"car_tools"});
        paint();
        for (int step = 0; step < steps; ++step) tap("next");
        monkey.playUntil([] { return !findShown("car page"); }, 20000);
        engine.advance(1000);
        if (!findShown("car page")) continue;  // they have found a way out
        // Whatever the fingers have built must be a document that the reader would accept.
        EXPECT_TRUE(readCarDocument(toJson(layer().toData())));
        EXPECT_LE(layer().getAttachmentCount(), course::mostStickers);
        // A sticker directly under the page is still on a finger; after the pause none may be left
        // there.
        for (const Ref<DisplayObject>& child : page().children())
            EXPECT_FALSE(child.as<Sticker>()) << child->name << " is still being carried";
    }
}

TEST_F(CarPageTest, WithAPaintingMaskOnlyTheTemplateGivesTheShape) {
    app().config.has_painting_mask = true;
    open(scene_info::draw({.sceneName = "1"}));
    // The strokes cover much more than the template, so a shape taken from the paint would have
    // far more cells than half the painted ones.
    play({"drag 768,1500 100,1500 100,1180 1400,1180 1400,1600 100,1600 over 900ms", "wait 5500ms"});
    const std::size_t painted = paintedCount();
    finish();
    const CarDocument document = loadCarDocument(newestCar().value()).value();
    EXPECT_EQ(document.canvasSize, document.courseSize);
    EXPECT_GT(document.shapeInfo.grids.size(), 15u);
    EXPECT_LT(document.shapeInfo.grids.size(), painted / 2);
}

TEST_F(CarPageTest, BackLeadsToWhereTheCarGameBeganOrElseHome) {
    for (const std::string scene : {"gallery", "select"}) {
        setVariable<std::string>("gameBackScene", scene);
        open(scene_info::draw());
        tap("drop");
        tap("back1");
        engine.advance(1500);
        const std::string reached = scenes().currentName();
        // "gallery" has to be reached itself, while for "select" ending at home is accepted too.
        EXPECT_TRUE(reached == scene || (scene == "select" && reached == "home")) << reached;
    }
}

TEST_F(CarPageTest, AWheelKeepsToTheLevelsAndScalesOfItsKind) {
    const Ref<Wheel> plain = create<Wheel>({"07", wheelImages + "07.png"});
    plain->setInflatingLevelAndRadius(9);
    EXPECT_DOUBLE_EQ(plain->toData().size.y, 570);
    // A value outside the range is limited and not refused: -1 ends as 0.25.
    plain->setScaleValue(-1);
    EXPECT_DOUBLE_EQ(plain->xScale, 0.25);
    const Ref<Wheel> axle = create<Wheel>({"component-300.png", wheelImages + "component-300.png"});
    axle->setInflatingLevelByDiameter(30);
    EXPECT_EQ(axle->inflatingLevel(), 2);
    EXPECT_EQ(axle->height(), 300);
}

TEST_F(CarPageTest, BoundsAndTheGuideLineFollowTheWheels) {
    open(scene_info::draw());
    const Ref<Wheel> wheel = layer().wheels().getAllWheels()[0];
    // The first bounds are a snapshot. The lowest wheel edge is measured anew on each call and
    // follows the wheel down, as y grows downwards.
    layer().createInitCarBounds();
    const double ground = layer().getWheelYMax();
    wheel->y += 50;
    EXPECT_DOUBLE_EQ(layer().getWheelYMax(), ground + 50);
    EXPECT_DOUBLE_EQ(layer().getInitCarBounds().yMax, ground);

    const Ref<Group> sheet = create<Group>();
    wheel->updateCalibrateLine(true, *sheet);
    EXPECT_NEAR(sheet->contentBounds().yMin, ground + 50, 1e-6);
    // The line lives in another group but must go when its wheel goes.
    wheel->removeSelf();
    EXPECT_TRUE(sheet->children().empty());
}

TEST_F(CarPageTest, AnExportListsItsLayersAndSkipsAMissingOne) {
    // Settings follow the semicolons in a name. The slot's m=iron wins over the root's
    // material=wood, while wheel_scale is taken from the root because the slot has none. "lost"
    // has no entry in the skin and is skipped.
    writeFile("psd.json", R"({"skeleton": {"config": "root;material=wood;wheel_scale=1.5"},
        "slots": [{"name": "lost", "attachment": "lost"}, {"name": "a;m=iron", "attachment": "wheel1"}],
        "skins": {"default": {"a;m=iron": {"wheel1": {"y": 40}}}}})");
    const SpineJsonImporter importer("./psd.json", Folder::documents);
    ASSERT_EQ(importer.attachments().size(), 1u);
    const auto& layer = importer.attachments()[0];
    // The sign changes because y points up in the export and down here.
    EXPECT_EQ(layer.place, (Vec2{0, -40}));
    EXPECT_EQ(importer.getConfigValue("material", layer.customData), "iron");
    EXPECT_EQ(importer.getConfigValue("wheel_scale", layer.customData), "1.5");
}

TEST_F(CarPageTest, ACarriageMovesAndIsTestedThroughItsParts) {
    const Ref<Carriage> carriage = create<Carriage>("wheel_component");
    for (const double x : {100, 700}) {
        const Ref<Cutoff> part = create<Cutoff>("part", wheelImages + "07.png");
        part->x = x;
        part->shapeVertices = {{-100, 0}, {100, 0}, {0, 190}};
        carriage->addCutoff(part, true);
    }
    // The middle of the parts at 100 and 700 is 400. Moving it to 1000 puts them at 700 and 1300,
    // so (700, 550) is in the first triangle and (1000, 550) in the gap between them.
    carriage->translateTo({1000, 500});
    EXPECT_TRUE(carriage->shapeContains({700, 550}));
    EXPECT_FALSE(carriage->shapeContains({1000, 550}));
    // The two lowest corners are (700, 690) and (1300, 690), and the answer is their middle.
    EXPECT_EQ(carriage->getShapeBoundaryPoint(&Bounds::yMax,
                                              [](Vec2 point, double edge) { return point.y > edge - 1; }),
              (Vec2{1000, 690}));
    EXPECT_FALSE(carriage->getShapeBoundaryPoint(&Bounds::yMax, [](Vec2, double) { return false; }));
    carriage->translateBy({0, 100});
    EXPECT_TRUE(carriage->shapeContains({700, 650}));
    // Its outline is no part.
    carriage->selectedOutline = createIn<Cutoff>(*carriage, "outline", wheelImages + "07.png");
    EXPECT_EQ(carriage->toData().size(), 2u);
    carriage->clearSelectedOutline();
}

TEST_F(CarPageTest, ThePaintToolsSinkBelowTheScreenAndComeBack) {
    const Ref<PaintTools> tools = create<PaintTools>();
    const double top = tools->contentBounds().yMin;
    tools->hide();
    engine.advance(400);
    EXPECT_GE(tools->contentBounds().yMin, screen().B);
    tools->show();
    engine.advance(400);
    EXPECT_EQ(tools->contentBounds().yMin, top);
}

TEST_F(CarPageTest, TheSecondOfTwoQuickTapsOnTheArrowBelongsToTheFirst) {
    create<PaintTools>();
    // Each pair of taps must turn the tools over once. If both taps counted, every pair would
    // leave them as they were.
    for (const bool isShown : {false, true}) {
        play({"tap \"hide-btn\"", "tap \"hide-btn\"", "wait 400ms"});
        EXPECT_EQ(findShown("slider")->worldPlace().x < screen().R, isShown);
    }
}

TEST_F(CarPageTest, ABuildRuleHearsOnlyItsOwnType) {
    struct Raising : spare::BuildRule {
        void onEnded(Sticker& part, const TouchEvent&) override { part.y -= 1; }
    };
    spare::BuildRuleMgr manager;
    manager.rules["wheel"] = std::make_unique<Raising>();
    const Ref<Sticker> wheel = create<Wheel>({"07", wheelImages + "07.png"});
    const Ref<Sticker> sticker = create<Sticker>("07", wheelImages + "07.png");
    // A cancelled touch must not count as an ended one, or the wheel would rise by 2. Both parts
    // are held as `Sticker`, so the rule has to be found by what the part really is.
    for (const TouchPhase phase : {TouchPhase::ended, TouchPhase::cancelled})
        for (const Ref<Sticker>& part : {wheel, sticker}) manager.check(*part, {.phase = phase});
    EXPECT_EQ(wheel->y, -1);
    EXPECT_EQ(sticker->y, 0);
}

}  // namespace

}  // namespace ruxi::car
