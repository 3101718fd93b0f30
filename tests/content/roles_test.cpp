/*
 * Checks roles, the characters whose parts can be exchanged. The fixture writes a role description
 * and two figures, runs the role stage and reads back pictures, stroke recordings and skeletons,
 * partly with the program's own readers. Later tests change one source and run again, to see what
 * is redone, what stays and what is refused. The last test stands apart and covers the reading of
 * SVG paths and transforms.
 */
#include "roles.h"

#include <gtest/gtest.h>

#include <cmath>
#include <nlohmann/json.hpp>
#include <sstream>

#include "build.h"
#include "engine/files/folders.h"
#include "outline.h"
#include "picture.h"
#include "skeleton/variants/combination.h"
#include "strokes/records/drawing_info.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {
namespace {

// The trunk is the core and carries the eyes. One part may have several bones, as the eye does,
// and the order from back to front has to name each bone once.
const char* const kRole = R"({ "parts": [
    { "type": "trunk", "bones": ["trunk"], "core": true, "carries": true, "zoom": 1 },
    { "type": "eye", "bones": ["eye-left", "eye-right"], "on": "trunk", "zoom": 2.7 },
    { "type": "hand", "bones": ["hand"], "zoom": 1.6 } ],
  "back_to_front": ["hand", "trunk", "eye-left", "eye-right"] })";

// A box 1000 high with two eyes and a hand beside it, all `shift` lower in it.
std::string figure(int shift) {
    // The shift moves the eyes and the hand but not the trunk, so two figures with different
    // shifts have the same trunk with its parts in other places.
    const auto oval = [&](const char* bone, int x, int y) {
        return "<g id='" + std::string(bone) + "'><g class='step'><circle class='fill blue' cx='" +
               std::to_string(x) + "' cy='" + std::to_string(y + shift) + "' r='40'/></g></g>";
    };
    // The first path gives the filled area. The two groups after it are separate steps: one line
    // runs along the top and down the right side, the other down the left side and along the
    // bottom.
    return "<g id='trunk'><path class='fill red' d='M100 100h600v1000h-600z'/>"
           "<g class='step'><path d='M100 100h600v1000'/></g><g class='step'><path "
           "d='M100 100v1000h600'/></g></g>" +
           oval("eye-left", 250, 300) + oval("eye-right", 550, 300) + oval("hand", 800, 600);
}

// A content folder with one role. There are no brush tips: the program draws with soft discs then.
class Roles : public testing::Test {
  protected:
    Roles() {
        write("house.css",
              ".red { fill: #FF0000 } .blue { fill: #0000FF } .ink { fill: #4A2F3A } .box { fill: none }");
        write("roles/pet/role.json", kRole);
        // The number of the file decides the names: parts of figure 0 carry none, parts of figure
        // 1 end in "@1".
        draw(0, figure(0));
        draw(1, figure(100));
    }

    void write(const std::string& path, const std::string& text) { writeFile(root / "content" / path, text); }
    void draw(int number, const std::string& body) {
        write("roles/pet/" + std::to_string(number) + ".svg",
              "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 1120 1200'>" + body + "</svg>");
    }
    // What the run reports; empty when all is well.
    std::string run() {
        std::ostringstream out;
        compile({.source = root / "content", .target = target}, out, roleStage);
        return out.str();
    }
    fs::path file(const std::string& name) const { return target / "assets/spine/shape/pet" / name; }
    json readJson(const std::string& name) { return json::parse(readFile(file(name))); }

    const fs::path root = testing::TempDir();
    const fs::path target = root / "resources";
};

TEST_F(Roles, PicturesShowTheirRecordings) {
    ASSERT_EQ(run(), "");
    const ruxi::PartRecording recording =
        ruxi::readPartRecording(ruxi::Json::parse(readFile(file("record_data/trunk@1.json"))));
    EXPECT_EQ(recording.outline.size(), 2u);  // steps
    ASSERT_EQ(recording.color.size(), 1u);
    EXPECT_EQ(recording.outline[0][0].brush.name, "brush_test04");
    EXPECT_EQ(recording.color[0][0].brush.color, (ruxi::Colour{1, 0, 0, 1}));
    const Picture picture = readPicture(file("record_images/trunk@1.png"));
    // The picture is 16 larger than the bounds each way, 8 on every side, as its middle is the
    // origin of the recorded points.
    EXPECT_EQ(picture.width(), recording.bounds.width() + 16);
    EXPECT_EQ(picture.height(), recording.bounds.height() + 16);
    EXPECT_EQ(recording.bounds.xMin, -recording.bounds.xMax);

    // Ink where the first line goes, colour inside, nothing outside.
    const auto place = recording.outline[0][0].points[100];
    // Recorded points count from the middle of the picture, so half its size is added to get a row
    // and a column.
    const uint32_t ink = picture.row(place.y + picture.height() / 2)[place.x + picture.width() / 2];
    // Shifting by 16 leaves the red part of the pixel. The brush is soft, so the ink is met within
    // 8 and not exactly.
    EXPECT_NEAR(int(ink >> 16 & 255), 0x4A, 8);
    int red = 0, seen = 0;
    // Samples every tenth pixel and keeps 100 away from the edges, where the outline runs. The
    // samples are counted along, so the share demanded below does not depend on the size of the
    // picture.
    for (int y = 100; y < picture.height() - 100; y += 10)
        for (int x = 100; x < picture.width() - 100; x += 10, ++seen) red += picture.row(y)[x] >= 0xC0C00000u;
    EXPECT_GT(red, seen * 8 / 10);
    EXPECT_EQ(picture.alpha(0, 0), 0);
}

TEST_F(Roles, TheProgramExchangesTheirParts) {
    ASSERT_EQ(run(), "");
    // Lists for each part the names of its variants, one per figure, in the order of the role
    // description. The bones of the eye do not appear here.
    EXPECT_EQ(readJson("export/bones.json")["bones"],
              json::parse(R"([["trunk", "trunk@1"], ["eye", "eye@1"], ["hand", "hand@1"]])"));
    EXPECT_TRUE(readJson("export/skeleton-1.json")["skins"]["default"]["eye-left"].contains("eye-left@1"));

    // Eyes of the first figure on the trunk of the second sit where that one has its own.
    ASSERT_TRUE(ruxi::setBaseFolders(root / "home", target));
    const ruxi::Combination pet("assets/spine/shape/pet");
    const ruxi::SkeletonFile merged =
        pet.createCombinedJsonFile(ruxi::CombinationKey{"trunk@1", "eye", "hand@1"});
    ASSERT_TRUE(merged.document);
    const ruxi::Json& document = *merged.document;
    std::vector<std::string> attachments;
    for (const auto& slot : document.at("slots")) attachments.push_back(slot.at("attachment"));
    // The slots follow the role's order from back to front, not that of the key, and "eye" stands
    // for both of its bones.
    EXPECT_EQ(attachments, std::vector<std::string>({"hand@1", "trunk@1", "eye-left", "eye-right"}));
    for (const auto& bone : document.at("bones")) {
        if (bone.at("name") != "eye-left") continue;
        // The trunk's middle is 400, 600 in the drawing and the second figure's left eye is at
        // 250, 400, which makes -150 and, with y upwards, 200. The first figure's own eye would be
        // at 300.
        EXPECT_NEAR(bone.at("x").get<double>(), -150, 2);
        EXPECT_NEAR(bone.at("y").get<double>(), 200, 2);
    }
}

// Whoever changes one character wants the others to stay, and a fresh build to look the same.
TEST_F(Roles, TheSameDrawingGivesTheSamePictures) {
    ASSERT_EQ(run(), "");
    const auto written = fs::last_write_time(file("record_images/trunk.png"));
    const std::string before = readFile(file("record_images/trunk@1.png"));
    draw(1, figure(90));
    ASSERT_EQ(run(), "");
    // Figure 0 was not touched, so its picture must keep the time of the first run.
    EXPECT_EQ(fs::last_write_time(file("record_images/trunk.png")), written);
    fs::remove_all(target);
    // The stamps lie beside the target, so deleting the folder leaves them behind. Both have to go
    // for a build from nothing.
    fs::remove(target.string() + kRoleStamps);
    ASSERT_EQ(run(), "");
    // Figure 1 was redrawn with another shift in between, but that does not move the trunk, so its
    // picture must be the same to the last byte.
    EXPECT_EQ(readFile(file("record_images/trunk@1.png")), before);
}

TEST_F(Roles, PicturesStandInForStrokes) {
    // Cuts the trunk off the figure and keeps the eyes and the hand, which come after it in the
    // text.
    const std::string face = figure(0).substr(figure(0).find("<g id='eye-left'"));
    const std::string trunk =
        "<g id='trunk'><rect id='trunk.box' class='box' x='90' y='90' width='620' height='1020'/>"
        "<path class='red' d='M100 100h600v1000h-600z'/></g>";
    std::string role = kRole;
    // Replacing no characters inserts the text in front of the name that was found. The trunk is
    // the first part, so the setting lands in its record.
    role.replace(role.find("\"core\""), 0, "\"drawn\": false, ");
    role.replace(role.find("\"parts\""), 0, "\"characters\": 1, ");
    write("roles/pet/role.json", role);
    draw(0, trunk + face);
    // With "characters" at 1 the second drawing may lack eyes and hand. It adds a trunk picture
    // but gets no skeleton of its own.
    draw(1, trunk);  // one more body, without a face
    EXPECT_EQ(run(), "");
    // The picture has the size of the drawn frame and lies in another folder than those made from
    // strokes, for which no recording exists either.
    EXPECT_EQ(pictureSize(file("images/trunk@1.png")), (Size{620, 1020}));
    EXPECT_FALSE(fs::exists(file("record_data/trunk.json")));
    EXPECT_FALSE(fs::exists(file("export/skeleton-1.json")));
    const json bones = readJson("export/bones.json");
    EXPECT_EQ(bones["bones"][0], json({"trunk"}));
    EXPECT_EQ(bones["config"]["trunk"]["draw"], "0");
}

// Cards are made from the pictures of other jobs: in the first run too, and again when a character changes.
TEST_F(Roles, ACardShowsItsCharacterAsItIsNow) {
    // The card itself is empty. The second group has no drawing, just a frame at x 200 to 400, y
    // 100 to 380 whose id says which character goes there.
    const auto card = [&](const std::string& place) {
        write("cards/pet.svg",
              "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 400 400'><g id='card'>"
              "<rect id='card.box' class='box' width='400' height='400'/></g><g id='" +
                  place + "'><rect id='" + place +
                  ".box' class='box' x='200' y='100' width='200' height='280'/></g></svg>");
    };
    // Reads the file anew on each call, so that every check sees the picture of the latest run.
    const auto shown = [&] { return readPicture(target / "assets/images/scene/items/pet.png"); };
    card("character-1");
    ASSERT_EQ(run(), "");
    // This point lies left of the character's frame, the next one inside it.
    EXPECT_EQ(shown().alpha(100, 280), 0);
    EXPECT_EQ(shown().alpha(280, 280), 255);
    EXPECT_LT(shown().row(280)[280] & 255, 128u);  // red has no blue in it

    std::string blue = figure(100);
    // The first "fill red" is that of the trunk, so its colour is what changes.
    blue.replace(blue.find("fill red"), 8, "fill blue");
    draw(1, blue);
    ASSERT_EQ(run(), "");
    // The card's own file is unchanged. It has to be made again because a picture that it shows is
    // a new one.
    EXPECT_GT(shown().row(280)[280] & 255, 128u);

    card("character-2");
    // Characters count from 0, so figures 0 and 1 leave no character 2.
    EXPECT_NE(run().find("no such character"), std::string::npos);
}

TEST_F(Roles, RefusesWhatTheProgramCouldNotUse) {
    struct Case {
        const char* reason;
        const char* file;
        const char* part;
        const char* instead;
    };
    // Each case replaces the first place where its part is found. Naming the right eye "eye-left"
    // causes two faults, a bone without a drawing and one drawn twice, and a case looks for each.
    // Scaling by 0.7 shrinks the trunk from 1000 to 700, below the demanded 1000.
    const Case cases[] = {
        {"stands in \"eyebrow\"", "role.json", "\"hand\", \"bones\": [\"hand\"]",
         "\"eyebrow\", \"bones\": [\"eyebrow\"]"},
        {"exactly one part is the core", "role.json", "\"core\": true", "\"core\": false"},
        {"which carries nothing", "role.json", "\"carries\": true", "\"carries\": false"},
        {"does not hold each bone once", "role.json", "\"hand\", \"trunk\", ", "\"trunk\", "},
        {"not named after its part", "role.json", "[\"hand\"]", "[\"paw\"]"},
        {"\"eye-right\" is not drawn", "1.svg", "<g id='eye-right'>", "<g id='eye-left'>"},
        {"is drawn twice", "1.svg", "<g id='eye-right'>", "<g id='eye-left'>"},
        {"no bone \"tail\"", "1.svg", "<g id='hand'>", "<g id='tail'>"},
        {"no class \"green\"", "1.svg", "fill red", "fill green"},
        {"makes no sense", "1.svg", "M100 100h600v1000'", "M100 100h600v'"},
        {"points; 60 to 900", "1.svg", "M100 100h600v1000'", "M100 100h60'"},
        {"at least 1000", "1.svg", "<g id='trunk'>", "<g id='trunk' transform='scale(0.7)'>"},
    };
    const fs::path folder = root / "content/roles/pet";
    for (const Case& each : cases) {
        const std::string good = readFile(folder / each.file);
        std::string bad = good;
        // Names a part that no longer occurs in the sources, before the replacement would fail on
        // it.
        ASSERT_NE(bad.find(each.part), std::string::npos) << each.part;
        bad.replace(bad.find(each.part), std::string(each.part).size(), each.instead);
        writeFile(folder / each.file, bad);
        const std::string report = run();
        EXPECT_NE(report.find(each.reason), std::string::npos) << each.reason << "\n" << report;
        EXPECT_NE(report.find(each.file), std::string::npos) << report;
        // Restored before the next case, so that one damage at a time is tested.
        writeFile(folder / each.file, good);
    }
    EXPECT_EQ(run(), "");
}

TEST(Outlines, PathsAreReadAsBrowsersDo) {
    struct Case {
        const char* path;
        Point end;
        double length;
        bool closed;
    };
    // Covers the short forms of the syntax. "h.5.5" is two steps of a half, so that path is 1 + 10
    // = 11 long. In "1150" two flags come first and then the number 50. A closed path ends where
    // it began: 30 + 40 + 50 = 120.
    const Case cases[] = {
        {"M10 10 20 10l0,10", {20, 20}, 20, false},
        {"m10-5h.5.5V5", {11, 5}, 11, false},
        {"M0 0H30V40Z", {0, 0}, 120, true},
        {"M0 0A50 50 0 0 1 100 0", {100, 0}, 157.08, false},
        {"M0 0a50 50 0 1150 50", {50, 50}, 235.62, false},  // the long way round
        {"M0 0C0 55.2 44.8 100 100 100S200 55.2 200 0", {200, 0}, 314.1, false},
        {"M0 0Q50 0 50 50T100 100", {100, 100}, 162.3, false},
    };
    cairo_matrix_t matrix;
    cairo_matrix_init_identity(&matrix);
    for (const Case& each : cases) {
        const std::vector<Line> lines = readPath(each.path, matrix);
        // Stops the test when there is no line, as the checks below read the first one.
        ASSERT_EQ(lines.size(), 1u) << each.path;
        // Curves are allowed a small difference in length, while the end points have to be met
        // closely.
        EXPECT_NEAR(lengthOf(lines[0]), each.length, 0.3) << each.path;
        EXPECT_NEAR(lines[0].points.back().x, each.end.x, 0.01) << each.path;
        EXPECT_NEAR(lines[0].points.back().y, each.end.y, 0.01) << each.path;
        EXPECT_EQ(lines[0].closed, each.closed) << each.path;
    }
    matrix = readTransform("translate(100 0) scale(-1 1)");
    // The transform on the right acts first: 15 is mirrored to -15 and then moved by 100 to 85.
    // The other order would give -115.
    EXPECT_EQ(readPath("M10 0h5", matrix)[0].points.back().x, 85);
}

}  // namespace
}  // namespace content
