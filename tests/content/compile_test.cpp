/*
 * Tests the content compiler end to end: small SVG and JSON sources go into a temporary folder,
 * compile() runs over it, and the files that come out are compared along with the text of the
 * report. The fixture holds the source root, the target folder and the verdict of the latest run.
 * Several tests run the compiler repeatedly over the same folders, because what it remembers
 * between runs is tested too, so the order of writing, running and looking matters.
 */
#include "compile.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <sstream>

#include "picture.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {
namespace {

// Pixels are compared as 32-bit numbers with alpha in the top byte, then red, green and blue. A
// pixel that nothing covers is 0.
constexpr uint32_t kRed = 0xFFFF0000, kBlue = 0xFF0000FF, kWhite = 0xFFFFFFFF;

// A content folder with a palette of a few colours.
class Compile : public testing::Test {
  protected:
    Compile() {
        write("house.css",
              ".red { fill: #FF0000 } .blue { fill: #0000FF } .letter { fill: #FFFFFF } .box { fill: none }\n"
              ".cloud { fill: #FFFFFF } .tomato { fill: #FF0000 } .sunflower { fill: #FFFF00 }\n"
              ".leaf { fill: #00FF00 } .ocean { fill: #0000FF }");
        write("sounds/sounds.json", "{}");
    }

    // Paths count from the content folder, so "../tools/content/needed.txt" ends up in
    // root/tools/content.
    void write(const std::string& path, const std::string& text) { writeFile(root / "content" / path, text); }
    void svg(const std::string& path, const std::string& body) {
        write(path, "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 100 100\">" + body + "</svg>");
    }
    // What the run reports; empty when all is well.
    std::string run(bool partial = false) {
        std::ostringstream out;
        // The verdict is kept apart from the report, since a partial run can report faults and
        // still succeed. It belongs to the latest run(), so look at it after that call.
        good = compile({.source = root / "content", .target = target, .partial = partial}, out);
        return out.str();
    }
    json readJson(const std::string& path) { return json::parse(readFile(target / path)); }

    // Must stand before target, whose initialiser uses it: members are set up in the order of
    // their declaration, and both are ready before the constructor writes its files.
    const fs::path root = testing::TempDir();
    const fs::path target = root / "resources";
    bool good = false;
};

// The frame of "1" is moved to x 510 to 530, y 300 to 308, and its red bar to x 500 to 520, y 302
// to 306. Within the frame that leaves columns 0 to 9 and rows 2 to 5 red. The class "open" lets
// the bar stick out on the left without a complaint.
TEST_F(Compile, GroupsBecomePicturesOfTheirFrames) {
    // "1" lies outside the view of the file and is moved; its neighbour and what sticks out of the frame stay
    // away.
    svg("images/a/b.svg",
        "<g id='1' transform='translate(500 300)'><rect id='1.box' class='box open' x='10' y='0' width='20' "
        "height='8'/>"
        "<rect class='red' x='0' y='2' width='20' height='4'/></g>"
        "<g id='cover.jpg'><rect id='cover.jpg.box' class='box' x='510' y='300' width='16' height='16'/>"
        "<rect class='blue' x='510' y='300' width='16' height='16'/></g>");
    // Groups of this file land at the top of the target under their own id, whereas those of
    // images/a/b.svg go to assets/images/a/b.
    svg("other/root.svg",
        "<g id='Icon'><rect id='Icon.box' class='box' width='4' height='4'/><path class='red' d='M0 "
        "0h4v4H0'/></g>");
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(good);

    const Picture picture = readPicture(target / "assets/images/a/b/1.png");
    ASSERT_EQ(picture.width(), 20);
    ASSERT_EQ(picture.height(), 8);
    // The blue neighbour covers x 510 to 526 of the same area, so a picture that took in more than
    // its own group would fail here.
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 20; ++x)
            EXPECT_EQ(picture.row(y)[x], x < 10 && y >= 2 && y < 6 ? kRed : 0u) << x << " " << y;
    // A JPEG file starts with these two bytes, so an id that ends in .jpg must change the format
    // and not just the file name.
    EXPECT_EQ(readFile(target / "assets/images/a/b/cover.jpg").substr(0, 2), "\xFF\xD8");
    // The whole object is compared, so a surplus entry fails as well as a missing one. Sizes are
    // width, then height.
    EXPECT_EQ(readJson("assets/image_info.json"), json::parse(R"({
        "Icon.png": [4, 4], "assets/images/a/b/1.png": [20, 8], "assets/images/a/b/cover.jpg": [16, 16] })"));
}

TEST_F(Compile, RefusesWhatBreaksTheHouseStyle) {
    const std::string frame = "<rect id='x.box' class='box' width='20' height='20'/>";
    const std::string traced = "<rect id='x.box' class='box traced' width='20' height='20'/>";
    // Each group breaks one rule. The red rectangle from x 15 with width 10 ends at 25, past the
    // frame's 20, hence "right". The tile covers its whole left edge, but its slanted side meets
    // the right edge only at the bottom corner, so copies side by side would not join.
    const struct {
        const char* reason;
        std::string group;
    } cases[] = {
        {"colours come from", frame + "<rect fill='#123456' x='5' y='5' width='5' height='5'/>"},
        {"colours come from", frame + "<rect style='fill:red' x='5' y='5' width='5' height='5'/>"},
        {"no class \"rde\"", frame + "<rect class='rde' x='5' y='5' width='5' height='5'/>"},
        {"<linearGradient> is not used", frame + "<linearGradient id='g'/>"},
        {"only shapes of the same file", frame + "<use href='other.svg#a'/>"},
        {"cut off at its frame: right", frame + "<rect class='red' x='15' y='5' width='10' height='5'/>"},
        {"whole units", "<rect id='x.box' class='box' width='20.5' height='20'/>"},
        {"not turned or scaled", "<g transform='scale(2)'>" + frame + "</g>"},
        {"one connected shape", traced + "<path class='red' d='M2 2h5v5h-5ZM12 2h5v5h-5Z'/>"},
        {"without holes", traced + "<path class='red' fill-rule='evenodd' d='M2 2h16v16h-16ZM8 8h4v4h-4Z'/>"},
        {"does not join from left to right",
         "<rect id='x.box' class='box tile' width='20' height='20'/><path class='red' d='M0 0h10l10 20H0'/>"},
    };
    for (const auto& [reason, group] : cases) {
        // Overwrites the same file for each case, so faults of the case before cannot mix into
        // this report.
        svg("images/a.svg", "<g id='x'>" + group + "</g>");
        const std::string report = run();
        EXPECT_FALSE(good) << group;
        EXPECT_NE(report.find("a.svg:1: "), std::string::npos) << report;
        EXPECT_NE(report.find(reason), std::string::npos) << reason << " / " << report;
        // Nothing has changed since the last run, yet the fault must come up again: a file with
        // faults may not be remembered as done.
        EXPECT_EQ(run(), report) << "a fault is forgotten";
        // A partial run still names the fault but counts as a success.
        EXPECT_NE(run(true), "");
        EXPECT_TRUE(good) << "artists must be able to go on";
    }
}

TEST_F(Compile, RedoesOnlyWhatChanged) {
    const auto square = [](const std::string& id, const std::string& colour) {
        return "<g id='" + id + "'><rect id='" + id +
               ".box' class='box' width='4' height='4'/><path class='" + colour + "' d='M0 0h4v4H0'/></g>";
    };
    svg("images/a.svg", square("one", "red") + square("two", "red"));
    svg("images/b.svg", square("three", "red"));
    run();
    const fs::path three = target / "assets/images/b/three.png", one = target / "assets/images/a/one.png";
    // The time is set back by an hour so that a rewritten picture would show by its newer time,
    // however fast the runs follow each other.
    const auto old = fs::file_time_type::clock::now() - std::chrono::hours(1);
    fs::last_write_time(three, old);

    // This changes "one" and drops "two", while b.svg stays untouched. The next run therefore has
    // one picture to redo, one to delete and one to leave alone.
    svg("images/a.svg", square("one", "blue"));
    EXPECT_EQ(run(), "");
    EXPECT_EQ(readPicture(one).row(0)[0], kBlue);
    EXPECT_EQ(fs::last_write_time(three), old) << "an unchanged picture was made again";
    EXPECT_FALSE(fs::exists(target / "assets/images/a/two.png"))
        << "a picture that nobody draws any more stayed";
    // The table must forget "two" as well, which leaves "one" and "three".
    EXPECT_EQ(readJson("assets/image_info.json").size(), 2u);

    // The folder may be named from elsewhere, and a copied project leaves the first one alone.
    std::ostringstream out;
    const fs::path copy = root / "copy";
    fs::create_directories(copy);
    // The stamps lie beside the target folder and not in it, so they have to be copied separately
    // for the copy to carry on from the earlier run.
    for (const char* part : {"content", "resources", "resources.stamps"})
        fs::copy(root / part, copy / part, fs::copy_options::recursive);
    fs::remove(copy / "content/images/b.svg");
    // The target is spelled by a detour through content but is the same folder as copy/resources.
    // The pictures of the removed b.svg must be found and deleted there, and not in the first
    // project.
    compile({.source = copy / "content", .target = copy / "content/../resources"}, out);
    EXPECT_EQ(out.str(), "");
    EXPECT_FALSE(fs::exists(copy / "resources/assets/images/b/three.png"));
    EXPECT_TRUE(fs::exists(copy / "resources/assets/images/a/one.png"));
    EXPECT_TRUE(fs::exists(three));

    // A file caught while it is being written costs nobody its pictures.
    write("images/b.svg", "<svg");
    // The broken file yields no groups, which must not be taken for a file whose groups were all
    // deleted.
    EXPECT_NE(run(), "");
    EXPECT_TRUE(fs::exists(three));
    svg("images/b.svg", square("three", "red"));

    // The source is the same as when the picture was made, so an unchanged drawing alone is no
    // reason to skip it: the result must also exist.
    fs::remove(three);
    run();
    EXPECT_TRUE(fs::exists(three));
    fs::remove(root / "content/images/a.svg");
    run();
    // Once its last picture is gone, the folder goes too.
    EXPECT_FALSE(fs::exists(one.parent_path()));
}

TEST_F(Compile, LayoutsTakePlacesFromTheDrawing) {
    const auto group = [](const std::string& id, const std::string& frame, const std::string& inside) {
        return "<g id='" + id + "'><rect id='" + id + ".box' class='box' " + frame + "/>" + inside + "</g>";
    };
    // Group ids are the keys of the nodes joined by dots: "right.knob" belongs to the child "knob"
    // of the node "right". "place" has a frame but no drawing, and "spare" has no node.
    svg("layouts/page.svg",
        group("card", "x='0' y='0' width='40' height='20'", "<path class='red' d='M0 0h40v20H0'/>") +
            group("left.knob", "x='10' y='30' width='8' height='8'",
                  "<path class='red' d='M11 31h6v6h-6'/>") +
            group("right.knob", "x='31' y='30' width='8' height='8'",
                  "<path class='blue' d='M32 31h6v6h-6'/>") +
            group("place", "x='5' y='5' width='30' height='10'", "") +
            group("spare", "x='60' y='0' width='4' height='4'", "<path class='red' d='M60 0h4v4h-4'/>"));
    write("layouts/page.json", R"({ "to": "assets/psd/page", "size": [100, 100], "nodes": [  // back to front
        { "key": "card" }, { "key": "place", "set": "placeholder=1" },
        { "key": "left", "children": [ { "key": "knob", "set": "button=1" } ] },
        { "key": "right", "children": [ { "key": "knob" } ] } ] })");
    EXPECT_EQ(run(), "");
    const json layout = readJson("assets/psd/page/layout.json");
    EXPECT_EQ(layout["contentWidth"], 100);
    const json& nodes = layout["layout"];
    ASSERT_EQ(nodes.size(), 4u);
    // Numbers run against the order of the file: "card" comes first in the list, is drawn first
    // and gets the higher number.
    EXPECT_GT(nodes[0]["order"], nodes[1]["order"]) << "what is drawn first lies further back";
    EXPECT_EQ(nodes[1]["name"], "place;placeholder=1");
    const json& knob = nodes[3]["children"][0];
    // A node's place is the middle of its frame in the drawing: 31 + 8 / 2 = 35 and 30 + 8 / 2 =
    // 34.
    EXPECT_EQ(knob["x"], 35);
    EXPECT_EQ(knob["y"], 34);
    const fs::path images = target / "assets/psd/page/images";
    // Both knobs have the same key, so the node's type must lead to the right one. Its blue covers
    // 1 to 7 of the 8 pixels each way, and the left one is red.
    EXPECT_EQ(readPicture(images / (knob["type"].get<std::string>() + ".png")).row(4)[4], kBlue);
    // A group without a node still becomes a picture, while an empty group with a node becomes
    // none.
    EXPECT_TRUE(fs::exists(images / "spare.png"));
    EXPECT_FALSE(fs::exists(images / "place.png"));

    write("layouts/page.json", R"({ "to": "assets/psd/page", "size": [100, 100], "nodes": [
        { "key": "card" }, { "key": "card" }, { "key": "lamp" } ] })");
    const std::string report = run();
    // Both faults must stand in one report, so the check may not stop at the first.
    EXPECT_NE(report.find("two siblings have the key \"card\""), std::string::npos) << report;
    EXPECT_NE(report.find("no group draws the node \"lamp\""), std::string::npos) << report;
}

TEST_F(Compile, TemplatesLieInTheDrawingAreaAndFitTheirCells) {
    // The group is shifted far out of the view, so the results below must come from its frame and
    // not from where it lies in the file.
    const auto thing = [](const std::string& id) {
        return "<g id='" + id + "' transform='translate(1400 0)'><rect id='" + id +
               ".box' class='box open' width='1200' height='600'/>"
               "<rect class='red' width='1200' height='600'/></g>";
    };
    svg("templates.svg", thing("3"));
    svg("roles/photo/0.svg", thing("body"));
    svg("roles/photo/1.svg", thing("body"));
    ASSERT_EQ(run(), "");

    const json body = readJson("assets/psd/objects/3/layout.json")["layout"][0];
    EXPECT_EQ(body["x"], 768);
    EXPECT_EQ(body["y"], 838);
    EXPECT_EQ(pictureSize(target / "assets/psd/objects/3/images/body.png"), (Size{1200, 600}));
    // The first comes from the template, the other two from the role's drawings 0 and 1, of which
    // the first carries no number.
    for (const char* name : {"3-body.png", "body.png", "body@1.png"}) {
        const Picture thumbnail = readPicture(target / "assets/psd/objects_thumb" / name);
        EXPECT_EQ(thumbnail.row(328)[40], kRed) << name;
        EXPECT_EQ(thumbnail.alpha(570, 328), 0) << name << " touches the frame of its cell";
        // The drawing is twice as wide as high. If its middle is at 288, 328, it reaches less than
        // 282 to the side, so less than 141 upwards, and row 180 is 148 above the middle.
        EXPECT_EQ(thumbnail.alpha(288, 180), 0) << name << " is stretched";
    }
}

TEST_F(Compile, StickersGetARimAndARow) {
    const std::string letter =
        "<g id='a'><rect id='a.box' class='box' width='60' height='440'/><rect class='letter' x='20' y='20' "
        "width='20' height='400'/></g>";
    svg("stickers/letter.svg", letter);
    EXPECT_EQ(run(), "");
    const fs::path full = target / "assets/images/scene/draw/export/pasters";
    const Picture blue = readPicture(full / "abc_blue_a.png");
    // The bar covers columns 20 to 39, so 30 is in its middle. It is drawn in white and takes on
    // the colour named in the file. With a rim of 8 the paper starts at 12: column 14 is paper and
    // column 10 is empty.
    EXPECT_EQ(blue.row(200)[30], kBlue);
    EXPECT_EQ(blue.row(200)[14], kWhite) << "white paper shows around the sticker";
    EXPECT_EQ(blue.row(200)[10], 0u) << "the rim is 8 wide";
    EXPECT_EQ(readPicture(full / "abc_red_a.png").row(200)[30], kRed);

    const json cell = readJson("assets/layout/pasters_letter.json")["layout"][0]["children"][0];
    EXPECT_EQ(cell["key"], "abc_white_a");
    // The frame of 60 by 440 is shown at half its size, 30 by 220.
    EXPECT_EQ(cell["height"], 220) << "the row is lower than the sticker";
    EXPECT_EQ(cell["width"], 30);
    const json sheet = readJson("assets/images/sprite/pasters/letter/green.json");
    // The index counts from 1, although the same sticker is entry 0 of the frames.
    EXPECT_EQ(sheet["frameIndex"]["abc_green_a"], 1);
    EXPECT_EQ(sheet["sheet"]["frames"][0], json::parse(R"({ "x": 4, "y": 4, "width": 30, "height": 220 })"));
    EXPECT_EQ(readJson("assets/block_colors_info.json")["pasters/letter"][4]["name"], "blue");
}

TEST_F(Compile, FinishedStagesLackNothing) {
    svg("images/a.svg",
        "<g id='x'><rect id='x.box' class='box' width='4' height='4'/><path class='red' d='M0 "
        "0h4v4H0'/></g>");
    svg("layouts/page.svg",
        "<g id='card'><rect id='card.box' class='box' width='4' height='4'/><path class='red' d='M0 "
        "0h4v4H0'/></g>");
    write(
        "layouts/page.json",
        R"({ "to": "page", "size": [9, 9], "nodes": [ { "key": "g", "children": [ { "key": "card" } ] } ] })");
    // The first line names the finished stages. "later" is not among them, so its missing picture
    // is not reported. The size 4x4 is met, while 5x4 asks for something else and fails.
    write("../tools/content/needed.txt",
          "finished: start\n"
          "start assets/images/a/x.png 4x4\n"
          "start assets/images/a/x.png 5x4\n"
          "start assets/images/a/y.png\n"
          "start page/layout.json g{card!,place?},free\n"
          "later assets/images/a/z.png\n");
    // "card!" asks for a node with button=1, so the plain card in "g" does not count. Nodes are
    // named with their parents, and the lacking ones of a layout share one line.
    EXPECT_EQ(run(),
              "content: assets/images/a/x.png is 4x4 instead of 5x4\n"
              "content: assets/images/a/y.png is missing\n"
              "content: page/layout.json lacks the nodes g.card;button=1 g.place free\n");
    EXPECT_FALSE(good);
}

}  // namespace
}  // namespace content
