/*
 * Checks the displayed side of a skeleton: SpineAnimation turns slots into display objects through
 * a part factory, keeps them on their bones and plays animations with mixes, pauses and events.
 * The fixture runs an engine without a window, registers a document and shows it with rectangles,
 * so places and order can be read from the children. After a change to the skeleton,
 * updateAttachmentNow brings the pictures up to date; updateNow moves one role by milliseconds,
 * while engine.advance moves the whole engine. The last tests read the settings that are written
 * into slot names.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "skeleton/data/skeleton_cache.h"
#include "skeleton/view/custom_data.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi {

namespace {

class SpineAnimationTest : public testing::Test {
  protected:
    // Declared first and so destroyed last, after the file handle.
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-spine"}};
    // Kept by the fixture so that the path can be loaded again, as a test with a second role does.
    SkeletonFile file;
    // Counts calls of the factory, including those that return nothing.
    int made = 0;

    // Shows every part as a rectangle of its size.
    PartFactory rectangles() {
        // The factory holds a pointer to the fixture, so it must not be used after the fixture is
        // gone.
        return [this](Group& group, const Skeleton&, const Slot& slot) -> Ref<DisplayObject> {
            ++made;
            // The cast throws for anything but a region, so a bounding box that reached the
            // factory would fail the test.
            const auto& region = dynamic_cast<const RegionAttachment&>(*slot.attachment);
            if (region.name == "hidden") return nullptr;
            const Ref<Rect> rect = createIn<Rect>(group, 0, 0, region.width, region.height);
            // The name is what order and getChildByName find the part by.
            rect->name = region.name;
            return rect;
        };
    }
    Ref<SpineAnimation> show(const std::string& document) {
        file = registerSkeleton("assets/spine/shape/bug/export/made.json", *decodeJson(document).value);
        return create<SpineAnimation>(file.path, SpineOptions{.parts = rectangles()});
    }
    static std::string order(const SpineAnimation& role) {
        std::string names;
        for (const auto& child : role.getSpineGroup()->children()) names += child->name + " ";
        return names;
    }
};

// The arm is both turned and mirrored, which shows up mistakes in the order of turning and
// scaling. Its wave covers 60 units in one second, so half a second is 30. The names of the events
// in dance are commands: they jump back to a tag, start blink on track 2 and stop that track.
const char* const body = R"({
    "bones":[{"name":"root"},{"name":"arm","parent":"root","x":100,"y":50,"rotation":30,"scaleX":-1},
             {"name":"hand","parent":"arm","x":20}],
    "slots":[{"name":"hand","bone":"hand","attachment":"hand"},{"name":"arm","bone":"arm","attachment":"arm","color":"ff000080"}],
    "skins":{"default":{"hand":{"hand":{"rotation":10,"x":5,"width":40,"height":10},"fist":{"width":10,"height":10},"hidden":{},
                                "box":{"type":"boundingbox","vertexCount":0,"vertices":[]}},
                        "arm":{"arm":{"width":60,"height":20}}}},
    "events":{"tag":{},"goto_tag,2":{},"animate_blink,2":{},"stop_2":{}},
    "animations":{
        "wave":{"bones":{"arm":{"translate":[{"x":0},{"time":1,"x":60}]}}},
        "blink":{"bones":{"arm":{"scale":[{"x":1},{"time":1,"x":1}]}}},
        "dance":{"events":[{"time":0.2,"name":"tag"},{"time":0.5,"name":"goto_tag,2"},{"time":0.7,"name":"animate_blink,2"},
                           {"time":0.8,"name":"stop_2"}]}}})";

// Where a corner of a part is on the screen must not depend on how it was placed.
TEST_F(SpineAnimationTest, PicturesLieWhereTheirBonesAre) {
    const Ref<SpineAnimation> role = show(body);
    // Moves the role itself. The skeleton's own vertices do not know of it, hence the 500 added to
    // them below.
    role->x = 500;
    for (Slot& slot : role->skeleton.slots) {
        const Ref<DisplayObject> part = role->object(slot);
        const std::vector<Vec2> corners = role->skeleton.worldVertices(slot);
        // A part's local origin is its centre, so its corners lie half a size away. Corners 0 and
        // 2 are opposite, so together they check place, angle, size and mirroring.
        const double x = part->width() / 2, y = part->height() / 2;
        const Vec2 leftTop = part->localToContent({-x, -y}), rightBottom = part->localToContent({x, y});
        EXPECT_NEAR(distance(leftTop, corners[0] + Vec2{500, 0}), 0, 1e-9) << slot.data->name;
        EXPECT_NEAR(distance(rightBottom, corners[2] + Vec2{500, 0}), 0, 1e-9) << slot.data->name;
    }
    const auto& arm = dynamic_cast<const Rect&>(*role->object(role->skeleton.slots[1]));
    EXPECT_EQ(arm.tint, (Colour{1, 0, 0}));
    // The last two digits of the colour are 80 in hexadecimal: 128 / 255 is about 0.502.
    EXPECT_NEAR(arm.alpha, 0.5, 0.01);
}

TEST_F(SpineAnimationTest, WhatCodeMovedStaysMovedAlsoThroughAScaleOfNothing) {
    const Ref<SpineAnimation> role = show(body);
    Bone& arm = *role->skeleton.findBone("arm");
    const Ref<DisplayObject> part = role->object(role->skeleton.slots[1]);
    part->x += 7;
    part->yScale *= 2;
    // A scale of 0 wipes out the factor 2 in the picture's own yScale, so it cannot be worked out
    // from the picture afterwards and has to be remembered.
    arm.pose.scaleY = 0;
    role->updateAttachmentNow();
    EXPECT_EQ(part->yScale, 0);
    arm.pose.scaleY = 3;
    arm.pose.x = 200;
    role->updateAttachmentNow();
    // The bone's new place of 200 plus the 7 that code added; likewise the new scale 3 times the
    // factor 2.
    EXPECT_DOUBLE_EQ(part->x, 207);
    EXPECT_DOUBLE_EQ(part->yScale, 6);
}

TEST_F(SpineAnimationTest, ASlotShowsWhatItHolds) {
    const Ref<SpineAnimation> role = show(body);
    EXPECT_EQ(order(*role), "hand arm ");
    const Ref<DisplayObject> hand = role->object(role->skeleton.slots[0]);
    const auto shownWith = [&](const char* attachment) {
        role->skeleton.setAttachment("hand", attachment);
        role->updateAttachmentNow();
        // The second update must change nothing. It would show in the count of made parts if a
        // slot were asked again without need.
        role->updateAttachmentNow();
        return order(*role);
    };
    EXPECT_EQ(made, 2);
    EXPECT_EQ(shownWith("hidden"), "arm ");
    EXPECT_TRUE(hand->isRemoved());
    EXPECT_EQ(shownWith("fist"), "fist arm ");
    // Two parts at the start, one call for hidden and one for fist. The call for hidden gave
    // nothing and was still not repeated by the second update.
    EXPECT_EQ(made, 4);
    // A bounding box has no picture, so the slot is emptied without asking the factory.
    EXPECT_EQ(shownWith("box"), "arm ");
    EXPECT_EQ(shownWith("hand"), "hand arm ");
    EXPECT_EQ(shownWith(""), "arm ");
    shownWith("hand");
    // The numbers are indices of slots, drawn from back to front: the arm now comes first and the
    // hand above it.
    role->skeleton.drawOrder = {1, 0};
    role->updateAttachmentNow();
    EXPECT_EQ(order(*role), "arm hand ");
}

TEST_F(SpineAnimationTest, AMovedAttachmentIsThisRolesAloneAndIsShownAnew) {
    const Ref<SpineAnimation> role = show(body);
    const auto other = create<SpineAnimation>(file.path, SpineOptions{.parts = rectangles()});
    const Vec2 before = role->getChildByName("hand")->localToContent({});
    // The second call starts from what the slot then holds, the glove, so the two shifts add up to
    // {20, -8}. They count in the directions of the skeleton, not in those of the turned and
    // mirrored arm.
    for (const char* name : {"glove", "mitten"}) role->newCustomedSkin("hand", name, {10, -4});
    for (const auto& each : {role, other}) each->updateAttachmentNow();
    EXPECT_EQ(order(*role), "mitten arm ");
    EXPECT_NEAR(distance(role->getChildByName("mitten")->localToContent({}), before + Vec2{20, -8}), 0, 1e-9);
    // Both roles come from the same file, so a change written into the shared data would move this
    // hand too.
    EXPECT_EQ(other->getChildByName("hand")->localToContent({}), before);
    EXPECT_THROW(role->newCustomedSkin("tail", "glove", {}), ProgramError);
    role->newCustomedSkin("hand", "mitten", {30, 0}, 90);
    role->updateAttachmentNow();
    // The shift is turned by the given angle before it is added: {30, 0} at 90 degrees becomes {0,
    // -30}, and -8 - 30 is -38.
    EXPECT_NEAR(distance(role->getChildByName("mitten")->localToContent({}), before + Vec2{20, -38}), 0,
                1e-9);

    // The reference keeps the old picture alive, so that it can still be asked whether it was
    // removed.
    const Ref<DisplayObject> arm = role->getChildByName("arm");
    role->refreshAttachment("arm");
    role->updateAttachmentNow();
    EXPECT_TRUE(arm->isRemoved());
    EXPECT_EQ(order(*role), "mitten arm ");
}

TEST_F(SpineAnimationTest, AMovedMeshGoesWithAllItsBones) {
    // The vertices are weighted: the first hangs on root, the second half on each bone, the third
    // on b. Since b is turned by 90 degrees and stretched, one shift of the mesh means different
    // numbers in the coordinates of each bone.
    file = registerSkeleton("made.json", *decodeJson(R"({
        "bones":[{"name":"root"},{"name":"b","parent":"root","rotation":90,"scaleX":2}],
        "slots":[{"name":"s","bone":"b","attachment":"net"}],
        "skins":{"default":{"s":{"net":{"type":"mesh","uvs":[0,0,1,0,1,1],"triangles":[0,1,2],
            "vertices":[1,0,1,1,1, 2,0,2,0,0.5,1,2,0,0.5, 1,1,3,3,1]}}}}})")
                                              .value);
    const PartFactory white = [](Group& group, const Skeleton& skeleton, const Slot& slot) {
        return createPartMesh(group, skeleton, slot, Colour{});
    };
    const auto role = create<SpineAnimation>(file.path, SpineOptions{.parts = white});
    EXPECT_TRUE(role->getChildByName("net"));
    const Slot& slot = role->skeleton.slots[0];
    const std::vector<Vec2> before = role->skeleton.worldVertices(slot);
    role->newCustomedSkin("s", "moved", {10, 5});
    // Read without an update in between: the skeleton holds the moved mesh as soon as the call
    // returns.
    const std::vector<Vec2> after = role->skeleton.worldVertices(slot);
    // Fatal, because the loop below reads three entries.
    ASSERT_EQ(after.size(), 3u);
    for (int i = 0; i < 3; ++i) EXPECT_LT(distance(after[i], before[i] + Vec2{10, 5}), 1e-9);
}

TEST_F(SpineAnimationTest, OptionsAndMixesReachTheEntry) {
    const Ref<SpineAnimation> role = show(body);
    // Sets half a second for changes between the names of the two lists, except for the listed
    // pair: wave to blink mixes for 0.5, blink to wave for 0.
    role->setMix({"wave", "blink"}, {"wave", "blink"}, {{"blink", "wave"}}, 0.5);
    std::string heard;
    const auto say = [&heard](const char* word) { return [&heard, word](TrackEntry&) { heard += word; }; };
    role->play(0, "wave",
               {.alpha = 0.5, .onStart = say("start "), .onInterrupt = say("cut "), .onEnd = say("end ")});
    role->updateNow(500);
    // After 500 ms the wave has moved the arm by 30, of which an alpha of 0.5 leaves 15 on top of
    // the setup's 100.
    EXPECT_NEAR(role->getChildByName("arm")->x, 115, 1e-9);
    EXPECT_EQ(role->play(0, "blink", {.onInterrupt = say("cut again ")})->mix, 0.5);
    // Longer than the mix of 0.5 seconds, so that wave can end.
    role->updateNow(600);
    EXPECT_EQ(role->state.setAnimation2(0, role->skeleton.data().findAnimation("wave"), false)->mix, 0);
    role->updateNow(100);
    // Wave reports its start, its interruption by blink and its end. The interruption of blink
    // through setAnimation2 is not heard.
    EXPECT_EQ(heard, "start cut end ");
}

TEST_F(SpineAnimationTest, PausedTimePassesWithoutEffect) {
    const Ref<SpineAnimation> role = show(body);
    role->play(0, "wave", {.loop = true});
    engine.advance(tickTime);
    engine.advance(500);
    const double x = role->object(role->skeleton.slots[1])->x;
    // Half a second of the wave gives 130. The tolerance leaves room for one tick more or less, as
    // a tick moves the arm by about 1.
    EXPECT_NEAR(x, 130, 1.1);
    role->pause();
    engine.advance(2000);
    role->resume();
    engine.advance(tickTime);
    // One tick after resuming, the arm is one step further, as if the pause had not been.
    EXPECT_NEAR(role->object(role->skeleton.slots[1])->x, x + 1, 0.1);
    EXPECT_THROW(role->play(0, "swim"), ProgramError);
    // An empty name plays nothing and returns null, unlike an unknown name, which throws.
    EXPECT_FALSE(role->play(0, ""));

    const Ref<Group> group = create<Group>();
    group->insert(role);
    group->removeSelf();
    // Removing the group must also take the role inside it off the frame listeners, or it would be
    // updated further.
    EXPECT_FALSE(enterFrame().idOf(role.get()));
}

TEST_F(SpineAnimationTest, EventsActByThemselves) {
    const Ref<SpineAnimation> role = show(body);
    std::string heard;
    role->play(0, "dance", {.onEvent = [&](TrackEntry&, const Event& event) {
                   // The listener runs after the command has acted, which is why blink is already
                   // on track 2 when its event is heard.
                   heard += event.name + (role->getCurrentName(2) == "blink" ? "(blinks) " : " ");
               }});
    // Two seconds are enough: dance lasts 0.8 seconds, and two jumps from 0.5 back to 0.2 add 0.6.
    for (int i = 0; i < 20; ++i) role->updateNow(100);
    // The number in goto_tag,2 counts down: the first two passes jump and the third reports
    // gotoComplete_tag and goes on. The tag itself is not heard again after a jump.
    EXPECT_EQ(heard, "tag goto_tag,2 goto_tag,1 gotoComplete_tag animate_blink,2(blinks) stop_2 ");
    EXPECT_FALSE(role->isPlaying());

    heard.clear();
    role->play(0, "dance");
    for (int i = 0; i < 8; ++i) role->updateNow(100);
    // With both jumps ahead of it, blink would begin only after about 0.7 + 0.6 = 1.3 seconds, so
    // track 2 is empty after 0.8.
    EXPECT_EQ(role->getCurrentName(2), "");
}

TEST_F(SpineAnimationTest, ARoleMayBeRemovedByItsOwnListenerAndLeavesNothing) {
    const int before = RefCounted::liveObjects();
    {
        const Ref<SpineAnimation> role = show(body);
        // The role holds a listener that holds the role. Such a circle never frees itself, so
        // removal has to drop the listeners.
        role->onUpdate = [role] {};
        role->play(1, "wave", {.loop = true, .onEvent = [role](TrackEntry&, const Event&) {}});
        // The removal happens in the middle of the role's own update, while the entry that called
        // the listener is still in use.
        role->play(0, "dance", {.onEvent = [role](TrackEntry&, const Event&) { role->removeSelf(); }});
    }
    // Reaches the first event of dance at 0.2 seconds. No reference from the test is left by then
    // except those inside the listeners.
    engine.advance(300);
    EXPECT_EQ(RefCounted::liveObjects(), before);
}

TEST_F(SpineAnimationTest, PathsOfARole) {
    const Ref<SpineAnimation> role = show(body);
    // The paths follow from where the document was registered: images lies beside export, and the
    // folder above both gives the name.
    EXPECT_EQ(role->getSkinRootPath(), "assets/spine/shape/bug/images/");
    EXPECT_EQ(role->getJsonRootPath(), "assets/spine/shape/bug/export/");
    EXPECT_EQ(role->getRelativeJsonFilename(), "bug");
}

TEST(CustomDataTest, SettingsInTheNameOfASlot) {
    struct Case {
        const char *text, *name, *key, *value;
        std::vector<std::string> list;
    };
    // The first piece that is not empty is the name, even if it looks like a setting, and then it
    // counts as both. A value ends at a second equals sign, and a later key replaces an earlier
    // one. A list is split at commas; only without a comma is it split at underscores, so a_b,c
    // keeps a_b whole.
    const Case cases[] = {
        {"arm;fixed=1;attach=hand,glove", "arm", "attach", "hand,glove", {"hand", "glove"}},
        {"arm;attach=hand_glove", "arm", "attach", "hand_glove", {"hand", "glove"}},
        {"arm;attach=a_b,c", "arm", "attach", "a_b,c", {"a_b", "c"}},
        {";arm;;k=v=w", "arm", "k", "v", {"v"}},
        {"k=v;x=1", "k=v", "k", "v", {"v"}},
        {"arm;k=;=v;k", "arm", "k", "", {}},
        {"arm;k=1;k=2", "arm", "k", "2", {"2"}},
    };
    for (const Case& test : cases) {
        const CustomData data(test.text);
        EXPECT_EQ(data.slotName, test.text);
        EXPECT_EQ(data.name, test.name) << test.text;
        EXPECT_EQ(data.value(test.key), test.value) << test.text;
        EXPECT_EQ(data.list(test.key), test.list) << test.text;
    }
}

TEST(CustomDataTest, AnExportSpeaksForTheNames) {
    const SkeletonFile file = registerSkeleton("made.json", *decodeJson(R"({"skeleton":{"config":"c;a=1"},
        "bones":[{"name":"root"}],
        "slots":[{"name":"one;k=own","bone":"root","attachment":"x"},{"name":"two;k=own","bone":"root","attachment":"y"},
                 {"name":"empty;k=own","bone":"root"}],
        "skins":{"default":{"one;k=own":{"x":{}},"two;k=own":{"y":{}}}}})")
                                                                 .value);
    const Skeleton skeleton(loadSkeletonData("made.json"));
    const SkeletonCustomData own(skeleton);
    // This slot shows nothing, yet without an export its own name still supplies the settings.
    EXPECT_EQ(own.getTargetCustomData(skeleton.slots[2])->value("k"), "own");
    EXPECT_EQ(own.getRootConfig().value("a"), "1");
    std::string names;
    own.customDataForEach([&](const CustomData& data, const SlotData& slot) {
        EXPECT_EQ(data.slotName, slot.name);
        names += data.name;
    });
    // Compares the total length, 3 + 3 + 5, so the test does not depend on the order of the
    // visits.
    EXPECT_EQ(names.size(), std::string("onetwoempty").size());
    const SkeletonCustomData exported(skeleton,
                                      decodeJson(R"({"slots":[{"name":"n;k=psd","attachment":"x"}]})").value);
    // The export is matched by attachment: its slot n holds x, as slot one does, so its settings
    // replace those in the slot's name. Slot two holds y, which the export lacks, and keeps its
    // own. The slot without an attachment gets null here.
    EXPECT_EQ(exported.getTargetCustomData(skeleton.slots[0])->value("k"), "psd");
    EXPECT_EQ(exported.getTargetCustomData(skeleton.slots[1])->value("k"), "own");
    EXPECT_FALSE(exported.getTargetCustomData(skeleton.slots[2]));
    // The export has no config, and the one from the skeleton is not used in its place.
    EXPECT_EQ(exported.getRootConfig().value("a"), "");
}

}  // namespace

}  // namespace ruxi
