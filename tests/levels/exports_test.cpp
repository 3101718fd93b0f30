/*
 * Builds scene exports as JSON, or takes the sample from disk, loads them through GodotLoader and
 * checks the sprites, tracks, joints, paths and animations that come out. Helper functions make
 * single records, and the fixture's load() wraps them in a node named root. Time moves when a test
 * calls tick() or advance(). The stage, the physics world and the frame listeners are shared
 * between pieces, so many tests remove their piece before going on.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/exports/export_reader.h"
#include "levels/exports/godot_bezier_track.h"
#include "levels/exports/godot_loader.h"
#include "levels/exports/godot_sprite.h"
#include "lib/storage/data_manager.h"

namespace ruxi::levels {

namespace {

const std::string sample = "assets/levels/export/sample.json";

// Applies a JSON merge patch: nested objects are merged, arrays and plain values are replaced
// whole, and a null deletes its key. Patching fixture_type thus keeps the ground's object_type.
Json with(Json record, const char* more) {
    record.merge_patch(Json::parse(more));
    return record;
}
Json mark(const std::string& name, const char* more = "{}") {
    return with({{"name", name},
                 {"type", "sprite"},
                 {"res_path", "res://tags/a.png"},
                 {"width", 100},
                 {"height", 100}},
                more);
}
// 400 by 100 below its top edge, which is its curve.
Json ground(const char* more = "{}") {
    // The mesh holds points, triangles and texture coordinates. Its indices count from 1, unlike
    // those of a sprite's fixtures, which count from 0. The triangle 1,1,2 has no area and must
    // not stop the body from being made.
    return with(
        Json::parse(R"({"name": "ground", "x": 100, "y": 500, "curve": [[0,0,0,0,0,0], [400,0,0,0,0,0]],
        "ground": {"mesh": [[0,0, 400,0, 400,100, 0,100], [1,2,3, 1,3,4, 1,1,2], [0,0, 1,0, 1,1, 0,1]]},
        "physic_properties": {"object_type": "static", "fixture_type": "polygon"}})"),
        more);
}
// From (0, 0) to (600, 0) in one second.
Json path(const char* more) {
    Json record = with(
        Json::parse(
            R"({"type": "path", "curve": [[0,0,0,0,0,0], [600,0,0,0,0,0]], "time": 1, "startAtLaunch": true})"),
        more);
    // Set after the patch, so a case can't alter the children. The rider's own place differs from
    // the curve's start, which shows whether a path moved it absolutely, relatively or not at all.
    record["children"] = Json::array({mark("rider", R"({"x": 5, "y": 7})"), ground()});
    return record;
}

struct ExportsTest : testing::Test {
    // Constructed before the constructor's body, so the engine exists when physics starts. Gravity
    // is zero there, and bodies stay where a test puts them.
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-exports"}};

    ExportsTest() { physics::start({.gravity = {}}); }

    Ref<GodotLoader> load(const std::vector<Json>& children) {
        const Json root = {{"name", "root"}, {"children", children}};
        return new GodotLoader(readExport({{"layout", Json::array({root})}}, "test.json"));
    }
    static std::optional<Vec2> hit(Vec2 from, Vec2 to) {
        const auto hits = physics::castRay(from, to);
        return hits.empty() ? std::nullopt : std::optional(hits[0].point);
    }
};

TEST_F(ExportsTest, TheSampleHasEveryJointAndLeavesNothingBehind) {
    physics::start();
    const Ref<GodotLoader> piece = new GodotLoader(sample);
    piece->addPhysics(0, 0);
    piece->startAllPaths();
    std::set<physics::JointKind> kinds;
    for (const LevelJoint& entry : piece->allJoints()) {
        ASSERT_TRUE(entry.joint) << entry.name;
        kinds.insert(entry.joint->kind());
    }
    EXPECT_EQ(kinds.size(), 10u);
    engine.advance(3000);
    EXPECT_LT(piece->jointWithUniqueName("other_mill_joint")->joint->angle(), -100);
    EXPECT_EQ(piece->jointsWithPattern("_axle$").size(), 2u);
    const Ref<DisplayObject> ball = piece->spriteWithUniqueName("ball");
    EXPECT_EQ(levelObject(ball)->levelName, sample);

    // Ending this joint also ends cogs, whose entry stays in the list with a dead joint, so
    // callers have to ask isAlive().
    piece->removeJoint("mill_joint");
    EXPECT_FALSE(piece->jointWithUniqueName("cogs")->joint->isAlive());
    // Removing the view alone has to take down bodies, joints and frame listeners, before the
    // loader itself goes.
    piece->view()->removeSelf();
    EXPECT_EQ(physics::bodyCount() + physics::jointCount(), 0);
    EXPECT_TRUE(enterFrame().isEmpty());
    piece->removeSelf();
    // The test still holds the ball, which outlives its loader, so the link back must be cleared.
    EXPECT_EQ(levelObject(ball)->loaderID, nullptr);
}

TEST_F(ExportsTest, ASpritesBodyFollowsItsScaleAndMirror) {
    // The name ends at the semicolon, and tag 4 in the record is found as 6. The triangle's tip at
    // x 50 is doubled by xScale and mirrored to -100, so with the piece at 1000 the ray meets it
    // at 900. Unmirrored, it would meet the flat side at 1000.
    const Ref<GodotLoader> piece =
        load({mark("wedge;note", R"({"xScale": 2, "flip_h": true, "tag": 4, "physic_properties":
        {"object_type": "static", "fixtures": [{"vertices": [0,-50, 50,0, 0,50], "indices": [0,1,2, 0,0,1], "mask": 65535}]}})")});
    piece->addPhysics(1000, 0);
    const Ref<DisplayObject> wedge = piece->spriteWithUniqueName("wedge");
    ASSERT_EQ(piece->spritesWithTag(6), std::vector{wedge});
    EXPECT_FALSE(wedge->isVisible);
    EXPECT_NEAR(hit({0, 0}, {2000, 0})->x, 900, 0.5);

    // Unhindered, a shot would go from 1200 to 600 in this second. Category 8 is stopped right of
    // 1000 while 16 passes, though the record's mask admits both.
    for (const int category : {8, 16}) {
        const Ref<Rect> shot = create<Rect>(1200, 0, 20, 20);
        physics::addBody(*shot, {.fixtures = {{.filter = {.category = static_cast<std::uint16_t>(category)}}},
                                 .linearVelocity = {-600, 0}});
        engine.advance(1000);
        EXPECT_EQ(shot->x > 1000, category == 8);
        shot->removeSelf();
    }
}

TEST_F(ExportsTest, PlaceholdersStayEmptyAndUnitsMoveTheirOrigin) {
    const auto group = [](const char* name, const char* order) {
        return Json{{"name", name},
                    {"x", 30},
                    {"y", 40},
                    {"custom_info", {{"onLoad", order}}},
                    {"children", Json::array({mark("inner", R"({"x": 100})")})}};
    };
    // The first order leaves its children unmade and keeps their records in godotChildrenInfo,
    // from which a second loader builds them. The other order builds them at once.
    const Ref<GodotLoader> piece = load({group("later", "level_insert:a"), group("unit", "sprite_insert")});
    const Ref<GodotNode> later = piece->spriteWithUniqueName("later").as<GodotNode>();
    EXPECT_EQ(later->count(), 0);
    const Ref<GodotLoader> inserted = new GodotLoader(*later->godotChildrenInfo);
    EXPECT_EQ(inserted->levelFile(), "later");
    EXPECT_TRUE(inserted->spriteWithUniqueName("inner"));
    EXPECT_EQ(piece->batchWithUniqueName("unit")->y, 40);
    // The group's (30, 40) doesn't shift the child, which stays at its own x of 100. The shift
    // given to addPhysics does, hence 107 below.
    EXPECT_EQ(piece->spriteWithUniqueName("inner")->localToContent({}), (Vec2{100, 0}));
    piece->addPhysics(7, 0);
    EXPECT_EQ(piece->spriteWithUniqueName("inner")->localToContent({}), (Vec2{107, 0}));
}

TEST_F(ExportsTest, ATracksBodyLiesWhereItIsDrawn) {
    // Each number is the y where a ray down x 300 meets the body of a track placed at (100, 500).
    // The box, 100 deep, is doubled and turned upwards: 500 - 200 = 300. The circle's radius is
    // half the width, 200, about a centre at y 550: 350. The edge turned by 45 degrees falls 200
    // on its way to x 300: 700. The edge_points lie 80 lower: 580.
    const std::pair<const char*, double> tops[] = {
        {"{}", 500},
        {R"({"physic_properties": {"fixture_type": "track"}})", 500},
        {R"({"physic_properties": {"fixture_type": "box"}, "yScale": -2})", 300},
        {R"({"physic_properties": {"fixture_type": "circle"}})", 350},
        {R"({"physic_properties": {"fixture_type": "edge_godot"}, "spacing": -1, "rotation": 0.785398})",
         700},
        {R"({"physic_properties": {"fixture_type": "edge"}, "edge_points": [0,80, 0,80, 400,80]})", 580},
    };
    for (const auto& [more, top] : tops) {
        const Ref<GodotLoader> piece = load({ground(more)});
        piece->addPhysics(0, 0);
        // A miss gives y 0, which fails the check without reading an empty optional.
        EXPECT_NEAR(hit({300, 0}, {300, 2000}).value_or(Vec2{}).y, top, 0.5) << more;
        piece->removeSelf();
    }
    // Copied out, because the tree it comes from is a temporary that ends with this statement.
    const auto record = std::get<TrackRecord>(
        readExport({{"layout", Json::array({{{"children", Json::array({ground()})}}})}}, "")
            .children[0]
            .value);
    const auto band =
        create<GodotBezierTrack>(record, TrackOptions{.nophysic = true, .groundHeightOffset = 30});
    EXPECT_EQ(band->contentBounds(), (Bounds{100, 500, 500, 530}));
    EXPECT_TRUE(band->lhFixture.empty());
}

TEST_F(ExportsTest, JointsCountFromTheRecordOfATrackAndSurviveMissingObjects) {
    const Ref<GodotLoader> piece = load(
        {Json::parse(
             R"({"joint": true, "name": "rod", "type": "distance", "a": "ground", "b": "bob", "anchor_a": [0, 0]})"),
         Json::parse(
             R"({"joint": true, "name": "rope", "type": "rope", "a": "ground", "b": "bob", "maxLength": 1})"),
         Json::parse(R"({"joint": true, "name": "lost", "type": "pivot", "a": "ground", "b": "nobody"})"),
         ground(),
         mark("bob", R"({"x": 100, "y": 200, "physic_properties": {"fixtures": [{"radius": 9}]}})")});
    piece->addPhysics(50, 50);
    // The ground's record lies at (100, 500) and bob at (100, 200), 300 apart. Measured from the
    // middle of the mesh, (300, 550), it would be about 403. The rope's limit of 1 is raised to
    // the real distance.
    EXPECT_NEAR(piece->jointWithUniqueName("rod")->joint->length, 300, 0.1);
    EXPECT_NEAR(piece->jointWithUniqueName("rope")->joint->maxLength, 300, 0.1);
    // The entry stays in the list with an empty joint, so callers must test it before use.
    EXPECT_FALSE(piece->jointWithUniqueName("lost")->joint);
}

TEST(CurveTest, PointsLieTheirSpacingApart) {
    const CurvePoint line[] = {{{0, 0}}, {{1000, 0}}};
    // Steps of 512 along 1000 units give points at 0 and 512, and one more for the remaining 488.
    const std::vector<Vec2> samples = sampleCurve(line, 512);
    ASSERT_EQ(samples.size(), 3u);
    EXPECT_NEAR(samples[1].x, 512, 1e-6);
    const Curve curve(line, 32);
    EXPECT_NEAR(curve.getBakedLength(), 1000, 2);
    EXPECT_NEAR(curve.interpolateBaked(500, true)->x, 500, 2);
    EXPECT_EQ(curve.interpolateBaked(-1, false), Vec2{});
    EXPECT_FALSE(curve.isClosed());
}

TEST_F(ExportsTest, FollowersTravelAsTheirPathSays) {
    struct Case {
        const char* path;
        double after;
        Vec2 place;
        double rotation = 0, xScale = 1;
    };
    // A lap is 600 units in one second, so 250 ms make 150. Rotation 90 is heading right, 270
    // heading left. Relative motion adds the travelled -150 to the rider's x of 5, giving -145. At
    // 1250 ms a cyclic path is 250 ms into its second lap, which restartAtOtherEnd runs backwards
    // from 600 to about 450. A time of 0 goes straight to the end, and a curve of one point leaves
    // the rider there unturned.
    const Case cases[] = {
        {"{}", 250, {150, 0}},
        {R"({"rotate": true})", 1500, {600, 0}, 90},
        {R"({"relativeMove": true, "startAtEndPoint": true, "rotate": true, "lookahead": 4})",
         250,
         {-145, 7},
         270},
        {R"({"cyclicMotion": true})", 1250, {150, 0}},
        {R"({"cyclicMotion": true, "restartAtOtherEnd": true, "flipX": true})", 1250, {455, 0}, 0, -1},
        {R"({"time": 0, "cyclicMotion": true})", 0, {600, 0}},
        {R"({"curve": [[9,9,0,0,0,0]], "rotate": true, "cyclicMotion": true})", 1250, {9, 9}},
        {R"({"startAtLaunch": false})", 250, {5, 7}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.path);
        const Ref<GodotLoader> piece = load({path(one.path)});
        ASSERT_EQ(piece->allLevelSprites().size(), 1u);
        piece->startAllPaths();
        engine.tick();
        engine.advance(one.after);
        const Ref<DisplayObject> rider = piece->spriteWithUniqueName("rider");
        EXPECT_LT(distance({rider->x, rider->y}, one.place), 6);
        // The remainder folds the difference into -180 to 180, so -90 passes for 270.
        EXPECT_NEAR(std::remainder(rider->rotation - one.rotation, 360), 0, 0.1);
        EXPECT_EQ(rider->xScale, one.xScale);
        piece->removeSelf();
    }
}

TEST_F(ExportsTest, AFrameListShowsEveryFrameAndStopsOnItsLast) {
    // Frame numbers count from 1 into the sheet, and time covers the whole run, so each of the
    // five frames gets 100 ms. The widths 1 and 2 tell which picture is up.
    const Ref<GodotLoader> piece =
        load({Json::parse(R"({"name": "bird", "type": "animated_sprite", "playing": true, "frame": 1,
        "sheets": {"frames": [{"res_path": "res://runtime/sample/bird1.png", "width": 1},
                              {"res_path": "res://runtime/sample/bird2.png", "width": 2}]},
        "animations": [{"name": "fly", "frames": [2, 1, 2, 1, 1], "time": 500, "loopCount": 1}]})")});
    const Ref<DisplayObject> bird = piece->spriteWithUniqueName("bird");
    std::string widths;
    // Reads before advancing, so the readings fall at 0 to 600 ms and the last one comes after the
    // run has ended.
    for (int i = 0; i < 7; ++i, engine.advance(100))
        widths += std::to_string(static_cast<int>(bird->width()));
    EXPECT_EQ(widths, "1121111");
    EXPECT_FALSE(dynamic_cast<GodotAnimatedSprite&>(*bird).isPlaying());
}

TEST_F(ExportsTest, AFollowerThatIsHandedOnOutlivesItsFirstObject) {
    const Ref<GodotLoader> piece = load({path("{}")});
    piece->startAllPaths();
    const Ref<Rect> heir = create<Rect>(0, 0, 10, 10);
    // From here the follower moves the heir, so removing the piece, rider included, must not stop
    // it.
    piece->spriteWithUniqueName("rider").as<GodotSprite>()->godotPathFollow->setTarget(heir);
    piece->removeSelf();
    engine.advance(1100);
    EXPECT_EQ(heir->x, 600);
    heir->removeSelf();
    engine.tick();
    EXPECT_TRUE(enterFrame().isEmpty());
}

TEST_F(ExportsTest, ACallerMayMakeSpritesItselfAndChangeAMaterial) {
    const Ref<DisplayObject> own = create<Rect>(0, 0, 10, 10);
    const auto makeBall = [&](const SpriteRecord& record) { return record.name == "ball" ? own : nullptr; };
    const Ref<GodotLoader> piece = new GodotLoader(sample, {.onCreateSprite = makeBall});
    piece->addPhysics(30, 0);
    EXPECT_EQ(own->x, 30);
    piece->removeSelf();
    EXPECT_TRUE(own->isRemoved());

    const Ref<TrackMesh> mesh =
        load({ground()})->spriteWithUniqueName("ground").as<GodotBezierTrack>()->ground;
    const std::string bird = "assets/levels/godot/sample/bird";
    for (const char* ending : {"1.png", "2.png"}) mesh->changeMaterial({.filename = bird + ending});
    // A refused file name must leave the material as it was, here the second bird.
    EXPECT_THROW(mesh->changeMaterial({.filename = "../secret.png"}), ProgramError);
    EXPECT_EQ(mesh->material().filename, bird + "2.png");
}

TEST_F(ExportsTest, BrokenRecordsAreNamed) {
    Json deep = {{"name", "bad"}, {"children", Json::array()}};
    for (int i = 0; i < 30; ++i) deep = {{"name", "bad"}, {"children", Json::array({deep})}};
    // A sprite's fixture counts from 0, so index 3 is past its three vertices; a mesh counts from
    // 1, so 0 is out of range. A spacing of 1e-9 would ask for 400 billion points on a curve of
    // 400 units.
    const std::pair<Json, const char*> cases[] = {
        {mark("bad", R"({"res_path": "res://../../secret.png"})"), "no picture"},
        {mark("bad", R"({"x": "left"})"), "x is no number"},
        {mark("bad",
              R"({"physic_properties": {"fixtures": [{"vertices": [0,0, 1,0, 0,1], "indices": [1,2,3]}]}})"),
         "index"},
        {ground(R"({"name": "bad", "ground": {"mesh": [[0,0, 1,0, 0,1], [0,1,2], [0,0, 1,0, 0,1]]}})"),
         "index"},
        {ground(R"({"name": "bad", "spacing": 1e-9})"), "too many points"},
        {deep, "too deeply"},
    };
    for (const auto& [record, reason] : cases) {
        try {
            load({record});
            ADD_FAILURE() << reason;
        } catch (const ProgramError& error) {
            const std::string message = error.what();
            EXPECT_TRUE(message.starts_with("scene export test.json, record /root/bad")) << message;
            EXPECT_NE(message.find(reason), std::string::npos) << message;
        }
    }
    EXPECT_THROW(new GodotLoader("assets/levels/export/none.json"), ProgramError);
    EXPECT_EQ(stage().count(), 0);
}

TEST_F(ExportsTest, ADamagedSampleRunsOrIsRefused) {
    const Json whole = *Data.loadJson(sample, Folder::resource), leaves = whole.flatten();
    const Json damage[] = {0, -1, 1e6, 1e300, "x", nullptr, Json::array()};
    int count = 0;
    testing::internal::CaptureStderr();
    for (const auto& leaf : leaves.items()) {
        if (++count % 23 != 0) continue;
        Json damaged = whole;
        // As 23 and 7 share no factor, the kinds of damage take turns: the 23rd value becomes 1e6
        // (23 % 7 = 2), the 46th "x" (46 % 7 = 4).
        damaged[Json::json_pointer(leaf.key())] = damage[count % std::size(damage)];
        try {
            const Ref<GodotLoader> piece = new GodotLoader(readExport(damaged, sample));
            piece->addPhysics(0, 0);
            piece->startAllPaths();
            engine.advance(50);
            piece->removeSelf();
        } catch (const ProgramError&) {
        }
        // Whether the damaged scene ran or was refused with a ProgramError, nothing may stay on
        // the stage.
        ASSERT_EQ(stage().count(), 0) << leaf.key();
    }
    testing::internal::GetCapturedStderr();
}

TEST_F(ExportsTest, APausedPathGoesOnWhereItWas) {
    const Ref<GodotLoader> piece = load({path("{}")});
    const Ref<DisplayObject> rider = piece->spriteWithUniqueName("rider");
    piece->startAllPaths();
    engine.advance(300);
    const double x = rider->x;
    piece->setPaused(true);
    engine.advance(500);
    piece->setPaused(false);
    engine.tick();
    // The 500 paused milliseconds would have added 300 units; one tick, a sixtieth of a second,
    // adds 10.
    EXPECT_NEAR(rider->x, x + 10, 1);
}

}  // namespace

}  // namespace ruxi::levels
