/*
 * Checks puppets, whose drawing and joints are compiled into a skeleton that the program can play.
 * The fixture writes a post with an arm. One test loads the result with the program's own reader,
 * poses it at chosen times and compares the places of the pictures with the drawing. The other
 * damages one source file at a time and looks for the named fault.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "picture.h"
#include "roles.h"
#include "skeleton/animation/animation.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton.h"

namespace fs = std::filesystem;

namespace content {
namespace {

// A post with an arm at its top right corner, that points right.
const char* const kDrawing = R"(<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 200 200'>
  <g id='arm'><rect id='arm.box' class='box' x='90' y='40' width='80' height='20'/>
    <path class='red' d='M100 45h60v10h-60z'/></g>
  <g id='post'><rect id='post.box' class='box' x='60' y='40' width='40' height='140'/>
    <path class='blue' d='M70 50h20v120h-20z'/></g>
  <g id='arm@long'><rect id='arm@long.box' class='box' x='90' y='40' width='100' height='20'/>
    <path class='red' d='M100 45h80v10h-80z'/></g></svg>)";
// Places are given in the units of the drawing, with y growing downwards, also for a bone that
// hangs on another. "after" delays the arm by 0.75 of the loop's one second.
const char* const kJoints = R"({
  "bones": { "root": { "at": [80, 180] }, "post": { "at": [80, 180] }, "arm": { "on": "post", "at": [90, 50] } },
  "animations": {
    "point": { "seconds": 2, "bones": { "arm": { "turn": [[1, 90, "even"]], "show": [[0.5, "arm@long"]] } } },
    "sway": { "seconds": 1, "loop": true, "bones": {
        "post": { "move": [[0.1, 0, 0], [0.4, 30, -20, "even"], [0.6, -10, 0, [0.3, 0.1, 0.2, 1]]] },
        "arm": { "like": "post", "after": 0.75 } } } } })";

class Puppets : public testing::Test {
  protected:
    Puppets() {
        writeFile(root / "content/house.css",
                  ".red { fill: #FF0000 } .blue { fill: #0000FF } .box { fill: none }");
        writeFile(folder / "puppet.svg", kDrawing);
        writeFile(folder / "puppet.json", kJoints);
    }

    // What the run reports; empty when all is well.
    std::string run() {
        std::ostringstream out;
        compile({.source = root / "content", .target = root / "resources"}, out, roleStage);
        return out.str();
    }

    const fs::path root = testing::TempDir();
    // Uses root, so it has to be declared after it.
    const fs::path folder = root / "content/roles/post";
};

TEST_F(Puppets, MoveInTheProgramAsTheyWereDrawn) {
    ASSERT_EQ(run(), "");
    const fs::path made = root / "resources/assets/spine/shape/post";
    EXPECT_EQ(pictureSize(made / "images/arm@long.png"), (Size{100, 20}));
    const auto data =
        ruxi::SkeletonJson().readSkeletonData(ruxi::Json::parse(readFile(made / "export/skeleton.json")));
    ruxi::Skeleton skeleton(data);
    // Starts from the setup pose because timelines change no more than what they have keys for,
    // and an earlier pose would shine through. The world transforms have to be worked out last, as
    // the places are read from them.
    const auto pose = [&](const char* animation, double time) {
        skeleton.setToSetupPose();
        for (const auto& timeline : data->findAnimation(animation)->timelines)
            timeline->apply(skeleton, time, {});
        skeleton.updateWorldTransform();
    };
    // Where the middle of a picture lies in the drawing.
    const auto expectAt = [&](const char* name, double x, double y) {
        const ruxi::Slot& slot = *skeleton.findSlot(name);
        const auto& region = dynamic_cast<const ruxi::RegionAttachment&>(*slot.attachment);
        const ruxi::Vec2 middle = slot.bone->world.apply(ruxi::Vec2{region.x, region.y});
        // The skeleton has its origin at the root bone, 80, 180 in the drawing, and its y grows
        // upwards. This turns the result back into drawing units.
        EXPECT_NEAR(middle.x + 80, x, 0.01) << name;
        EXPECT_NEAR(180 - middle.y, y, 0.01) << name;
    };
    EXPECT_EQ(data->slots.front().name, "arm");  // behind the post
    // The arm must be back at the end as it was at the start, picture included: its frame from 90
    // to 170 has its middle at 130, while that of "arm@long" would lie at 140.
    for (const double time : {0.0, 2.0}) {
        pose("point", time);
        expectAt("post", 80, 110);
        expectAt("arm", 130, 50);
    }
    pose("point", 1);  // down, by a quarter clockwise
    // The long arm is shown by now. Its middle is 50 to the right of the joint at 90, 50, and a
    // quarter turn clockwise puts it 50 below, at 90, 100.
    expectAt("arm", 90, 100);
    pose("sway", 0.4);
    // The key moves the post by 30, -20 from its middle at 80, 110.
    expectAt("post", 110, 90);

    // The arm does what the post did some time ago, whatever lies between the keys and across the end.
    const auto way = [&](const char* bone, double time) {
        // Wraps the time into the loop of one second: the arm at 0.5 + 0.75 is read at 0.25 and
        // must match the post at 0.5.
        pose("sway", std::fmod(time, 1));
        return skeleton.findBone(bone)->pose.x - skeleton.findBone(bone)->data->setup.x;
    };
    for (double time = 0; time < 1; time += 0.05)
        EXPECT_NEAR(way("arm", time + 0.75), way("post", time), 0.6) << time;
}

TEST_F(Puppets, FaultsAreNamed) {
    struct Case {
        const char* reason;
        const char* file;
        const char* part;
        const char* instead;
    };
    // Each case replaces the first place where its part is found. A key at 3 lies beyond the 2
    // seconds of "point". The leg changes the id of the group and of its frame together, so that
    // the missing bone is the fault.
    const Case cases[] = {
        {"\"leg\": there is no such bone", "puppet.svg", "'arm'><rect id='arm.", "'leg'><rect id='leg."},
        {"cut off at its frame", "puppet.svg", "M70 50h20", "M70 10h20"},
        {"no bone \"pots\" stands before it", "puppet.json", "\"on\": \"post\"", "\"on\": \"pots\""},
        {"point, arm, turn: the key at 3", "puppet.json", "[[1, 90", "[[3, 90"},
        {"point, arm, turn: what plays once", "puppet.json", "[[1, 90", "[[0, 90"},
        {"called \"evne\"", "puppet.json", "90, \"even\"", "90, \"evne\""},
        {"no group draws \"arm@lnog\"", "puppet.json", "arm@long", "arm@lnog"},
        {"sway, arm: \"psot\" has no keys", "puppet.json", "\"like\": \"post\"", "\"like\": \"psot\""},
        {"puppet.json: ", "puppet.json", "\"seconds\": 2, ", ""},
    };
    for (const Case& each : cases) {
        const std::string good = readFile(folder / each.file);
        std::string bad = good;
        // Guards the table itself: if the sources above change, a part that no longer occurs is
        // named here.
        ASSERT_NE(bad.find(each.part), std::string::npos) << each.part;
        writeFile(folder / each.file,
                  bad.replace(bad.find(each.part), std::string(each.part).size(), each.instead));
        const std::string report = run();
        EXPECT_NE(report.find(each.reason), std::string::npos) << each.reason << "\n" << report;
        EXPECT_NE(report.find(each.file), std::string::npos) << report;
        writeFile(folder / each.file, good);
    }
    // With both files restored the run must be clean again, so no fault may stick from an earlier
    // run.
    EXPECT_EQ(run(), "");
}

}  // namespace
}  // namespace content
