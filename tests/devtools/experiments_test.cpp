// What the walk through all scenes cannot see: that an experiment does what it is there for.

#include <gtest/gtest.h>

#include <set>

#include "devtools/scenes.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/physics/body.h"
#include "engine/physics/world.h"
#include "lib/media/sound_list.h"
#include "server/served_app.h"

namespace ruxi {

namespace {

// Starts the app straight in a developer scene, without a server, and steers it with short scripts
// of taps and drags.
struct ExperimentTest : ServedApp {
    void enterOwnScenes() override { devtools::enterDeveloperScenes(); }
    void open(const std::string& scene) { start({.scene = scene, .hasServer = false}); }
};

TEST_F(ExperimentTest, ARopeIsHungThroughTheNodesAndFixedBodiesMoveOnlyWhileHeld) {
    open("box2d_joint");
    // One node offers no rope button, three do, and hanging the rope takes the button away. The
    // single tap further down shows that the nodes are counted afresh.
    play("tap 400,600\n expect no \"rope\"\n tap 800,500\n tap 1200,600\n tap \"rope\"\n expect no \"rope\"");
    EXPECT_GT(physics::bodyCount(), 10);
    play("tap 400,1600\n expect no \"rope\"");

    const Ref<DisplayObject> square = findShown("square");
    // The last 500 ms come after the release, to show that the square stays where it was left.
    play("press \"square\"\n move 500,1300\n wait 1000ms\n release\n wait 500ms");
    EXPECT_LT(distance({square->x, square->y}, {500, 1300}), 20);
    EXPECT_EQ(physics::bodyOf(*square)->type(), physics::BodyType::fixed);
}

TEST_F(ExperimentTest, TheLeverFollowsTheFingerTheShortWayRound) {
    open("control_joystick");
    play("drag \"lever\" 1500,1848 1296,2000 900,1848 over 300ms");
    // The drag goes from the right through the bottom to the left. Ending at 270 and not at the
    // equal angle -90 shows that the lever turned on through 180.
    EXPECT_NEAR(findShown("lever")->rotation, 270, 1);
}

TEST_F(ExperimentTest, TheRimIsMeasuredOnceForEachPainting) {
    open("grid_outline");
    play("drag 300,700 800,700 800,1200 300,1200 over 600ms\n tap \"confirm\"");
    // A PlayError means the text is absent, so the first painting did have cells. The second
    // confirm has no new painting to measure and must report 0.
    EXPECT_THROW(Play(*engine).line("expect text \", 0 cells\""), PlayError);
    play("expect text \" cells\"\n wait 500ms\n tap \"confirm\"\n expect text \", 0 cells\"");
}

TEST_F(ExperimentTest, ALongSectionIsCapturedAsLargeAsAPictureCanBe) {
    open("level_capture");
    play("wait 3000ms\n expect text \"Gen capture success!\"");
    // Fails by an exception if no picture was exported.
    const std::string file = listFolder("_export", Folder::documents, ".png").value().at(0);
    EXPECT_EQ(decodePicture(*readFile("_export/" + file))->width, 4096);
    EXPECT_FALSE(engine->isEnding());
}

TEST_F(ExperimentTest, TheSplashesAreHeardUntilTheyAreLeft) {
    open("test_animation");
    play("wait 500ms");
    EXPECT_TRUE(SoundLoader.isPlaying("fruit_machine_ink"));
    play("tap \"back\"\n wait 1000ms");
    // The sound must be gone from the loader, not merely silent.
    EXPECT_FALSE(SoundLoader.findSound("fruit_machine_ink"));
}

TEST_F(ExperimentTest, FramesThatLieOnEachOtherAreSavedEachAlone) {
    open("split_sprite");
    play("wait 500ms");
    const std::string folder = "assets/test/sheet8_wheels/";
    const std::vector<std::string> files = listFolder(folder).value();
    std::set<std::string> pictures;
    // A set keeps equal contents once, so this counts different pictures, not files.
    for (const std::string& file : files) pictures.insert(readFile(folder + file).value());
    EXPECT_EQ(pictures.size(), 4);
}

}  // namespace

}  // namespace ruxi
