/*
 * Checks how a skeleton's JSON becomes SkeletonData: which error a senseless document raises, how
 * one decoded document is read at two scales, and how a loader can refuse an attachment. The error
 * cases go in as text and are matched by a piece of the message. The scale test decodes once,
 * reads the same Json with two readers, then carries the larger result on into a Skeleton and its
 * timelines, so that setup values and keyed values are checked together.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "skeleton/animation/animation.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton.h"

namespace ruxi {

namespace {

// Makes a new reader for each call, so the scale of one reading cannot carry over to the next.
std::shared_ptr<SkeletonData> read(const std::string& text, double scale = 1) {
    SkeletonJson reader;
    reader.scale = scale;
    return reader.readSkeletonData(text);
}

// A document with one bone, one slot and what is added.
std::string with(const std::string& more) {
    // The fixed part ends in a comma, so what is added must hold at least one member and must not
    // end in a comma itself.
    return std::string(R"({"bones":[{"name":"root"}],"slots":[{"name":"s","bone":"root"}],)") + more + "}";
}

TEST(SkeletonReadingTest, WhatMakesNoSenseIsNamed) {
    // Each pair is a document and a piece of the message it must raise. In the last two the
    // numbers matter. Three vertices have the indices 0 to 2, so the triangle [0,1,3] names one
    // too many. One uv pair with five vertex numbers is a weighted mesh: 1 is the count of bones
    // and 5 the index of a bone, while the document has just bone 0.
    const std::pair<std::string, std::string> cases[] = {
        {"[", "Invalid JSON: ["},
        {"7", "bones"},
        {R"({"bones":[{"name":"a","parent":"b"}]})", "Parent bone not found: b"},
        {R"({"bones":[{"name":"a"}],"slots":[{"name":"s","bone":"b"}]})", "Slot bone not found: b"},
        {with(R"("ik":[{"name":"i","bones":["x"],"target":"root"}])"), "IK bone not found: x"},
        {with(R"("ik":[{"name":"i","bones":["root"],"target":"x"}])"), "Target bone not found: x"},
        {with(R"("transform":[{"name":"i","bones":["x"],"target":"root"}])"),
         "Transform constraint bone not found: x"},
        {with(R"("transform":[{"name":"i","bones":["root"],"target":"x"}])"),
         "Transform constraint target bone not found: x"},
        {with(R"("path":[{"name":"i","bones":["x"],"target":"s"}])"), "Path constraint bone not found: x"},
        {with(R"("path":[{"name":"i","bones":["root"],"target":"x"}])"), "Path target slot not found: x"},
        {with(R"("skins":{"default":{"s":{"a":{"type":"wheel"}}}})"), "Unknown attachment type: wheel (a)"},
        {with(R"("skins":{"default":{"s":{"a":{"type":"linkedmesh","skin":"x","parent":"m"}}}})"),
         "Skin not found: x"},
        {with(R"("skins":{"default":{"s":{"a":{"type":"linkedmesh","parent":"m"}}}})"),
         "Parent mesh not found: m"},
        {with(R"("animations":{"w":{"slots":{"s":{"size":[]}}}})"),
         "Invalid frame type for a slot: size (s)"},
        {with(R"("animations":{"w":{"bones":{"x":{}}}})"), "Bone not found: x"},
        {with(R"("animations":{"w":{"bones":{"root":{"size":[]}}}})"),
         "Invalid timeline type for a bone: size (root)"},
        {with(R"("animations":{"w":{"paths":{"x":{}}}})"), "Path constraint not found: x"},
        {with(R"("animations":{"w":{"deform":{"x":{}}}})"), "Skin not found: x"},
        {with(R"("skins":{"default":{}},"animations":{"w":{"deform":{"default":{"s":{"x":[]}}}}})"),
         "Deform attachment not found: x"},
        {with(R"("animations":{"w":{"draworder":[{"offsets":[{"slot":"x","offset":1}]}]}})"),
         "Slot not found: x"},
        {with(R"("animations":{"w":{"events":[{"name":"x"}]}})"), "Event not found: x"},
        {with(
             R"("skins":{"default":{"s":{"a":{"type":"mesh","uvs":[0,0,1,0,1,1],"vertices":[0,0,1,0,1,1],"triangles":[0,1,3]}}}})"),
         "names no vertex: a"},
        {with(
             R"("skins":{"default":{"s":{"a":{"type":"mesh","uvs":[0,0],"vertices":[1,5,0,0,1],"triangles":[]}}}})"),
         "names no bone: a"},
    };
    for (const auto& [text, message] : cases) {
        SCOPED_TRACE(text);
        try {
            read(text);
            // Reached only if nothing was thrown. This failure does not end the test, so the
            // remaining cases still run.
            ADD_FAILURE() << "was read";
        } catch (const ProgramError& error) {
            EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
        }
    }
}

TEST(SkeletonReadingTest, OneDocumentServesEveryScale) {
    const Json document = *decodeJson(R"({"cacheKey":"mine",
        "skeleton":{"width":100,"config":"a;b=1"},
        "bones":[{"name":"root"},{"name":"arm","parent":"root","x":10,"rotation":30,"length":5}],
        "slots":[{"name":"s","bone":"arm","attachment":"hand"}],
        "skins":{"default":{"s":{"hand":{"x":2,"width":20,"height":30}}}},
        "animations":{"w":{"bones":{"arm":{"translate":[{"x":4}],"scale":[{"time":2,"x":3}]}}}}})")
                               .value;
    // A full copy to compare with after both readings: a reader that changed the document would
    // spoil it for the next one.
    const Json before = document;
    SkeletonJson small, large;
    large.scale = 2;
    const auto one = small.readSkeletonData(document), two = large.readSkeletonData(document);
    EXPECT_EQ(document, before);
    EXPECT_EQ(one->config, "a;b=1");
    EXPECT_EQ(two->width, 100);
    // Places and lengths are scaled: x goes from 10 to 20 and length from 5 to 10. The rotation of
    // 30 is an angle and stays, as does the width of 100 in the skeleton's header.
    EXPECT_EQ(two->bones[1].setup.x, 2 * one->bones[1].setup.x);
    EXPECT_EQ(two->bones[1].setup.rotation, 30);
    EXPECT_EQ(two->bones[1].length, 10);
    const auto& hand = dynamic_cast<const RegionAttachment&>(*two->skins[0].getAttachment(0, "hand"));
    // The document gives no scaleX. It becomes 1 and is not doubled, unlike x, width and height.
    EXPECT_EQ((std::array{hand.x, hand.width, hand.height, hand.scaleX}), (std::array{4.0, 40.0, 60.0, 1.0}));

    Skeleton skeleton(two);
    const Animation& walk = *two->findAnimation("w");
    EXPECT_EQ(walk.duration, 2);
    // Time 2 is the scale key itself and lies after the single translate key at 0, whose value
    // holds from there on.
    for (const auto& timeline : walk.timelines) timeline->apply(skeleton, 2, {});
    // The setup x of 10 and the keyed x of 4 are both doubled, then added.
    EXPECT_EQ(skeleton.bones[1].pose.x, 20 + 8);
    EXPECT_EQ(skeleton.bones[1].pose.scaleX, 3);
    // The scale key names no y, which counts as 1 and not as 0.
    EXPECT_EQ(skeleton.bones[1].pose.scaleY, 1);
}

TEST(SkeletonReadingTest, ALoaderMayLeaveAttachmentsOut) {
    struct Picky : AttachmentLoader {
        std::shared_ptr<RegionAttachment> newRegionAttachment(const Skin& skin, const std::string& name,
                                                              const std::string& path) override {
            // Null makes the reader leave this attachment out and go on with the next one; a and c
            // take the usual way.
            return name == "b" ? nullptr : AttachmentLoader::newRegionAttachment(skin, name, path);
        }
    };
    const auto data =
        SkeletonJson(std::make_shared<Picky>())
            .readSkeletonData(with(R"("skins":{"default":{"s":{"a":{},"b":{},"c":{"path":"p"}}}})"));
    EXPECT_TRUE(data->skins[0].getAttachment(0, "a"));
    EXPECT_FALSE(data->skins[0].getAttachment(0, "b"));
    EXPECT_EQ(dynamic_cast<const RegionAttachment&>(*data->skins[0].getAttachment(0, "c")).path, "p");
}

}  // namespace

}  // namespace ruxi
