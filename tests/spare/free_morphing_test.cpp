/*
 * Plays the making of a free figure from end to end: parts of a role are cut out along their
 * outlines, filled, drawn on, saved, opened again and thrown away. The fixture starts an engine on
 * an emptied home folder, enters a scene for the free page and offers helpers that tap, drag and
 * cut. The tests then look at the cutoff manager, at captured pixels and at the saved drawings.
 * Cutting, filling and drawing are successive steps reached with "next", so the order of the calls
 * decides what a touch does. A separate test covers the rule for a finished cut line.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/system/screen.h"
#include "monkey.h"
#include "spare/free_morphing/custom_page_free.h"
#include "spare/skeletons/dotted_contour.h"
#include "spare/skeletons/spine_director.h"

namespace ruxi::spare {

namespace {

TEST(CutLineTest, FourFifthsWithinReachCutThrough) {
    struct Case {
        const char* what;
        std::vector<std::pair<Vec2, Vec2>> passes;
        bool isCut;
    };
    // The line has five points, 100 apart, and needs four of them touched. A pass at distance 40
    // still reaches a point, at 41 it does not. Going back over the same three adds nothing, since
    // points are counted once. The last case adds a fourth point by a pass of zero length.
    const Case cases[] = {
        {"four of five, in one quick move", {{{0, 40}, {300, 40}}}, true},
        {"too far beside", {{{0, 41}, {400, 41}}}, false},
        {"three of five, twice", {{{0, 0}, {200, 0}}, {{200, 0}, {0, 0}}}, false},
        {"in two goes, one a mere touch", {{{0, 0}, {200, 0}}, {{400, 0}, {400, 0}}}, true},
    };
    for (const Case& each : cases) {
        CutLine line({{0, 0}, {100, 0}, {200, 0}, {300, 0}, {400, 0}});
        for (const auto& [from, to] : each.passes) line.pass(from, to);
        EXPECT_EQ(line.isCutThrough(), each.isCut) << each.what;
    }
}

// How many pixels plainly differ, as a share of all.
double difference(const Pixels& first, const Pixels& second) {
    if (first.rgba.size() != second.rgba.size()) return 1;
    const auto isAlike = [](int a, int b) { return std::abs(a - b) <= 48; };
    double count = 0;
    // A pixel counts once, however many of its four channels are more than 48 apart. There are
    // four bytes to a pixel, hence the factor 4 in the share.
    for (std::size_t i = 0; i < first.rgba.size(); i += 4)
        count += !std::equal(&first.rgba[i], &first.rgba[i] + 4, &second.rgba[i], isAlike);
    return count * 4 / first.rgba.size();
}

struct FreeMorphingTest : testing::Test {
    static std::string emptyHome() {
        const std::string home = testing::TempDir() + "ruxi-free-morphing";
        std::filesystem::remove_all(home);
        return home;
    }
    // emptyHome runs before the engine is built, so no drawing of an earlier test is found by it.
    Engine engine{{.headless = true, .home = emptyHome()}};

    FreeMorphingTest() {
        enterScenes();
        scenes().enter("free", []() -> Ref<Scene> { return new morphing::SceneMorphing(newFreePage); });
        setUpApp({});
    }
    void play(const std::string& line) { Play(engine).line(line); }
    void open(const std::string& dataDir = "", const std::string& roleName = "walker") {
        // Going by the home scene makes a second open in the same test a real change of scene. An
        // empty dataDir begins a new figure, any other opens a saved one.
        gotoScene(scene_info::home());
        engine.tick();
        gotoScene(SceneEntry<MorphingParams>{"free"}(
            {.roleName = roleName, .dataDir = dataDir, .isFreeMode = true}));
        engine.advance(2000);
    }
    void press(const std::string& button) {
        play("tap \"" + button + "\"");
        engine.advance(1000);
    }
    void finish() {
        press("next");
        play("tap \"confirm\"");
        // Saving continues in the background. It has to be done before time passes, or the checks
        // that follow could look for a drawing that is not written yet.
        finishFileWork();
        engine.advance(1500);
    }
    // The page is looked up again at each call, because open replaces it. Keep no reference across
    // a change of scene, and call this only while the free page is shown.
    static CutoffManager& manager() { return findShown("free page").as<CustomPageFree>()->cutoffMgr(); }
    static Pixels figure() { return captureObject(manager().cutoffGroup()).value(); }
    static std::string paperOf(const std::string& slot) {
        return manager().serialize().dict.at(slot).textureFile;
    }

    // One finger once around the part.
    void cutAround(const std::string& slot) {
        // The slot has to be one of the role's parts, since the iterator is used without a check.
        const auto part = std::ranges::find(manager().roleParts(), slot,
                                            [](const RolePart& each) { return each.slot->data->name; });
        std::vector<Vec2> way = pointsAlong(outlineOf(part->imagePath, part->object), 30);
        // The outline is in the part's own coordinates, but touches are given in those of the
        // screen.
        for (Vec2& point : way) point = part->object->localToContent(point);
        touches().press(1, way.front(), 0);
        for (const Vec2 place : way) touches().move(1, place, 0);
        touches().release(1, way.back(), 0);
        engine.advance(500);
    }
    void drag(Vec2 from, Vec2 to) {
        const auto text = [](Vec2 place) {
            return std::to_string(int(place.x)) + "," + std::to_string(int(place.y));
        };
        play("drag " + text(from) + " " + text(to) + " over 300ms");
    }
};

TEST_F(FreeMorphingTest, OnlyARoleThatOverlapsTheToolsMovesUp) {
    open();
    const Ref<CustomPageFree> page = findShown("free page").as<CustomPageFree>();
    for (const double room : {50, -80}) {
        // Shifts the role so that it ends room above the tools. With 50 it is clear of them and
        // stays, as min(50, 0) is 0. With -80 it overlaps and goes up by 80, and a second moveUp
        // must not add another 80.
        page->role().translate(0, page->deltaY() - room);
        const double rest = page->role().contentBounds().yMax;
        for (int times = 0; times < 2; ++times) {
            page->moveUp();
            engine.advance(400);
            EXPECT_NEAR(page->role().contentBounds().yMax, rest + std::min(room, 0.0), 0.01);
        }
        page->moveDown();
        engine.advance(400);
        EXPECT_NEAR(page->role().contentBounds().yMax, rest, 0.01);
    }
}

TEST_F(FreeMorphingTest, AFigureIsCutFilledDrawnOnAndFoundAgain) {
    open();
    EXPECT_FALSE(findShown("next"));
    cutAround("head");
    press("papers/img_102");
    cutAround("shell");
    // The chosen paper applies to later cuts only: the head keeps the one it was cut from, the
    // shell gets the new one.
    EXPECT_EQ(paperOf("head"), "large/img_90");
    EXPECT_EQ(paperOf("shell"), "large/img_102");
    EXPECT_FALSE(findShown("cut-outs/foot-near"));

    press("next");
    const int cutCount = manager().partCount();
    cutAround("foot-near");
    EXPECT_EQ(manager().partCount(), cutCount) << "only the first step cuts";
    play("tap \"cut-outs/shell\"");
    press("paints/img_104");
    EXPECT_EQ(paperOf("shell"), "large/img_104");
    EXPECT_EQ(paperOf("head"), "large/img_90");

    press("next");
    const Pixels filled = figure();
    const Bounds shell = findShown("cut-outs/shell")->contentBounds();
    // The stroke runs from the middle of the shell to the lower left corner of its bounds and so
    // leaves the outline.
    drag(shell.centre(), {shell.xMin, shell.yMax});
    const Pixels drawn = figure();
    EXPECT_GT(difference(filled, drawn), 0.005);
    int spilled = 0;
    // Looks at alpha alone: a pixel that was clear before the stroke and is not clear now would be
    // paint outside the cut parts.
    for (std::size_t i = 3; i < drawn.rgba.size(); i += 4)
        spilled += filled.rgba[i] == 0 && drawn.rgba[i] > 0;
    EXPECT_EQ(spilled, 0);

    finish();
    play("expect scene items");
    const SavedDrawing entry = SavedDrawings().all().at(0);
    EXPECT_TRUE(entry.name().starts_with("free_"));

    open(entry.dataDir);
    EXPECT_LT(difference(drawn, figure()), 0.001);
    EXPECT_TRUE(findShown("paints"));
    // The gallery page is moved away on purpose, because saving has to set it back to 1. Saving an
    // opened figure replaces its drawing, so there is still one.
    setVariable("galleryPageNo", 3);
    press("next");
    finish();
    EXPECT_EQ(SavedDrawings().all().size(), 1u);
    EXPECT_EQ(getVariable("galleryPageNo", 0), 1);
}

TEST_F(FreeMorphingTest, TheDirectorShowsASavedFigureAndTheGalleryThrowsItAway) {
    open();
    cutAround("head");
    press("next");
    press("next");
    const Bounds head = findShown("cut-outs/head")->contentBounds();
    drag({head.xMin + 100, head.centre().y}, head.centre());
    const Ref<CutPart> part = findShown("cut-outs/head").as<CutPart>();
    // The page may show the part scaled. At scale 1 its capture has the size of the director's,
    // and difference returns 1 for images of unequal size.
    part->xScale = part->yScale = 1;
    const Pixels painted = captureObject(*part).value();
    finish();
    const SavedDrawing entry = SavedDrawings().all().at(0);

    const FreeMorph morph = loadFreeMorph(entry).value();
    const auto director = create<SpineDirector>(
        morph.roleName, DirectorOptions{.cameraView = create<Group>(), .cutoffData = morph.cutouts});
    EXPECT_LT(difference(painted, captureObject(*findShown("head")).value()), 0.005);
    director->play(0, "wave");
    engine.advance(1000);
    director->removeSelf();

    gotoScene(scene_info::home());
    engine.advance(1500);
    press("gallery");
    engine.advance(1000);
    press("drawing 1");
    play("expect scene gallery");
    press("bin");
    press("drawing 1/bin");
    EXPECT_TRUE(SavedDrawings().all().empty());
}

TEST_F(FreeMorphingTest, ButtonsAndToolsSlideOutAndBack) {
    open();
    cutAround("head");
    const Ref<CustomPageFree> page = findShown("free page").as<CustomPageFree>();
    // The first tool belongs to the cutting step, the second to the filling step that "next" leads
    // to. Tapping each one after show proves that it is back within reach.
    for (const char* tool : {"papers/img_102", "paints/img_102"}) {
        page->hide();
        engine.advance(400);
        EXPECT_GE(findShown(tool)->contentBounds().yMin, screen().B) << tool;
        page->show();
        engine.advance(400);
        press(tool);
        press("next");
    }
}

TEST_F(FreeMorphingTest, SurvivesAllFingers) {
    for (unsigned seed = 1; seed <= 3; ++seed) {
        open();
        cutAround("head");
        // The head is cut beforehand because "next" does not exist until there is a cut, and the
        // fingers would never get past the first step.
        Monkey(engine, seed,
               {.targets = {"next", "confirm", "sheet", "cut-outs/head", "img_102", "brush", "hide-btn"}})
            .play(400);
        finishFileWork();
        engine.advance(2000);
    }
    const SavedDrawings saved;
    for (const SavedDrawing& entry : saved.all()) EXPECT_TRUE(loadFreeMorph(entry));
}

TEST_F(FreeMorphingTest, AFailedSaveSaysSoAndLeavesThePageAsItWas) {
    open();
    cutAround("head");
    press("next");
    press("next");
    const Pixels before = figure();
    // A plain file now has the name of the folder, so the folder cannot be created and the save
    // has to fail.
    std::filesystem::remove_all(*fullPath("data", Folder::documents));
    ASSERT_TRUE(writeFile("data", "in the way of the folder"));
    finish();
    play("expect text \"Not enough storage.\"");
    play("expect scene free");
    EXPECT_EQ(difference(before, figure()), 0);
    EXPECT_TRUE(SavedDrawings().all().empty());
}

TEST_F(FreeMorphingTest, BadDocumentsAndRolesLeadBackToTheCatalogue) {
    const SavedDrawing entry{"data/free_1/"};
    std::filesystem::create_directories(*fullPath(entry.folder(), Folder::documents));
    // In turn: a list instead of an object, a document without the free mode mark, a role name
    // that leads out of its folder, and a part that is a number. Each has to be refused as a
    // whole.
    for (const char* text :
         {"[]", R"({"name": "walker"})", R"({"isFreeMode": true, "name": "../shape/walker"})",
          R"({"isFreeMode": true, "name": "walker", "dict": {"head": 3}})"}) {
        ASSERT_TRUE(writeFile(entry.dataDir + "data.json", text));
        EXPECT_FALSE(loadFreeMorph(entry)) << text;
    }
    open(entry.dataDir);
    play("expect scene items");
    open("", "animal");
    play("expect scene items");

    // Here the document is good and its parts are judged singly. Only the head remains: the shell
    // names an unknown paper, and the tail is dropped although its paper is the head's. The head's
    // paint path must come back without a slash, so it cannot point to another folder.
    ASSERT_TRUE(writeFile(entry.dataDir + "data.json", R"({"isFreeMode": true, "name": "walker", "dict": {
        "head": {"textureFile": "large/img_90", "paintPath": "../x.png"},
        "shell": {"textureFile": "../unknown"}, "tail": {"textureFile": "large/img_90"}}})"));
    open(entry.dataDir);
    EXPECT_EQ(manager().partCount(), 1);
    EXPECT_EQ(manager().serialize().dict.at("head").paintPath.find('/'), std::string::npos);
}

}  // namespace

}  // namespace ruxi::spare
