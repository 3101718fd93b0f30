/*
 * Captures the levels of a folder into sheet images and documents, and checks when a capture is
 * made again and whether it looks like the level. Both tests copy a few road files into a
 * documents folder of their own, so they can change or block files there. They call captureLevels
 * repeatedly and compare the names it reports as captured or failed.
 */
#include "devtools/generators/level_capture.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "levels/documents/load_level.h"
#include "levels/documents/sheet_cache.h"

namespace ruxi {

namespace {

using Names = std::vector<std::string>;

TEST(LevelCaptureTest, ChangedLevelsAreCapturedOnceAndFailedOnesAgain) {
    Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-capture"});
    makeFolder("road/sprites");
    for (const std::string file : {"sprites/road.png", "sprites/road.pshs", "level1.plhs"})
        copyFile("assets/levels/road/" + file, Folder::resource, "road/" + file, Folder::documents);
    // This document breaks off after its first tag, so it cannot be loaded. A failure is not
    // remembered as done, which is why the second run reports it again.
    writeFile("road/broken.plhs", "<dict>");

    const devtools::CaptureReport first = devtools::captureLevels("road", Folder::documents);
    const devtools::CaptureReport second = devtools::captureLevels("road", Folder::documents);
    EXPECT_EQ(first.captured, Names{"level1.plhs"});
    EXPECT_EQ(second.captured, Names{});
    EXPECT_EQ(second.failed, Names{"broken.plhs"});

    // The section is too long for one image, so the sprite must enlarge it again.
    const Ref<levels::LHSprite> sprite =
        levels::createSpriteFromSHDocument(stage(), {"level1", "level1", "level1.pshs"},
                                           {"", "_export/road/sprites/captures", Folder::documents});
    // The same level loaded live is the standard against which its captured image is measured.
    const Ref<levels::VandemapLoader> level =
        levels::loadLevel("level1", {.settings = {"road", "road/sprites", Folder::documents}});
    ASSERT_TRUE(sprite && level);
    EXPECT_EQ(sprite->width(), 4032);
    const Pixels shown = *captureObject(*sprite, 0.25), real = *captureObject(*level->view(), 0.25);
    // The loop below indexes both buffers by the length of one, so they must have equal sizes.
    ASSERT_EQ(shown.rgba.size(), real.rgba.size());
    double difference = 0;
    // Sums the differences over the colour and alpha bytes. Divided by their number this is a
    // mean: if every byte were off by 2 the result would be 2, which is still below 3.
    for (std::size_t i = 0; i < real.rgba.size(); ++i) difference += std::abs(shown.rgba[i] - real.rgba[i]);
    EXPECT_LT(difference / real.rgba.size(), 3);
    levels::clearSheets();
}

TEST(LevelCaptureTest, AHalfWrittenCaptureDoesNotCountAsTheEarlierOne) {
    Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-capture-half"});
    makeFolder("road/sprites");
    makeFolder("road/pieces");
    for (const std::string file : {"sprites/road.png", "sprites/road.pshs"})
        copyFile("assets/levels/road/" + file, Folder::resource, "road/" + file, Folder::documents);
    // Puts another level's content under the same name, so a.plhs counts as changed although the
    // list of files stays the same.
    const auto capture = [](const std::string& source) {
        writeFile("road/pieces/a.plhs", *readFile("assets/levels/road/" + source, Folder::resource));
        return devtools::captureLevels("road", Folder::documents);
    };
    EXPECT_EQ(capture("levelstart.plhs").captured, Names{"a.plhs"});

    // The image of another level is written, but a folder is in the way of its sheet document.
    const std::string document = "_export/road/sprites/captures/a.pshs";
    renameFile(document, "aside");
    makeFolder(document);
    EXPECT_EQ(capture("levelend.plhs").failed, Names{"a.plhs"});
    renameFile(document, "folder aside");
    // The content is again that of the first capture. If the record of that capture had outlived
    // the failed one, nothing would be captured here and the image of the other level would
    // remain.
    EXPECT_EQ(capture("levelstart.plhs").captured, Names{"a.plhs"});
    levels::clearSheets();
}

}  // namespace

}  // namespace ruxi
