/*
 * Checks the different ways to show a skeleton role: from single pictures or an atlas, as separate
 * or batched meshes, as views for painting and fitting, and led by a director. Where two ways
 * should look alike, both are drawn and compared with some tolerance. Several tests change a
 * role's document in memory, which works only while the returned SkeletonFile is held.
 */
#include <filesystem>
#include <fstream>

#include "engine/display/capture.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/file.h"
#include "lib/ui_fixture.h"
#include "skeleton/data/skeleton_cache.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/variants/role_files.h"
#include "spare/skeletons/atlas_loader.h"
#include "spare/skeletons/role_views.h"
#include "spare/skeletons/spine_dinosaur.h"
#include "spare/skeletons/spine_director.h"

namespace ruxi::spare {
namespace {

using Names = std::vector<std::string>;

Names namesOf(const std::vector<RolePart>& parts) {
    Names names;
    // Each part must have an attachment in its slot, since its name is read without a check.
    for (const RolePart& part : parts) names.push_back(part.slot->attachment->name);
    return names;
}

// A role of the resources with some changes. It stands in for the file while it is held.
SkeletonFile patched(const std::string& role, const char* patch) {
    // The patch is a list of JSON Patch operations, and an empty list leaves the role as it is.
    // Registering the result under the role's own file name makes later loads by that name find
    // it.
    return registerSkeleton(jsonFileOf(role),
                            loadSkeletonDocument(jsonFileOf(role)).patch(Json::parse(patch)));
}

// Only half of the walker's shell, as a mesh.
constexpr const char* shellAsMesh = R"([{"op": "replace", "path": "/skins/default/shell/shell", "value":
    {"type": "mesh", "uvs": [0,0, 1,0, 0,1], "triangles": [0,1,2], "vertices": [-280,30, 30,30, -280,-400]}}])";

// --- Atlases

constexpr const char* twoPages = R"(
a.png
format: RGBA8888
filter: Linear,Nearest
repeat: none
hat
  rotate: true
  xy: 2,4
  size: 30, 50
  split: 1, 2, 3, 4
  orig: 32, 60
  offset: -1, 5
  index: -1

b.png
size: 64,32
format: RGBA8888
filter: Linear,Linear
repeat: xy
)";

TEST(AtlasTest, OptionalLinesMayBeMissing) {
    const std::vector<AtlasPage> pages = readAtlas(twoPages);
    ASSERT_EQ(pages.size(), 2u);
    // The first page has no size line and its region no pad line; both must come out as empty and
    // not as an error.
    EXPECT_FALSE(pages[0].size);
    // The filter line names the smaller scale first, so the second word is the one for enlarging.
    EXPECT_EQ(pages[0].magFilter, "Nearest");
    EXPECT_EQ(pages[1].size, (Vec2{64, 32}));
    const AtlasRegion& hat = pages[0].regions.at(0);
    EXPECT_TRUE(hat.rotate && hat.pad.empty());
    EXPECT_EQ(hat.splits, (std::vector{1, 2, 3, 4}));
    // The original picture is larger than the packed region, which was trimmed.
    EXPECT_EQ(hat.orig, (Vec2{32, 60}));
    EXPECT_EQ(hat.offset, (Vec2{-1, 5}));
}

TEST(AtlasTest, DamageIsNamedByItsLine) {
    const struct {
        std::string from, to, line;
    } cases[] = {{"a.png", "../a.png", "line 2 "},
                 {"2,4", "2", "line 8 "},
                 {"30, 50", "30, 5o", "line 9 "},
                 {"32, 60", "0, 60", "line 11 "},
                 {"repeat: xy\n", "", "line 19 "}};
    for (const auto& [from, to, line] : cases) {
        std::string text = twoPages;
        try {
            // Each case damages its own copy, at the first place where the piece occurs. Reaching
            // the next line means that nothing was thrown.
            readAtlas(text.replace(text.find(from), from.size(), to));
            ADD_FAILURE() << line;
        } catch (const ProgramError& error) {
            EXPECT_EQ(std::string(error.what()).find(line), 0u) << error.what();
        }
    }
}

struct AtlasViewTest : UiTest {
    Pixels pictureOf(const SpineOptions& options, const std::string& role = "walker") {
        const Ref<Group> frame = create<Group>();
        // The large rect lies behind the role, so that captures of different variants cover the
        // same area.
        createIn<Rect>(*frame, 0, -500, 1200, 1400);
        const auto walker = createIn<SpineAnimation>(*frame, role, options);
        walker->play(0, "wave");
        // Two steps are taken, so that a change of attachment during the animation is part of the
        // comparison.
        walker->updateNow(100);
        walker->updateNow(600);  // with another mouth
        return captureObject(*frame, 0.6).value();
    }
    static int differentValues(const Pixels& a, const Pixels& b) {
        int count = 0;
        // Counts single colour values, and only differences above 60, so that slightly different
        // smoothing at edges is not counted. A second picture that is too short throws instead of
        // being compared in part.
        for (std::size_t i = 0; i < a.rgba.size(); ++i) count += std::abs(a.rgba[i] - b.rgba.at(i)) > 60;
        return count;
    }
};

TEST_F(AtlasViewTest, TheWalkerLooksAsFromItsPictures) {
    const PartFactory fromAtlas = loadAtlasParts("skeleton.atlas", roleFolder("walker") + "/export").value();
    // The first round uses the role unchanged, the second one with its shell as a triangle mesh,
    // which takes another path than a plain picture.
    for (const char* patch : {"[]", shellAsMesh}) {
        const SkeletonFile file = patched("walker", patch);
        EXPECT_LT(differentValues(pictureOf({}), pictureOf({.parts = fromAtlas})), 100) << patch;
        EXPECT_LT(differentValues(pictureOf({.skeletonMode = SkeletonMode::seperatedMesh}),
                                  pictureOf({.skeletonMode = SkeletonMode::batchedMesh})),
                  100)
            << patch;
        // The roles of this round go before the next patch is registered.
        clearStage();
    }
}

// A part's own picture as a page, whose one region leaves out the empty border.
std::string trimmedPage(const std::filesystem::path& file) {
    const std::string path = roleFolder("walker") + "/images/" + file.filename().string();
    const RawPicture page = decodeRaw(readFile(path, Folder::resource).value()).value();
    // The limits start at the opposite ends, so that the first visible pixel sets them all. The
    // picture must have at least one such pixel.
    int left = page.width, top = page.height, right = 0, bottom = 0;
    for (int i = 0; i < page.width * page.height; ++i) {
        if (page.rgba[4 * i + 3] == 0) continue;
        const int x = i % page.width, y = i / page.width;
        // The right and lower limits lie one past the pixel: a single one at x = 3 gives 3 and 4,
        // a width of 1.
        left = std::min(left, x), right = std::max(right, x + 1);
        top = std::min(top, y), bottom = std::max(bottom, y + 1);
    }
    const auto line = [](const std::string& key, int x, int y) {
        return key + ": " + std::to_string(x) + "," + std::to_string(y) + "\n";
    };
    // The empty line in front separates the pages. The offset is counted from the lower left
    // corner, so its y is the empty height below the visible part: with a page 100 high and a
    // bottom of 90 it is 10.
    return "\n" + file.filename().string() + "\n" + line("size", page.width, page.height) +
           "format: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n" + file.stem().string() +
           "\nrotate: false\n" + line("xy", left, top) + line("size", right - left, bottom - top) +
           line("orig", page.width, page.height) + line("offset", left, page.height - bottom) + "index: -1\n";
}

TEST_F(AtlasViewTest, TrimmedRegionsOnManyPagesLookTheSame) {
    namespace fs = std::filesystem;
    // Drawn before the base folders change, so that it comes from the usual resources.
    const Pixels plain = pictureOf({.skeletonMode = SkeletonMode::seperatedMesh});
    const std::string images = roleFolder("walker") + "/images/";
    const fs::path root = testing::TempDir() + "ruxi-atlas-pages", copy = root / "resources" / images;
    // Files left by an earlier run would make the copying fail or end up in the atlas.
    fs::remove_all(root);
    fs::create_directories(copy);
    fs::copy(*fullPath(images, Folder::resource), copy);
    std::string atlas;
    // Only pictures are in the folder at this point. The atlas and the skeleton are added
    // afterwards, so the loop does not meet them.
    for (const fs::path& file : fs::directory_iterator(copy)) atlas += trimmedPage(file);
    // The stream is a temporary and closes at the end of this statement, so the atlas is complete
    // before it is read.
    std::ofstream(copy / "pages.atlas") << atlas;
    fs::copy(*fullPath(jsonFileOf("walker"), Folder::resource), copy / "pages.json");
    // After the switch resources are looked up below the new root, so the picture sizes have to be
    // there as well.
    fs::copy(*fullPath("assets/image_info.json", Folder::resource), root / "resources/assets");
    ASSERT_TRUE(setBaseFolders(root, root / "resources"));
    EXPECT_LT(
        differentValues(plain, pictureOf({.skeletonMode = SkeletonMode::batchedMesh}, images + "pages.json")),
        100);
}

TEST_F(AtlasViewTest, ATintedSlotSplitsTheBatchAndAMissingAtlasIsTold) {
    const SpineOptions batched{.skeletonMode = SkeletonMode::batchedMesh};
    const auto walker = create<SpineAnimation>("walker", batched);
    const Group& meshes = *walker->getSpineGroup();
    EXPECT_EQ(meshes.count(), 1);
    // A batch has one alpha for all its parts. The half transparent body therefore needs its own
    // mesh, with one for the parts behind it and one for those in front: three in all.
    walker->skeleton.findSlot("body")->colour.a = 0.5;
    walker->updateAttachmentNow();
    ASSERT_EQ(meshes.count(), 3);
    EXPECT_EQ(meshes.child(1)->alpha, 0.5);
    // Back at the setup values the parts share one mesh again.
    walker->resetToSetup();
    walker->updateAttachmentNow();
    EXPECT_EQ(meshes.count(), 1);

    // The loader answers with nothing, but a role that was asked to use the batched mode cannot do
    // without its atlas and throws.
    EXPECT_FALSE(loadAtlasParts("skeleton.atlas", roleFolder("stage") + "/export/"));
    EXPECT_THROW(create<SpineAnimation>("stage", batched), ProgramError);
}

// --- Views of a role

using RoleViewsTest = UiTest;

TEST_F(RoleViewsTest, EachLeavesOutItsOwnParts) {
    // The sun is missing here because it is fixed: it belongs to the dinosaur's parts but is not
    // offered for painting.
    const Names paintable{"fir", "paper_house", "door", "window"};
    EXPECT_EQ(namesOf(create<SpineLayout>("stage")->parts()), paintable);
    EXPECT_EQ(namesOf(create<SpineDinosaur>("stage")->parts()),
              (Names{"sun", "fir", "paper_house", "door", "window"}));
    EXPECT_EQ(create<SpineCombine>("stage")->parts().size(), 9u);
    for (const bool shellMode : {false, true}) {
        const auto placeholder = create<SpinePlaceholder>("stage", shellMode);
        EXPECT_EQ(namesOf(placeholder->canvasComponents()), paintable);
        const Ref<PartNode> fir = placeholder->parts().at(1).object.as<PartNode>();
        // In shell mode the outline is shown and the picture hidden, otherwise the other way
        // round.
        EXPECT_FALSE((shellMode ? fir->view : fir->outline)->isVisible);
        EXPECT_EQ(fir->count(), 1);
        EXPECT_EQ(fir->allowance(), 3);
    }
}

TEST_F(RoleViewsTest, AFixedPartShowsItsPictureOrItsOutline) {
    const auto placeholder = create<SpinePlaceholder>("stage");
    const Ref<PartNode> sun = placeholder->parts().at(0).object.as<PartNode>();
    const Ref<PartNode> fir = placeholder->parts().at(1).object.as<PartNode>();
    placeholder->prepareToStart();
    // At the start even the fixed sun is an outline.
    EXPECT_TRUE(sun->outline->isVisible && !sun->view->isVisible && fir->outline->isVisible);
    placeholder->prepareToFit();
    // For fitting, the sun shows its picture while the fir still waits as an outline to be filled.
    EXPECT_TRUE(!sun->outline->isVisible && sun->view->isVisible && fir->outline->isVisible);
}

TEST_F(RoleViewsTest, AMeshPartStandsAndMovesAsInThePlainRole) {
    // Held to the end of the test, so that all the roles below get the mesh.
    const SkeletonFile file = patched("walker", shellAsMesh);
    const auto shellOf = [](const Ref<SpineAnimation>& role) {
        role->play(0, "walk");
        role->updateNow(100);
        role->updateNow(200);
        const Bounds box = role->object(*role->skeleton.findSlot("shell"))->contentBounds();
        // The centre is taken relative to the role's origin, because the views may stand in
        // different places on the stage.
        const Vec2 origin = role->localToContent({});
        return std::pair{box.centre() - origin, box.width()};
    };
    // The plain role gives the values that the views must match.
    const auto [centre, width] = shellOf(create<SpineAnimation>("walker"));
    const Ref<SpineAnimation> views[] = {create<SpinePlaceholder>("walker", true),
                                         create<SpineDinosaur>("walker"), create<SpineLayout>("walker"),
                                         create<SpineCombine>("walker"),
                                         create<SpineDirector>("walker", DirectorOptions{create<Group>()})};
    for (const Ref<SpineAnimation>& view : views) {
        const auto [itsCentre, itsWidth] = shellOf(view);
        // The difference of the pointers is the index of the view, which names the failing one.
        EXPECT_LT(distance(itsCentre, centre), 0.01) << &view - views;
        EXPECT_NEAR(itsWidth, width, 0.01) << &view - views;
    }
}

// --- The director

struct DirectorTest : UiTest {
    Ref<SpineDirector> open() { return create<SpineDirector>("stage", DirectorOptions{create<Group>()}); }
};

TEST_F(DirectorTest, TheCameraKeepsAWalkingAvatarInPlace) {
    const Ref<SpineDirector> director = open();
    const Ref<SpineAnimation> walker = director->avator("pl_walker");
    EXPECT_NEAR(walker->contentBounds().width(), 300, 1);
    director->play(0, "stroll");
    engine.advance(100);
    // Noted only after a first step, when the stroll is already under way.
    const Vec2 place = walker->localToContent({});
    const double start = director->x;
    engine.advance(2000);
    EXPECT_EQ(walker->getCurrentName(0), "walk");
    // The walker moves within the stage while the director moves the other way, so its place in
    // the window stays the same although the director has gone more than 200 to the left.
    EXPECT_LT(distance(walker->localToContent({}), place), 0.01);
    EXPECT_LT(director->x, start - 200);

    director->pause();
    const double time = walker->state.getCurrent(0)->time;
    engine.advance(500);
    // Pausing the director also stops the avatar's own animation.
    EXPECT_EQ(walker->state.getCurrent(0)->time, time);
    director->resume();
    engine.advance(2200);
    // The pause does not count: the stroll has run for 100 + 2000 + 2200, and by then it has
    // called for the wave.
    EXPECT_EQ(walker->getCurrentName(0), "wave");
}

TEST_F(DirectorTest, CommandsReachTheirAvatarsAndTracks) {
    const Ref<SpineDirector> director = open();
    const AnimationState& state = director->avator("pl_walker")->state;
    // Commands are split at semicolons and their options at commas. The one for nobody is skipped
    // without stopping those after it. The first runs on track 0, the one without a prefix on
    // track 1 and without a loop.
    director->direct({"dr_pl_walker,walk,loop=true,timeScale=2;nobody,walk,track=1;pl_walker,wave"});
    EXPECT_TRUE(state.getCurrent(0)->loop);
    EXPECT_EQ(state.getCurrent(0)->timeScale, 2);
    EXPECT_EQ(state.getCurrent(1)->animation->name, "wave");
    EXPECT_FALSE(state.getCurrent(1)->loop);

    director->direct({"df_pl_walker,reset_smooth,time=300"});
    // After 200 of the 300 the tracks are still fading; they are empty only after the second wait.
    engine.advance(200);
    EXPECT_FALSE(state.tracks().empty());
    engine.advance(200);
    EXPECT_TRUE(state.tracks().empty());

    // Here the event's name says what to do and the command stands in its string value. The stop
    // works at once, without a fade.
    director->direct({.name = "director_run", .stringValue = "pl_walker,wave"});
    director->direct({.name = "director_finish", .stringValue = "pl_walker,stop"});
    EXPECT_TRUE(state.tracks().empty());
}

TEST_F(DirectorTest, WeatherBeginsOncePausesAndEndsWithTheDirector) {
    const Ref<SpineDirector> director = open();
    // Switching off what never began must not create it, and an unknown kind is ignored.
    director->direct({"weather_snow,off"});
    director->direct({"weather_hail"});
    EXPECT_FALSE(director->weather("snow") || director->weather("hail"));
    director->direct({"weather_snow"});
    const Ref<Weather> snow = director->weather("snow");
    director->direct({"weather_snow,off"});
    EXPECT_FALSE(snow->isVisible);
    // The same object is shown again instead of a second one being made.
    director->direct({"weather_snow"});
    EXPECT_TRUE(snow->isVisible);
    director->removeSelf();
    // The weather does not outlive the director, even though the test still holds a Ref to it.
    EXPECT_TRUE(snow->isRemoved());
}

TEST_F(DirectorTest, StageAndAvatarsAreReadAgainAfterClearing) {
    const Ref<SpineDirector> director = open();
    // Both are held here, so new data cannot turn up at the old address and be mistaken for the
    // old.
    const auto stage = loadSkeletonData(jsonFileOf("stage")), walker = loadSkeletonData(jsonFileOf("walker"));
    director->clearSkeletonDataCache();
    EXPECT_NE(loadSkeletonData(jsonFileOf("stage")), stage);
    EXPECT_NE(loadSkeletonData(jsonFileOf("walker")), walker);
}

TEST_F(DirectorTest, AnAvatarFromOutsideTheResourcesIsSkipped) {
    // The slot and its entry in the skin are renamed together, or the avatar would be missing for
    // another reason. In a JSON Patch path ~1 stands for a slash within a name.
    const SkeletonFile file = patched("stage", R"([
        {"op": "replace", "path": "/slots/7/name", "value": "pl_walker;spine=../shape/walker"},
        {"op": "move", "from": "/skins/default/pl_walker;spine=walker",
                       "path": "/skins/default/pl_walker;spine=..~1shape~1walker"}])");
    // The stage itself still opens; only the avatar is left out.
    EXPECT_TRUE(open()->avatorComponents().empty());
}

}  // namespace
}  // namespace ruxi::spare
