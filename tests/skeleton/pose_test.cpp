/*
 * Checks where bones, meshes and hit areas end up once a pose is worked out. Each test describes a
 * small skeleton in JSON, and pose reads it and returns it with its world transforms already
 * computed, so they can be checked at once. Later changes to the skeleton's own placement need
 * updateWorldTransform, and a SkeletonBounds needs update, before they show. Constraints are
 * compared with positions worked out by hand from round lengths and angles. The last test concerns
 * which attachments a slot shows when skins change.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton_bounds.h"

namespace ruxi {

namespace {

Skeleton pose(const std::string& text) {
    return Skeleton(SkeletonJson().readSkeletonData(text));
}

// Path positions are found by approximation and need a wider tolerance than the default.
void expectNear(Vec2 found, Vec2 wanted, double tolerance = 1e-6) {
    EXPECT_NEAR(found.x, wanted.x, tolerance);
    EXPECT_NEAR(found.y, wanted.y, tolerance);
}
Vec2 placeOf(const Bone& bone) {
    return {bone.world.x0, bone.world.y0};
}
// The bone lies along its own x axis, so its tip includes any stretching of that axis.
Vec2 tipOf(const Bone& bone) {
    return bone.world.apply(Vec2{bone.data->length, 0});
}
// The direction of the x axis in degrees, from -180 to 180; 197.5 therefore reads as -162.5.
double directionOf(const Bone& bone) {
    return degrees(std::atan2(bone.world.b, bone.world.a));
}

// What a child takes over from a parent that is turned by 90 degrees, stretched
// threefold along its x axis and mirrored.
TEST(SkeletonPoseTest, WhatABoneInherits) {
    struct Case {
        std::string mode;
        Vec2 x, y;  // the child's axes
    };
    // The parent's own axes are (0, 3) and (1, 0): a quarter turn sends x up, and the mirroring
    // turns y from left to right. The modes remove parts of this from the child's axes.
    const Case cases[] = {
        {"normal", {0, 3}, {1, 0}},
        {"onlyTranslation", {1, 0}, {0, 1}},
        {"noRotationOrReflection", {1, 0}, {0, 3}},
        {"noScale", {0, 1}, {1, 0}},
        {"noScaleOrReflection", {0, 1}, {-1, 0}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.mode);
        const Skeleton skeleton = pose(R"({"bones":[{"name":"root","rotation":90,"scaleX":3,"scaleY":-1},
            {"name":"child","parent":"root","x":2,"transform":")" +
                                       test.mode + "\"}]}");
        const Transform& world = skeleton.bones[1].world;
        expectNear({world.a, world.b}, test.x);
        expectNear({world.c, world.d}, test.y);
        // The mode does not affect the place: 2 along the parent's threefold, upright x axis is
        // (0, 6) each time.
        expectNear(placeOf(skeleton.bones[1]), {0, 6});
    }
}

TEST(SkeletonPoseTest, TheWholePoseIsMirroredAboutItsPlace) {
    Skeleton skeleton =
        pose(R"({"bones":[{"name":"root","x":1},{"name":"b","parent":"root","x":10,"y":5}]})");
    skeleton.flipY = true;
    skeleton.x = 100;
    // Placement fields are only read here, so without the call the bones would keep their old
    // places. Bone b lies at (11, 5); flipped and shifted by 100 it comes to (111, -5).
    skeleton.updateWorldTransform();
    expectNear(placeOf(skeleton.bones[1]), {111, -5});
}

TEST(SkeletonPoseTest, ArmsReachForTheirTarget) {
    // The words in capitals are filled in for each case, since the values are needed when the
    // skeleton is read.
    const std::string bones = R"({"bones":[{"name":"root","scaleY":SIDE},
        {"name":"upper","parent":"root","length":10},{"name":"lower","parent":"upper","x":10,"length":10},
        {"name":"hand","parent":"lower","x":10},{"name":"target","parent":"root","x":TX,"y":TY}],
        "ik":[{"name":"reach","bones":["upper","lower"],"target":"target","mix":MIX,"bendPositive":BEND}]})";
    struct Case {
        std::string side, x, y, mix, bend;
        Vec2 hand, elbow;
    };
    // Each arm is 10 long, and along the diagonal that is 10 / sqrt(2) = sqrt(50) on either axis.
    // A target out of reach leaves the arm stretched towards it, with the hand at twice that.
    const double root = std::sqrt(50.0);
    // (10, 10) can be reached with the elbow at (10, 0) or at (0, 10), and the bend direction
    // picks one. With a mix of 0 the arm stays straight along x.
    const Case cases[] = {
        {"1", "10", "10", "1", "true", {10, 10}, {10, 0}},
        {"1", "10", "10", "1", "false", {10, 10}, {0, 10}},
        {"-1", "10", "-10", "1", "true", {10, 10}, {10, 0}},  // mirrored: the target lies above
        {"1", "50", "50", "1", "true", {2 * root, 2 * root}, {root, root}},  // too far
        {"1", "10", "10", "0", "true", {20, 0}, {10, 0}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.x + " " + test.bend + " " + test.mix + " " + test.side);
        std::string text = bones;
        const std::pair<const char*, std::string> values[] = {
            {"SIDE", test.side}, {"TX", test.x}, {"TY", test.y}, {"MIX", test.mix}, {"BEND", test.bend}};
        // Replaces the first place where each word occurs; a word that is not in the text makes
        // replace throw.
        for (const auto& [word, value] : values)
            text.replace(text.find(word), std::string(word).size(), value);
        Skeleton skeleton = pose(text);
        EXPECT_EQ(skeleton.findIkConstraint("reach")->bendPositive, test.bend == "true");
        expectNear(placeOf(*skeleton.findBone("hand")), test.hand);
        expectNear(placeOf(*skeleton.findBone("lower")), test.elbow);
    }
    Skeleton head =
        pose(R"({"bones":[{"name":"root"},{"name":"eye","parent":"root","rotation":170,"length":1},
        {"name":"target","parent":"root","x":-10,"y":-10}],
        "ik":[{"name":"look","bones":["eye"],"target":"target","mix":0.5}]})");
    EXPECT_NEAR(directionOf(head.bones[1]), -162.5, 1e-6);  // half of the short way from 170 to 225
}

TEST(SkeletonPoseTest, BonesFollowAnotherOne) {
    // The offset x of 2 is measured along the leader's own axis, which points up and is stretched
    // threefold, hence (10, 6). The rotation is 90 - 10 = 80, the scale along x is the leader's 3,
    // and along y it is 1 plus the offset of 1.
    Skeleton skeleton =
        pose(R"({"bones":[{"name":"root"},{"name":"leader","parent":"root","x":10,"rotation":90,"scaleX":3},
        {"name":"a","parent":"root"},{"name":"below","parent":"a","x":1}],
        "transform":[{"name":"t","bones":["a"],"target":"leader","rotation":-10,"x":2,"scaleY":1,
                      "translateMix":0.5,"shearMix":0}]})");
    const Transform& world = skeleton.findBone("a")->world;
    expectNear({world.x0, world.y0}, {5, 3});  // half way to (10, 6)
    EXPECT_NEAR(directionOf(skeleton.bones[2]), 80, 1e-6);
    EXPECT_NEAR(std::hypot(world.a, world.b), 3, 1e-6);
    EXPECT_NEAR(std::hypot(world.c, world.d), 2, 1e-6);
    // The child has to be worked out again after its parent was moved by the constraint.
    expectNear(placeOf(skeleton.bones[3]), world.apply(Vec2{1, 0}));
}

TEST(SkeletonPoseTest, BonesLieAlongAPath) {
    // Straight from (0, 0) to (30, 0), then up to (30, 30).
    const std::string text =
        R"({"bones":[{"name":"root"},{"name":"a","parent":"root","length":10,"rotation":20},
        {"name":"b","parent":"a","x":10,"length":10},{"name":"c","parent":"b","x":10,"length":10}],
        "slots":[{"name":"way","bone":"root","attachment":"way"}],
        "skins":{"default":{"way":{"way":{"type":"path","lengths":[30,60],"constantSpeed":SPEED,"vertexCount":9,
            "vertices":[0,0,0,0,10,0, 20,0,30,0,30,10, 30,20,30,30,30,30]}}}},
        "path":[{"name":"p","bones":["a","b","c"],"target":"way","rotateMode":"MODE",PLACES}]})";
    struct Case {
        std::string speed, mode, places;
        Vec2 a, b, c;
        double turnOfC;
    };
    // Position 0.25 of the length of 60 is 15. Each next bone follows after the bone's length of
    // 10 plus the spacing of 5, at 30 and 45, which is the corner and then (30, 15). With fixed
    // spacing the length does not count: 20, 40 and 60. By percent, 0.5 is 30, which leads beyond
    // the end of the path.
    const Case cases[] = {
        {"true", "tangent", R"("position":0.25,"spacing":5)", {15, 0}, {30, 0}, {30, 15}, 90},
        {"false", "tangent", R"("position":0.25,"spacing":5)", {15, 0}, {30, 0}, {30, 15}, 90},
        {"true",
         "chain",
         R"("positionMode":"fixed","position":20,"spacingMode":"fixed","spacing":20)",
         {20, 0},
         {30, 10},
         {30, 30},
         90},
        {"true",
         "tangent",
         R"("position":1,"spacingMode":"percent","spacing":0.5)",
         {30, 30},
         {30, 60},
         {30, 90},
         90},  // straight on beyond the end
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.places + test.speed);
        std::string filled = text;
        const std::pair<const char*, std::string> values[] = {
            {"SPEED", test.speed}, {"MODE", test.mode}, {"PLACES", test.places}};
        for (const auto& [word, value] : values)
            filled.replace(filled.find(word), std::string(word).size(), value);
        Skeleton skeleton = pose(filled);
        expectNear(placeOf(skeleton.bones[1]), test.a, 0.1);
        expectNear(placeOf(skeleton.bones[2]), test.b, 0.1);
        expectNear(placeOf(skeleton.bones[3]), test.c, 0.1);
        EXPECT_NEAR(directionOf(skeleton.bones[3]), test.turnOfC, 0.1);
    }
    std::string stretched = text;
    // The second find looks at the text as the first replace left it, because C++17 evaluates the
    // object of a call before its arguments.
    stretched.replace(stretched.find("SPEED"), 5, "true").replace(stretched.find("MODE"), 4, "chainScale");
    stretched.replace(stretched.find("PLACES"), 6, R"("spacingMode":"fixed","spacing":15)");
    // The next bone sits 15 along the path, so the bone of length 10 is stretched by half to reach
    // it.
    expectNear(tipOf(pose(stretched).bones[1]), {15, 0}, 0.1);
}

TEST(SkeletonPoseTest, MeshesAreHeldByTheirBones) {
    // "plain" has bare coordinates relative to the slot's bone at x = 10. In "shared" each vertex
    // gives a number of bones and then bone, x, y and weight for each. Its second vertex is at 2
    // seen from the root and at 12 seen from b, half each, which makes 7.
    Skeleton skeleton = pose(R"({"bones":[{"name":"root"},{"name":"b","parent":"root","x":10}],
        "slots":[{"name":"s","bone":"b","attachment":"plain"}],
        "skins":{"default":{"s":{
            "plain":{"type":"mesh","uvs":[0,0,1,0,1,1],"triangles":[0,1,2],"vertices":[0,0,4,0,4,4]},
            "shared":{"type":"mesh","uvs":[0,0,1,0,1,1],"triangles":[0,1,2],
                      "vertices":[1,0,1,1,1, 2,0,2,0,0.5,1,2,0,0.5, 1,1,3,3,1]}}}}})");
    const Slot& slot = skeleton.slots[0];
    EXPECT_EQ(skeleton.worldVertices(slot), (std::vector<Vec2>{{10, 0}, {14, 0}, {14, 4}}));
    skeleton.setAttachment("s", "shared");
    EXPECT_EQ(skeleton.worldVertices(slot), (std::vector<Vec2>{{1, 1}, {7, 0}, {13, 3}}));
    // Bounds hold two corners, not a corner and a size: 13 is the right edge, and the width is 12.
    EXPECT_EQ(skeleton.getBounds(), (Bounds{1, 0, 13, 3}));
    skeleton.setAttachment("s", "");
    // With nothing shown there are no bounds at all, rather than empty ones at the origin.
    EXPECT_FALSE(skeleton.getBounds());
}

TEST(SkeletonPoseTest, BoundingBoxesTellWhatAPointHits) {
    Skeleton skeleton = pose(R"({"bones":[{"name":"root"},{"name":"b","parent":"root","x":10}],
        "slots":[{"name":"low","bone":"root","attachment":"box"},{"name":"high","bone":"b","attachment":"box"}],
        "skins":{"default":{
            "low":{"box":{"type":"boundingbox","vertexCount":4,"vertices":[0,0,8,0,8,8,0,8]}},
            "high":{"box":{"type":"boundingbox","vertexCount":4,"vertices":[0,0,8,0,8,8,0,8]}}}}})");
    // The two squares cover x from 0 to 8 and from 10 to 18, which leaves a gap around 9 inside
    // the common bounds.
    SkeletonBounds hits(skeleton);
    EXPECT_EQ(hits.bounds(), (Bounds{0, 0, 18, 8}));
    EXPECT_EQ(hits.containsPoint({12, 4})->slot->data->name, "high");
    // Lying inside the common bounds is not enough; the point has to be in one of the shapes. The
    // upright segment at x = 9 below misses for the same reason.
    EXPECT_FALSE(hits.containsPoint({9, 4}));
    EXPECT_EQ(hits.intersectsSegment({9, 4}, {30, 4})->slot->data->name, "high");
    EXPECT_FALSE(hits.intersectsSegment({9, -4}, {9, 30}));
    skeleton.setAttachment("high", "");
    // The hit areas are those of the last update, so a change of attachment shows only after
    // another one.
    hits.update(skeleton);
    EXPECT_FALSE(hits.containsPoint({12, 4}));
}

TEST(SkeletonPoseTest, SkinsReplaceOneAnother) {
    Skeleton skeleton = pose(R"({"bones":[{"name":"root"}],
        "slots":[{"name":"hat","bone":"root","attachment":"hat"},{"name":"shoe","bone":"root","attachment":"shoe"}],
        "skins":{"default":{"shoe":{"shoe":{"name":"bare"}}},
                 "red":{"hat":{"hat":{"name":"red hat"}}},"blue":{"hat":{"hat":{"name":"blue hat"}}}}})");
    const auto shown = [&](int slot) {
        const Attachment* attachment = skeleton.slots[slot].attachment;
        return attachment ? attachment->name : "";
    };
    // The slot asks for "hat", but without a skin only the default one is searched, and that has
    // only a shoe.
    EXPECT_EQ(shown(0), "");
    skeleton.setSkin("red");
    EXPECT_EQ(shown(0), "red hat");
    // What the red skin lacks is still taken from the default skin.
    EXPECT_EQ(shown(1), "bare");
    skeleton.setSkin("blue");
    EXPECT_EQ(shown(0), "blue hat");
    // Taking the skin away does not undress the skeleton: the attachment shown last stays. Passing
    // a null skin below behaves the same.
    skeleton.setSkin("");
    EXPECT_EQ(shown(0), "blue hat");
    EXPECT_THROW(skeleton.setSkin("green"), ProgramError);
    // This skin is made at run time and is not in the skeleton data, so it is handed over by
    // address instead of by name.
    Skin own = *skeleton.data().findSkin("red");
    own.slots[0]["hat"]->name = "own hat";
    skeleton.setSkinByReference(&own);
    EXPECT_EQ(shown(0), "own hat");
    skeleton.setSkinByReference(nullptr);
    EXPECT_EQ(shown(0), "own hat");
    // An attachment must exist for its own slot; that another slot has a "shoe" does not help.
    EXPECT_THROW(skeleton.setAttachment("hat", "shoe"), ProgramError);
    // An unknown slot is an error even when the empty name only asks to clear it.
    EXPECT_THROW(skeleton.setAttachment("belt", ""), ProgramError);
}

}  // namespace

}  // namespace ruxi
