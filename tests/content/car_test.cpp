#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <sstream>

#include "compile.h"
#include "picture.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {
namespace {

constexpr uint32_t kCarRed = 0xFFFF0000, kCarBlue = 0xFF0000FF, kInk = 0xFF402030, kStone = 0xFFC0C0C0;

std::string group(const std::string& id, int x, int y, int width, int height,
                  const std::string& shapes = "") {
    std::ostringstream out;
    out << "<g id='" << id << "' transform='translate(" << x << " " << y << ")'><rect id='" << id
        << ".box' class='box' width='" << width << "' height='" << height << "'/>" << shapes << "</g>";
    return out.str();
}

// A content folder with one blue wheel, "07".
class CarContent : public testing::Test {
  protected:
    CarContent() {
        writeFile(root / "content/house.css",
                  ".red { fill: #FF0000 } .blue { fill: #0000FF } .ink { fill: #402030 }\n"
                  ".stone { fill: #C0C0C0 } .box { fill: none }");
        writeFile(root / "content/sounds/sounds.json", "{}");
        svg("wheels.svg", group("07", 0, 0, 40, 40, "<circle class='blue' cx='20' cy='20' r='19'/>"));
    }

    void svg(const std::string& path, const std::string& body) {
        writeFile(root / "content/car" / path, "<svg xmlns='http://www.w3.org/2000/svg'>" + body + "</svg>");
    }
    // What the run reports; empty when all is well.
    std::string run() {
        std::ostringstream out;
        compile({.source = root / "content", .target = root / "resources", .contact = root / "sheets"}, out);
        return out.str();
    }
    uint32_t pixel(const std::string& path, int x, int y) { return readPicture(assets / path).row(y)[x]; }
    json readJson(const std::string& path) { return json::parse(readFile(assets / path)); }

    const fs::path root = testing::TempDir();
    const fs::path assets = root / "resources/assets";
};

TEST_F(CarContent, ACourseIsDerivedFromItsBody) {
    svg("courses/1.svg",
        group("body", 10, 20, 200, 100,
              "<path class='red' d='M0 40h200v60H0'/><path class='ink' d='M0 30h200v10H0'/>") +
            group("wheel-front@07", 130, 140, 80, 80));
    ASSERT_EQ(run(), "");
    EXPECT_TRUE(fs::exists(root / "sheets/car-courses-1.png"));

    EXPECT_EQ(pixel("course/1/grey.png", 100, 35), kStone);
    EXPECT_EQ(pixel("course/1/grey.png", 100, 10), 0u);
    EXPECT_EQ(pixel("course/1/sketch.png", 100, 35), kInk);
    EXPECT_EQ(pixel("course/1/sketch.png", 100, 70), 0u);
    // With its wheel the car is twice as high as the body's frame, so it is shown at half its size.
    EXPECT_EQ(pixel("course/1/template.png", 100, 35), kCarRed);
    EXPECT_EQ(pixel("course/1/template.png", 130, 80), kCarBlue);

    const json layout = readJson("course/1/layout.json").at("layout");
    EXPECT_EQ(layout["wheel-front"]["name"], "n=07;visible=1");
    EXPECT_EQ(layout["wheel-front"]["x"].get<double>() - layout["grey"]["x"].get<double>(), 60);
    EXPECT_EQ(layout["wheel-front"]["y"].get<double>() - layout["grey"]["y"].get<double>(), 110);
}

TEST_F(CarContent, FaultyCoursesAreNamed) {
    const std::pair<std::string, const char*> cases[] = {
        {group("body", 0, 0, 30, 30, "<path class='red' d='M0 0h30v30H0'/>") +
             group("wheel@08", 0, 20, 20, 20),
         "no such wheel"},
        {group("wheel@07", 0, 20, 20, 20), "\"body\" has no frame"},
    };
    for (const auto& [drawing, reason] : cases) {
        svg("courses/1.svg", drawing);
        EXPECT_NE(run().find(reason), std::string::npos) << reason;
    }
}

TEST_F(CarContent, PartsOfAComponentArePlacedFromItsMiddleWithYUp) {
    svg("components/100.svg",
        group("frame", 0, 0, 600, 100, "<path class='red' d='M0 0h600v100H0'/>") +
            group("wheel-rear", 0, 200, 100, 100, "<path class='blue' d='M0 0h100v100H0'/>"));
    ASSERT_EQ(run(), "");

    const json document = readJson("images/components/100/export/psd.json");
    EXPECT_EQ(document["slots"][1]["attachment"], "wheel-rear");
    EXPECT_EQ(document["skins"]["default"]["wheel-rear"]["wheel-rear"],
              json::parse(R"({"x": -250, "y": -100, "width": 100, "height": 100})"));
    EXPECT_EQ(pixel("images/scene/draw/wheels/component-100.png", 50, 250), kCarBlue);
    EXPECT_EQ(pictureSize(assets / "images/scene/draw/wheel_icons/component-100.png"), (Size{256, 128}));
}

}  // namespace
}  // namespace content
