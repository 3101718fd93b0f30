/*
 * Checks how an export table is compiled into a layout document. The fixture writes one picture
 * kit and one base table, and compile() puts a test's records into a second table that builds on
 * the base. A test then reads the resulting JSON or the text of the exception.
 */
#include "exports.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "picture.h"

using nlohmann::json;

namespace content {
namespace {

struct Exports : testing::Test {
    const std::filesystem::path root = testing::TempDir() + "exports-content";

    Exports() {
        writeFile(root / "other/kit.svg",
                  "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 99 99'><g id='bat'>"
                  "<rect id='bat.box' class='box' x='0' y='0' width='80' height='20'/></g></svg>");
        // "needs" names what the finished table must contain, here the sprite "left" in the group
        // "bats". A table that leaves the group empty is refused for it.
        writeFile(root / "exports/_base.json",
                  R"({"kit": "kit", "needs": ["bats/left"], "children": [{"group": "bats"}],
            "styles": {"bat": {"picture": "bat", "body": {"type": "dynamic", "bounce": 0.5}}}})");
    }
    // The text goes between the brackets of a list as it is, so it may hold several records with
    // commas between them, or be empty.
    std::string compile(const std::string& bats) {
        writeFile(root / "exports/table.json", R"({"use": "_base.json", "fill": {"bats": [)" + bats + "]}}");
        return compileExport(root / "exports/table.json", root);
    }
};

TEST_F(Exports, ATableFillsItsBaseAndAJointGetsItsAnchor) {
    const json bats = json::parse(compile(R"(
        {"sprite": "left", "like": "bat", "at": [100, 50], "body": {"density": 3}},
        {"pivot": "hinge", "b": "left", "at": [70, 50], "rotationLimit": [-50, 0]})"))["layout"][0]
                                                                                      ["children"][0]
                                                                                      ["children"];
    const json& fixture = bats[0]["physic_properties"]["fixtures"][0];
    EXPECT_EQ(bats[0]["res_path"], "res://kit/bat.png");
    // Half of the picture's 80. The bounce comes from the style and the density from the record,
    // so the two bodies are merged and neither replaces the other.
    EXPECT_EQ(fixture["box"]["halfWidth"], 40);
    EXPECT_EQ(fixture["bounce"], 0.5);
    EXPECT_EQ(fixture["density"], 3);
    // One pivot record yields two entries: an object at the pivot's place and the joint that ties
    // it to "left".
    EXPECT_EQ(bats[2]["a"], bats[1]["name"]);
    EXPECT_EQ(bats[1]["x"], 70);
    // The anchor counts from the middle of "left": 70 - 100 = -30 and 50 - 50 = 0.
    EXPECT_EQ(bats[2]["anchor_b"], json({-30, 0}));
    EXPECT_EQ(bats[2]["rotationLimit"], json({-50, 0}));
}

TEST_F(Exports, FaultsNameFileAndRecord) {
    const std::pair<const char*, const char*> cases[] = {
        {"", R"(table.json: it lacks "bats/left")"},
        {R"({"sprite": "left"})", R"("left": there is no picture "kit/left")"},
        {R"({"weld": "glue", "b": "nobody"})", R"("glue": no object "nobody")"},
        {R"({"track": "rail", "along": "M0 0 h5"})", R"("rail": the path)"},
    };
    for (const auto& [bats, reason] : cases) {
        try {
            compile(bats);
            // Reached only when nothing was thrown; without it a fault that goes unnoticed would
            // pass.
            ADD_FAILURE() << reason;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
}

}  // namespace
}  // namespace content
