/*
 * Checks the morphing screen from the drag in the tray to the saved document and the course that
 * follows. Pictures taken before and after a step are compared by their share of differing pixels,
 * which shows jumps that object positions would miss. The document tests write a data.json by hand
 * or save the page, and read back what is on the disk. File work runs apart from the frames, so it
 * has to be finished and followed by a tick before its result is known.
 */
#include <algorithm>
#include <cmath>
#include <fstream>
#include <limits>

#include "app/courses/morphing_config.h"
#include "app/courses/tutorial_draw_params.h"
#include "app/ui/scene_morphing/attachment_picker.h"
#include "app/ui/scene_morphing/morphing.h"
#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"
#include "engine/device/events.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/assets/course_info.h"
#include "lib/media/sound_list.h"
#include "lib/start/start.h"
#include "lib/storage/data_manager.h"
#include "morphing_fixture.h"
#include "skeleton/data/skeleton_json.h"
#include "test_run.h"

namespace ruxi::morphing {

namespace {

// The share of pixels in which two pictures plainly differ.
double difference(const Pixels& first, const Pixels& second) {
    // Pictures of different size count as wholly different, which also keeps the loop within both.
    if (first.rgba.size() != second.rgba.size()) return 1;
    double count = 0;
    // One step is one pixel of four bytes, and the second byte, green, stands for the pixel.
    // Differences up to 96 are ignored, so soft edges don't count.
    for (std::size_t i = 0; i < first.rgba.size(); i += 4)
        count += std::abs(first.rgba[i + 1] - second.rgba[i + 1]) > 96;
    // The size is in bytes, hence the factor 4: 5 differing pixels of 100 give 5 * 4 / 400 = 0.05.
    // The pictures must not be empty.
    return count * 4 / first.rgba.size();
}

struct MorphingTest : ScreenTest {
    static Pixels aboveTray() { return captureScreen({0, 200, 1536, 1700}).value(); }
    // at(0) throws when no music plays, so silence isn't mistaken for a low volume.
    static double musicVolume() { return SoundLoader.plays("bg").at(0).volume(); }
    static Character course() {
        // Works only while the drawing course is the current scene and has a character.
        return scenes().current().as<MyScene>()->info<TutorialDrawParams>().character.value();
    }
};

TEST_F(MorphingTest, AChildPutsACharacterTogetherAndGetsItsCourse) {
    ASSERT_TRUE(startProgram({}, "home"));
    systemEvents().emit(SystemEvent::applicationStart);
    std::ifstream lines(sourceFile("tests/app/morphing_test.play"));
    for (std::string line; std::getline(lines, line);) {
        SCOPED_TRACE(line);
        // "shot " has five letters, so the folder is put right before the name of the picture.
        if (line.starts_with("shot ")) line.insert(5, testing::TempDir());
        ASSERT_NO_THROW(play(line));
        // The music has to be quiet on the morphing screen and back at full volume in the
        // catalogue. Both are checked at the lines of the script that name the scene.
        if (line == "expect scene morphing") {
            EXPECT_NEAR(musicVolume(), 0.15, 0.01);
        }
        if (line == "expect scene items") {
            EXPECT_NEAR(musicVolume(), 1, 0.01);
        }
    }
    EXPECT_EQ(course(), (Character{"human", {"body", "head@4", "eye@3", "nose", "mouth"}}));
}

TEST_F(MorphingTest, NothingJumpsWhenTheRolesAreExchanged) {
    for (const CourseInfo& each : courseInfo("")) {
        open({.roleName = each.name});
        for (const std::string& type : Combination(roleFolder(each.name)).types()) {
            SCOPED_TRACE(each.name + " " + type);
            const Pixels before = aboveTray();
            putOn(type + "@3");
            // At 750 ms the dragged part must still be there, and 100 ms later it must be gone.
            // The two pictures thus lie on either side of the moment when the roles change places.
            engine.advance(750);
            ASSERT_TRUE(findShown("role/dragged"));
            const Pixels last = aboveTray();
            engine.advance(100);
            ASSERT_FALSE(findShown("dragged"));
            const Pixels after = aboveTray();
            // The exchange may make up less than a twentieth of the whole change: if the variant
            // alters 0.1 of the pixels, the last step has to stay below 0.005. A variant that
            // changes nothing fails too.
            EXPECT_LT(difference(last, after), difference(before, after) / 20);
        }
    }
}

TEST_F(MorphingTest, NoBodyLiftsTheHatOutOfTheScreen) {
    open({.roleName = "human"});
    const Combination human(roleFolder("human"));
    // The first list of bones holds the bodies, and each is given 900 ms to finish its morph
    // before the upper edge is measured.
    for (const std::string& body : human.data().bones[0]) {
        putOn(body);
        engine.advance(900);
        EXPECT_GT(findShown("role")->contentBounds().yMin, 0) << body;
    }
}

TEST_F(MorphingTest, OnlyTheVariantOnTheCharacterLeavesAGap) {
    open({.roleName = "animal"});
    pull("eye@1");
    // The finger goes back into the tray, so the character keeps its eye and both cells remain.
    play("move 768,1950");
    play("release");
    EXPECT_TRUE(hasCell("eye") && hasCell("eye@1"));

    // Putting on what it wears starts no morph, but the cell is used up. The next variant then
    // gives "eye" back and leaves the gap at "eye@2".
    putOn("eye");  // which it has already
    EXPECT_FALSE(findShown("dragged"));
    EXPECT_FALSE(hasCell("eye"));
    putOn("eye@2");
    EXPECT_TRUE(hasCell("eye") && hasCell("eye@1"));
    EXPECT_FALSE(hasCell("eye@2"));
}

TEST_F(MorphingTest, OneCopyIsDraggedAndFinishDropsItWhereItIs) {
    open({.roleName = "face3"});
    pull("leg@2", "2");
    // The copy lies centred under the finger, at the last place pull() moves to.
    EXPECT_LT(distance(findShown("dragged")->contentBounds().centre(), {768, 1500}), 1);
    // Finger 2 still holds the leg, so finger 3 must not get a copy, and its cell stays filled.
    pull("eye@1", "3");
    EXPECT_TRUE(hasCell("eye@1"));
    play("tap \"finish\"");
    engine.advance(1500);
    // The leg hangs at 768,1500 when "finish" is tapped and is put on from there. The eye of
    // finger 3 was never taken, so the plain one remains.
    EXPECT_EQ(course().combinationKey, (CombinationKey{"face", "eye", "mouth", "hand", "leg@2"}));
}

TEST_F(MorphingTest, LeavingInAnyStateLeavesNothingBehind) {
    const std::pair<const char*, std::function<void()>> states[] = {
        {"at rest", [] {}},
        {"dragging", [this] { pull("eye@1", "2"); }},
        {"flying back",
         [this] {
             // Released near the left edge, away from the character, the copy has to fly back and
             // is left in the middle of that.
             pull("eye@1");
             play("move 5,1700");
             play("release");
         }},
        {"in two morphs, and dragging",
         [this] {
             putOn("view@1");
             putOn("view@2");
             pull("mouth@3", "2");
         }},
    };
    // The first run sets the mark, since it also loads what stays in memory. The later runs are
    // measured against it.
    std::optional<int> objects;
    for (const auto& [state, enter] : states)
        for (const bool isAtOnce : {false, true}) {
            SCOPED_TRACE(state);
            open({.roleName = "animal"});
            enter();
            if (isAtOnce)
                gotoScene(scene_info::items({}));
            else
                scenes().current().as<SceneMorphing>()->back();
            engine.advance(3000);
            // The finger was held while the scene changed. It lifts after that, when the dragged
            // object is no longer there to receive it.
            if (touches().isPressed(2)) play("release finger 2");
            EXPECT_EQ(scenes().currentName(), "items");
            if (!objects) objects = RefCounted::liveObjects();
            EXPECT_LE(RefCounted::liveObjects(), *objects);
        }
}

TEST_F(MorphingTest, AMeshPartGlidesToItsNewPlace) {
    // Builds a walker whose head is a mesh of one triangle. Only headX differs, so the two heads
    // have the same shape in different places.
    const auto walker = [](const std::string& name, double headX) {
        Json document = loadSkeletonDocument(jsonFileOf("walker"));
        document["skins"]["default"]["head"]["head"] = {
            {"type", "mesh"},
            {"uvs", {0, 1, 1, 1, 1, 0}},
            {"triangles", {0, 1, 2}},
            {"vertices", {headX, 0, headX + 400, 0, headX + 400, 400}}};
        const SkeletonFile file = registerSkeleton(roleFolder("walker") + "/export/" + name, document);
        return create<SpinePartialRender>(file.path, PartialRenderOptions{{{"head"}, {"wing"}}});
    };
    const auto oldRole = walker("old.json", 0), newRole = walker("new.json", 300);
    TransitionManager transMgr;
    // The old head spans 0 to 400 and the new one 300 to 700, so the centre has to travel by 300.
    // That place is in the vertices of the mesh, not in the position of the part.
    Morphing{oldRole, newRole, walker("item.json", 0), {{"wing"}}}.start(transMgr);
    engine.advance(900);
    const auto head = [](SpineRole& role) { return role.getSpineGroup()->child("head")->contentBounds(); };
    EXPECT_LT(distance(head(*oldRole).centre(), head(*newRole).centre()), 1);
}

TEST_F(MorphingTest, ButtonsAndListsSlideAwayAndBack) {
    open({.roleName = "animal"});
    const Ref<AttachmentPicker> list = findShown("attach").as<Group>()->child(0).as<AttachmentPicker>();
    const Ref<DisplayObject> finish = findShown("finish");
    // The place is noted before anything moves, and the list has to return to exactly these
    // bounds.
    const Bounds rest = list->contentBounds();
    TransitionManager transMgr;
    page().hide();
    list->hide(transMgr);
    engine.advance(400);
    // The button leaves by the right edge at 1536, and the list by the lower edge at 2048.
    EXPECT_GT(finish->x, 1536);
    EXPECT_GT(list->contentBounds().yMin, 2048);

    page().show();
    list->show(transMgr);
    engine.advance(400);
    EXPECT_EQ(list->contentBounds(), rest);
    EXPECT_LT(finish->x, 1536);
    const double scale = finish->xScale;
    // Its scale has to differ after a while, which shows that the movement of the button started
    // again after the slide.
    engine.advance(200);
    EXPECT_NE(finish->xScale, scale) << "it breathes on";
}

TEST_F(MorphingTest, ACrossOverTakesOnTheTransparencyOfItsSource) {
    const PartialRenderOptions body{getTargetPartials(Combination(roleFolder("animal")), "view")};
    // The source is taken once invisible and once opaque, and the target starts with the opposite
    // value, so it has to change both ways.
    for (const double alpha : {0, 1}) {
        const auto from = create<SpinePartialRender>("animal", body);
        const auto to = create<SpinePartialRender>(variantSkeletonFile("animal", "view@2"), body);
        const RolePart target = from->parts().at(0), source = to->parts().at(0);
        source.object->alpha = alpha;
        target.object->alpha = 1 - alpha;
        TransitionManager transMgr;
        animateChangedPair(target, source, {}, transMgr);
        // The part is asked for its view again, because target still holds the view from before
        // the animation.
        const Ref<DisplayObject> image = from->parts().at(0).view;
        // With an opaque source the image starts at 0.6 of the old width; with an invisible one it
        // starts at the full width.
        EXPECT_DOUBLE_EQ(image->width(), target.view->width() * (alpha ? 0.6 : 1));
        engine.advance(900);
        EXPECT_EQ(target.object->alpha, alpha);
        EXPECT_DOUBLE_EQ(image->width(), source.view->width());
    }
}

// The border is tried on both sides: 3 still follows, as does the default, while 3.5 restricts.
// Infinity sets the cut free.
TEST(MorphingConfigTest, TheAllowanceChoosesTheCutMode) {
    EXPECT_EQ(getCutMode(), CutMode::Follow);
    EXPECT_EQ(getCutMode(3), CutMode::Follow);
    EXPECT_EQ(getCutMode(3.5), CutMode::Restrict);
    EXPECT_EQ(getCutMode(std::numeric_limits<double>::infinity()), CutMode::Free);
}

// --- Documents

struct MorphDocumentTest : MorphingTest {
    const SavedDrawing entry{"data/morph/"};

    // The folder has to exist before the file is written, and the path is the one that open() gets
    // as dataDir.
    void store(const std::string& json) {
        makeFolder(entry.folder());
        writeFile(entry.dataDir + "data.json", json);
    }
    Json stored() { return Data.loadJson(entry.dataDir + "data.json").value(); }
    // Returns what the callback reports. It refers to a local variable, so the file work is
    // finished and one tick passes before the function returns. If no report comes by then, the
    // result is false.
    bool savePage() {
        bool result = false;
        page().saveToFile([&](bool isSafe) { result = isSafe; });
        finishFileWork();
        engine.tick();
        return result;
    }
};

TEST_F(MorphDocumentTest, FillsAndPaintingsAreSavedAndComeBack) {
    const Character frog{"animal", {"view@2", "eye@1", "mouth"}};
    const Ref<SpinePartialRender> role = createCombinedRole(stage(), frog);
    role->translate(768, 1024);
    CombinationManager manager("animal");
    manager.setTarget(role, frog.combinationKey);
    // Taken before any colour, as the picture that the painting is measured against.
    const Pixels plain = captureObject(*role).value();

    manager.prepareToColor();
    play("tap 768,1250");
    manager.setFillColor("../../bg_texture");
    play("tap 768,1250");
    manager.setFillColor("large/img_500");
    play("tap 330,480");  // in the corner of the body's picture
    // All three taps so far must leave the body unfilled: one before a fill was chosen, one with a
    // path that climbs out by "../", and one in the corner of the picture.
    EXPECT_EQ(manager.serialize().info.at(0).fillColor, "");
    play("tap 768,1250");
    manager.prepareToDraw();
    manager.setBrushColor("#ffffff");
    manager.setBrushSizeScale(4);
    play("drag 600,1200 950,1200 over 200ms");
    const Pixels painted = captureObject(*role).value();
    EXPECT_GT(difference(plain, painted), 0.05);

    manager.saveToFile(entry, [](bool isSafe) { EXPECT_TRUE(isSafe); });
    finishFileWork();
    const Json first = stored();
    EXPECT_EQ(first["combination"], "view@2,eye@1,mouth");
    EXPECT_EQ(first["info"][0]["fillColor"], "large/img_500");
    // A part without a fill leaves the field out instead of writing an empty one.
    EXPECT_FALSE(first["info"][1].contains("fillColor"));
    EXPECT_EQ(decodePicture(readFile(entry.dataDir + "thumb.png").value())->width, 896);
    // The test's own role goes away, so that "role" is found in the opened page next.
    role->removeSelf();

    open({.pageNo = 3, .dataDir = entry.dataDir});
    const Ref<DisplayObject> reopened = findShown("role");
    // Saving the reopened page without a change has to give the same document again, without a
    // second entry in the list.
    EXPECT_TRUE(savePage());
    EXPECT_EQ(stored(), first);
    EXPECT_EQ(SavedDrawings().all().size(), 1u);
    EXPECT_EQ(scenes().current().as<SceneMorphing>()->pageNo, 1);
    // The page shows the role at a scale of its own. The earlier picture was taken at scale 1, so
    // this one has to be too.
    reopened->xScale = reopened->yScale = 1;
    EXPECT_LT(difference(painted, captureObject(*reopened).value()), 0.005);

    play("tap \"finish\"");
    engine.advance(1500);
    // The course gets the plain animal, although the document holds another combination.
    EXPECT_EQ(course(), Character{"animal"});
}

TEST_F(MorphDocumentTest, AFailedSaveSaysSo) {
    open({.roleName = "animal"});
    // A file takes the name of the folder, so the folder can't be made and the save has to report
    // failure.
    writeFile("data", "no folder");
    EXPECT_FALSE(savePage());
    EXPECT_TRUE(SavedDrawings().all().empty());
}

TEST_F(MorphDocumentTest, OnlyItsOwnOldPaintingsAreDeleted) {
    // The entries name a file of its own, one in another folder, the thumbnail and the folder
    // itself. The last entry tries paths with "../" for the saved name and the fill.
    store(R"({"name": "animal", "combination": "view,eye,mouth", "info": [
        {"paintPath": "old.png"}, {"paintPath": "../other/data.json"}, {"paintPath": "thumb.png"},
        {"paintPath": "."}, {"slotName": "view", "savedName": "../escaped", "fillColor": "../bg_texture"}]})");
    open({.dataDir = entry.dataDir});
    ASSERT_TRUE(savePage());
    // Of all these paths just old.png may be marked for deletion.
    EXPECT_EQ(Data.loadJson("delete.data"), Json::array({"data/morph/old.png"}));
    EXPECT_FALSE(stored()["info"][0].contains("fillColor"));
}

TEST_F(MorphDocumentTest, WhatNamesNoCharacterLeadsToTheCatalogue) {
    expectUnhandledErrors();  // a file that is no JSON is reported
    // In order: broken JSON, no combination, one of the wrong type, a name that is a path, and a
    // variant that doesn't exist.
    for (const char* json : {"{", R"({"name": "animal"})", R"({"name": "animal", "combination": 3})",
                             R"({"name": "../shape/animal", "combination": "view"})",
                             R"({"name": "animal", "combination": "view@99,eye"})"}) {
        store(json);
        open({.dataDir = entry.dataDir});
        EXPECT_EQ(scenes().currentName(), "items") << json;
    }
    // The walker has a folder of its own but isn't offered for morphing, so a role name from
    // outside is refused too.
    open({.roleName = "walker"});
    EXPECT_EQ(scenes().currentName(), "items");
}

TEST_F(MorphDocumentTest, NoTwoPicturesOfADocumentShareAFile) {
    // "thumb" would collide with thumb.png, and "twice" is used by two parts.
    store(R"({"name": "animal", "combination": "view,eye,mouth", "info": [
        {"slotName": "view", "savedName": "thumb"}, {"slotName": "eye", "savedName": "twice"},
        {"slotName": "mouth", "savedName": "twice"}]})");
    open({.dataDir = entry.dataDir});
    ASSERT_TRUE(savePage());
    const std::size_t others = 2;  // data.json and thumb.png
    // Pictures that shared a file would leave fewer files than entries: three entries need 3 + 2 =
    // 5 files.
    EXPECT_EQ(listFolder(entry.folder())->size(), stored()["info"].size() + others);
}

TEST_F(MorphDocumentTest, TheGalleryDoesNotPaintItAsADrawing) {
    open({.roleName = "animal"});
    ASSERT_TRUE(savePage());
    const SavedDrawing saved = SavedDrawings().all().at(0);
    // The broken thumbnail tempts the gallery to paint a new one, which would overwrite the file.
    writeFile(saved.dataDir + "thumb.png", "damaged");
    const auto before = readFile(saved.dataDir + "data.json");
    gotoScene(scene_info::gallery());
    // Frames and file work take turns, since work that a frame starts is finished before the next
    // frames use it.
    for (int i = 0; i < 5; ++i) {
        engine.advance(400);
        finishFileWork();
    }
    EXPECT_TRUE(findShown("drawing 1"));
    // Both files have to be the same to the byte, the damaged one included.
    EXPECT_EQ(readFile(saved.dataDir + "data.json"), before);
    EXPECT_EQ(readFile(saved.dataDir + "thumb.png"), "damaged");
}

TEST_F(MorphDocumentTest, TheGalleryOnlyShowsItAndThrowsItAway) {
    open({.roleName = "animal"});
    ASSERT_TRUE(savePage());
    gotoScene(scene_info::gallery());
    // A tap on the document must not leave the gallery, and neither "video" nor "camera" may be
    // offered for it. Throwing it away has to work as usual.
    for (const char* line :
         {"wait 1000ms", "expect no \"video\"", "tap \"drawing 1\"", "wait 1500ms", "expect scene gallery",
          "tap \"camera\"", "wait 500ms", "expect no \"drawing 1/camera\"", "tap \"close\"", "wait 500ms",
          "tap \"bin\"", "wait 500ms", "tap \"drawing 1/bin\""})
        ASSERT_NO_THROW(play(line)) << line;
    EXPECT_TRUE(SavedDrawings().all().empty());
}

}  // namespace

}  // namespace ruxi::morphing
