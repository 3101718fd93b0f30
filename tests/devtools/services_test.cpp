#include "app/drawings/document_writer.h"
#include "devtools/scenes.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "engine/files/zip.h"
#include "server/served_app.h"

namespace ruxi {

namespace {

struct ServicesTrialTest : ServedApp {
    void enterOwnScenes() override { devtools::enterDeveloperScenes(); }
};

TEST_F(ServicesTrialTest, EveryControlDoesItsPiece) {
    start({.scene = "services"});
    const std::string description = R"({"isFreeMode": true})";
    // The upload needs a saved drawing to send, so one is written before the script begins. Its
    // description has to come through unchanged.
    writeDocument({.entry = SavedDrawing::makeNew("", "free_"),
                   .files = {{"data.json", description},
                             {"draw.pack", "\x02"},
                             {"thumb.png", Pixels{1, 1, {0, 0, 0, 0}}}}},
                  [](bool) {});
    // Each tap is followed by a wait for what it brings, since the next one depends on it.
    // `prompt` is opened twice to take both answers: the first leads to "liked", the second to the
    // feedback form.
    play(R"(wait 100ms
            tap "older-upload"
            wait for text "uploaded"
            tap "older-download"
            wait for text "downloaded"
            tap "audit"
            wait for "recommend"
            tap "recommend"
            wait for "recommend"
            tap "ad"
            wait for "ad-icon"
            tap "banner"
            expect "banner sample"
            tap "moreapps"
            expect "moreapps-badge"
            tap "rate"
            expect "rate-badge"
            tap "prompt"
            wait 600ms
            tap "alert-1"
            expect text "liked"
            tap "prompt"
            wait 600ms
            tap "alert-2"
            wait 300ms
            expect "feedback")");
    // The flag from the drawing's description travels as a header of the upload.
    EXPECT_EQ(server.received("upload_data").at(0).headers.at("x-ruxi-ext1"), "isFreeMode");
    EXPECT_EQ(server.received("audit").at(0).body, "act=recommend&id=1");
    const SavedDrawings drawings;
    // One drawing was written above, the other came with the download, and both must have the same
    // three files and count as uploaded.
    ASSERT_EQ(drawings.all().size(), 2u);
    EXPECT_TRUE(drawings.all()[0].name().starts_with("free_"));
    EXPECT_EQ(readFile(drawings.all()[0].dataDir + "data.json"), description);
    for (const SavedDrawing& drawing : drawings.all()) {
        EXPECT_TRUE(drawing.uploaded);
        EXPECT_EQ(listFolder(drawing.folder()),
                  (std::vector<std::string>{"data.json", "draw.pack", "thumb.png"}));
    }
}

TEST_F(ServicesTrialTest, AZipOfAFewKilobytesDoesNotFillTheDisk) {
    start({.scene = "services"});
    // 40 << 20 is 41,943,040 bytes. Deflate shrinks a run of zeros about a thousandfold, so the
    // archive has only some forty kilobytes.
    writeFile("zeros", std::string(40 << 20, '\0'));
    packZip({.zip = "zip", .files = {"zeros"}}, [](const ZipAnswer&) {});
    // Packing is queued work and has to be done before the archive is read below.
    finishFileWork();
    server.share({{"data.json", "{}"},
                  {"thumb.png", *encodePng({1, 1, {0, 0, 0, 0}})},
                  {"custom.zip", readFile("zip").value()}});
    play("tap \"older-download\"\nwait for text \"failed\"");
    EXPECT_TRUE(SavedDrawings().all().empty());
}

}  // namespace

}  // namespace ruxi
