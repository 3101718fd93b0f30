/*
 * Checks how a character is mixed from parts of several exported skeletons, how long the result
 * can be loaded, and which drawing rules bones.json gives its parts. SpineTree exchanges bones
 * together with their slots, skins and animations; Combination picks the source files by a key
 * such as body@1,eye,mouth and registers the mixed document under a path. loadSkeletonData then
 * reads that path and shares the data per scale while somebody holds it. The fixture writes small
 * characters whose numbers and picture names show which file a value came from.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/error.h"
#include "engine/files_fixture.h"
#include "lib/config/app.h"
#include "skeleton/variants/combination.h"
#include "skeleton/variants/spine_tree.h"
#include "test_run.h"

namespace ruxi {

namespace {

// The text must be valid JSON, since the decoded value is taken without a check.
Json json(const std::string& text) {
    return *decodeJson(text).value;
}

// The names of bones or slots, in order.
std::string names(const Json& document, const char* list) {
    std::string all;
    // A space follows each name, the last one too, so the expected strings end in a space.
    for (const Json& each : document[list]) all += each["name"].get<std::string>() + " ";
    return all;
}
// A missing x or y counts as 0, as it does for a bone at its parent's origin. An unknown bone
// gives a place that no test expects, so that it cannot pass for the origin.
Vec2 place(const Json& document, const std::string& bone) {
    for (const Json& each : document["bones"])
        if (each["name"] == bone) return {each.value("x", 0.0), each.value("y", 0.0)};
    return {-999, -999};
}

class RoleTest : public FilesTest {
  protected:
    // A body that carries an eye with a lid and a mouth, and a leg beside it.
    static Json character(const std::string& look, double body, double eye) {
        // The look goes into the attachment's name but not into that of the slot or bone. Parts of
        // two characters therefore match by name, while the picture tells its source: look 1 puts
        // eye1 into the slot eye.
        const auto slot = [&](const std::string& name) {
            return Json{{"name", name}, {"bone", name}, {"attachment", name + look}};
        };
        const auto skin = [&](const std::string& name) { return Json{{name + look, {{"width", 10}}}}; };
        // The two numbers return as places, lengths and angles. With body 10 and eye 100 the leg
        // is at x 15, the eye at y 100 and the mouth at y -100. The mouth stands before the eye
        // among the bones and the lid is the first slot, so a change of order shows in the
        // results.
        return {{"skeleton", {{"config", "c" + look}}},
                {"bones",
                 {{{"name", "root"}},
                  {{"name", "leg"}, {"parent", "root"}, {"x", body + 5}},
                  {{"name", "body"}, {"parent", "root"}, {"x", body}, {"length", body}},
                  {{"name", "mouth"}, {"parent", "body"}, {"y", -eye}},
                  {{"name", "eye"}, {"parent", "body"}, {"y", eye}, {"length", eye}},
                  {{"name", "lid"}, {"parent", "eye"}, {"y", 1}}}},
                {"slots", {slot("lid"), slot("leg"), slot("body"), slot("eye"), slot("mouth")}},
                {"skins",
                 {{"default",
                   {{"lid", skin("lid")},
                    {"leg", skin("leg")},
                    {"body", skin("body")},
                    {"eye", skin("eye")},
                    {"mouth", skin("mouth")}}}}},
                {"events", {{"e", Json::object()}}},
                {"animations",
                 {{"wink",
                   {{"bones",
                     {{"eye", {{"rotate", {{{"angle", eye}}}}}}, {"leg", {{"rotate", {{{"angle", eye}}}}}}}},
                    {"events", {{{"name", "e"}}}}}}}}};
    }

    void write(const std::string& name, const Json& document) {
        const std::filesystem::path file = root / "resource/assets/spine/shape/bug/export" / name;
        std::filesystem::create_directories(file.parent_path());
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete when the method returns. An existing file of that name is replaced.
        std::ofstream(file) << encodeJson(document);
    }

    // Sets up two characters and their list of variants. The list names eye@2 although no
    // skeleton-2.json is written here; tests that need that file write it themselves.
    void writeRole() {
        write("skeleton.json", character("", 10, 100));
        write("skeleton-1.json", character("1", 20, 200));
        write("bones.json", json(R"({
            "bones":[["body","body@1"],["eye","eye@1","eye@2"],["mouth"]],
            "dict":{"body":["body"],"eye":["eye"],"mouth":["mouth"]},
            "config":{"body":{"core":"1","subcore":"1","drawScale":"2"},"eye":{},"mouth":{"draw":"0"}}})"));
    }
};

TEST_F(RoleTest, ACarriedPartIsExchangedWithAllBelowIt) {
    SpineTree tree(character("", 10, 100));
    const SpineTree other(character("1", 20, 200));
    // The eye brings its lid along, since the lid hangs below it.
    tree.replaceBoneStructure(other.getSubSpineTree("eye"));
    const Json merged = tree.toSkeletonJson();
    EXPECT_EQ(names(merged, "bones"), "root leg body eye lid mouth ");
    // The lid had been the first slot; what replaces it follows the bones.
    EXPECT_EQ(names(merged, "slots"), "eye lid leg body mouth ");
    // The new eye takes the old one's place at y 100, not its own 200, but keeps its own length of
    // 200.
    EXPECT_EQ(place(merged, "eye"), (Vec2{0, 100}));
    EXPECT_EQ(merged["bones"][3]["length"], 200);
    EXPECT_EQ(merged["skins"]["default"]["eye"], json(R"({"eye1":{"width":10}})"));
    EXPECT_EQ(merged["skins"]["default"]["body"], json(R"({"body":{"width":10}})"));
    EXPECT_EQ(merged["skeleton"]["config"], "c");
    // Animations follow the bones: the eye turns by 200 as in the other character, the leg still
    // by 100. The events of the animation are gone, as are those of the document.
    EXPECT_EQ(
        merged["animations"],
        json(R"({"wink":{"bones":{"eye":{"rotate":[{"angle":200}]},"leg":{"rotate":[{"angle":100}]}}}})"));
    EXPECT_FALSE(merged.contains("events"));
    EXPECT_FALSE(merged["bones"][0].contains("parent"));
}

TEST_F(RoleTest, ACarrierIsExchangedAloneAndPlacesWhatItCarries) {
    writeRole();
    // Just the body comes from skeleton-1.json. Eye and mouth have no suffix and stay those of
    // skeleton.json, though they hang on the new body.
    const SkeletonFile file = Combination("assets/spine/shape/bug")
                                  .createCombinedJsonFile(CombinationKey{"body@1", "eye", "mouth"});
    const Json& merged = *file.document;
    EXPECT_EQ(names(merged, "bones"), "root leg body mouth eye lid ");
    EXPECT_EQ(names(merged, "slots"), "lid leg body eye mouth ");
    EXPECT_EQ(merged["slots"][2]["attachment"], "body1");
    EXPECT_EQ(merged["slots"][3]["attachment"], "eye");
    EXPECT_EQ(place(merged, "body"), (Vec2{10, 0}));  // where the old one was
    EXPECT_EQ(place(merged, "leg"), (Vec2{15, 0}));   // as far from it as in the other character
    EXPECT_EQ(place(merged, "eye"), (Vec2{0, 200}));  // where the new one has it
    EXPECT_EQ(place(merged, "lid"), (Vec2{0, 1}));
}

TEST_F(RoleTest, AMixtureLivesAsLongAsItsHandleOrItsData) {
    writeRole();
    const Combination bug("assets/spine/shape/bug");
    // The default combination needs no mixing, so its path is that of the exported file itself.
    EXPECT_EQ(bug.createCombinedJsonFile(bug.defaultCombination()).path,
              "assets/spine/shape/bug/export/skeleton.json");

    std::optional<SkeletonFile> file = bug.createCombinedJsonFile(CombinationKey{"body", "eye@1", "mouth"});
    const std::string path = file->path;
    // Even an equal key gets a path of its own with each call, so two mixtures never share one
    // lifetime.
    EXPECT_NE(path, bug.createCombinedJsonFile(CombinationKey{"body", "eye@1", "mouth"}).path);
    std::shared_ptr<const SkeletonData> data = loadSkeletonData(path);
    EXPECT_EQ(data->slots[0].attachmentName, "eye1");
    // The same path and scale give the same object while data holds it.
    EXPECT_EQ(loadSkeletonData(path), data);
    // From here on only data keeps the mixture loadable.
    file.reset();
    EXPECT_EQ(loadSkeletonData(path, 2)->bones[3].setup.y, 200);  // read anew from what the data holds
    data.reset();
    // Neither handle nor data is left, and no file of that path lies on the disk to be read
    // instead.
    EXPECT_THROW(loadSkeletonData(path), ProgramError);
}

TEST_F(RoleTest, MixturesThatAreMadeTogetherShareTheirFirstParts) {
    writeRole();
    write("skeleton-2.json", character("2", 30, 300));
    const Combination bug("assets/spine/shape/bug");
    const CombinationKey body{"body@1", "eye", "mouth"}, first{"body@1", "eye@1", "mouth"},
        second{"body@1", "eye@2", "mouth"};
    CombinationCache made;
    // The cache receives what was made on the way: first and second both start from body@1, so
    // that mixture is made once and kept, though nobody asked for it. The default combination is
    // not entered. This gives three entries, not four.
    bug.generateAll({first, bug.defaultCombination(), second}, made);
    ASSERT_EQ(made.size(), 3u);
    for (const CombinationKey& key : {body, first, second})
        EXPECT_EQ(*made.at(key).document, *bug.createCombinedJsonFile(key).document);
    // An equal path proves that the kept mixture was returned, since a new one would have a path
    // of its own.
    EXPECT_EQ(bug.generate(second, made).path, made.at(second).path);
}

TEST_F(RoleTest, AFileIsReadAgainOnceNobodyHoldsItOrWhenItsPathIsCleared) {
    writeRole();
    const std::string path = "assets/spine/shape/bug/export/skeleton.json";
    const auto first = loadSkeletonData(path), large = loadSkeletonData(path, 3);
    // The file changes while both scales are held, so the next reading must still give the old
    // data.
    write("skeleton.json", character("new", 1, 1));
    EXPECT_EQ(loadSkeletonData(path), first);
    // One call clears the path for both scales. The old data is still held by first and large, so
    // the new reading comes from the clearing and not from a release.
    clearSkeletonDataCache(path);
    EXPECT_EQ(loadSkeletonData(path)->slots[0].attachmentName, "lidnew");
    EXPECT_EQ(loadSkeletonData(path, 3)->slots[0].attachmentName, "lidnew");
}

TEST_F(RoleTest, WhatCannotBeHadStaysAsItIs) {
    expectUnhandledErrors();
    writeRole();
    const Combination bug("assets/spine/shape/bug");
    Json lacking = character("2", 30, 300);
    // Index 4 is the eye. Its slot and its lid remain, so this character names an eye that has no
    // bone.
    lacking["bones"].erase(4);
    write("skeleton-2.json", lacking);
    // Three ways to fail: a file without the bone, a variant with no file, and a name that is no
    // listed part. The plain eye stays each time, while body@1 is still exchanged.
    for (const char* eye : {"eye@2", "eye@7", "../../eye@1"}) {
        SCOPED_TRACE(eye);
        const SkeletonFile file = bug.createCombinedJsonFile(CombinationKey{"body@1", eye, "mouth"});
        EXPECT_EQ((*file.document)["slots"][3]["attachment"], "eye");
        EXPECT_EQ((*file.document)["slots"][2]["attachment"], "body1");
    }
    // The eye has several variants, so only its type is certain; the mouth has one, so its name
    // is.
    for (int i = 0; i < 20; ++i) {
        const CombinationKey key = bug.randomCombinationKey();
        ASSERT_EQ(key.size(), 3u);
        EXPECT_EQ(variantType(key[1]), "eye");
        EXPECT_EQ(key[2], "mouth");
    }
    EXPECT_EQ(getCombinationKey({"a@1", "b", "c@2"}), "a@1,b,c@2");
    EXPECT_THROW(Combination("assets/spine/shape/nobody"), ProgramError);
}

TEST_F(RoleTest, RulesOfDrawing) {
    write("bones.json", json(R"({
        "bones":[["head@1","head@2"],["arm","arm@1","arm@2"],["leg"],["hat"]],
        "dict":{"head":["head"],"arm":["arm-a","arm-b","arm_c","arm-d","arm-e"],"leg":["leg"],"hat":["hat"]},
        "config":{"head":{"core":"1","drawScale":2},"arm":{"draw":0,"drawScale":"1.2"},"arm-b":{"drawScale":"3"},
                  "leg":{"draw":"0","drawOrder":"1.5","pass":"1","subcore":"1"}}})"));
    const auto data = loadBonesData("assets/spine/shape/bug/export/bones.json");
    const BonesConfig role(data);
    struct Case {
        const char* bone;
        double order, phoneScale, tabletScale;
        bool isDrawn;
    };
    // Order starts from the place of the part in bones, counted from 1, so hat gets 4; leg names
    // its own 1.5 and an unknown bone gets 999. Within arm the steps grow by a tenth: 2, 2.1, 2.3
    // and, for the fifth bone, 3. A tablet takes three quarters of the phone's scale but not less
    // than 1: 3 gives 2.25, while 1.2 gives 0.9 and so 1. The arm-b entry goes before that of arm,
    // and leg-left follows leg.
    const Case cases[] = {
        {"head", 1, 2, 1.5, true},      {"arm-a", 2, 1.2, 1, true}, {"arm-b", 2.1, 3, 2.25, true},
        {"arm_c", 2.3, 1.2, 1, true},   {"arm-e", 3, 1.2, 1, true}, {"leg", 1.5, 1, 1, false},
        {"leg-left", 1.5, 1, 1, false}, {"tail", 999, 1, 1, false}, {"hat", 4, 1, 1, false},
    };
    // The flag belongs to the whole application, so it is put back after the loop for the tests
    // that follow.
    const bool wasTablet = app().pf.isTablet;
    for (const Case& test : cases) {
        SCOPED_TRACE(test.bone);
        EXPECT_NEAR(role.getDrawOrder(test.bone), test.order, 1e-9);
        EXPECT_EQ(role.checkRecordDraw(test.bone), test.isDrawn);
        app().pf.isTablet = false;
        EXPECT_DOUBLE_EQ(role.getDrawScale(test.bone), test.phoneScale);
        app().pf.isTablet = true;
        EXPECT_DOUBLE_EQ(role.getDrawScale(test.bone), test.tabletScale);
    }
    app().pf.isTablet = wasTablet;
    EXPECT_EQ(role.getAnchorBoneName(), "head");
    EXPECT_TRUE(role.checkRendering("leg_1") && role.checkSubcore("leg_1"));
    // The list begins with head@1, so plain head differs from it, and head is the core part. The
    // subcore part, leg, is not touched.
    EXPECT_TRUE(BonesConfig(data, "head").isCoreChanged());
    EXPECT_FALSE(BonesConfig(data, "head").isSubCoreChanged());

    std::string files;
    for (const WholeCharacter& each : getAllCharacters(*data))
        files += each.suffix + " " + each.psdName + ";";
    // Each suffix appears once, though head@1 and arm@1 share one. The plain character has an
    // empty suffix, hence the leading space.
    EXPECT_EQ(files, " origin.psd;-1 1.psd;-2 2.psd;");
}

}  // namespace

}  // namespace ruxi
