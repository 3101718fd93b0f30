/*
 * Checks that the list of saved drawings and the folders on disk keep agreeing when the list is
 * lost, a folder is copied in, changes overlap or a save fails. write() saves a document and waits
 * for the file work, names() reads the list through a new SavedDrawings, and start() plays the
 * next run of the app on the same home. Tests that skip write() must call finishFileWork()
 * themselves before they look at the result.
 */
#include "app/drawings/saved_drawings.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "app/drawings/document_writer.h"
#include "app/drawings_fixture.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/files/file_work.h"
#include "lib/start/set_up.h"

namespace ruxi {

namespace {

namespace fs = std::filesystem;

struct SavedDrawingsTest : testing::Test {
    const fs::path home = fs::path(testing::TempDir()) / "ruxi-saved-drawings";
    std::optional<Engine> engine;

    SavedDrawingsTest() { start(); }
    // The old engine ends before the new one opens the same home, so what the new one knows comes
    // from the files.
    void start() {
        engine.reset();
        engine.emplace(Options{.headless = true, .home = home});
        setUpApp({});
    }
    static bool write(Document document) {
        bool isSafe = false;
        writeDocument(std::move(document), [&isSafe](bool answer) { isSafe = answer; });
        // The answer is written to a local variable, so the callback has to have run before this
        // method returns.
        finishFileWork();
        return isSafe;
    }
    // Newest first.
    static std::string names() {
        std::string text;
        const SavedDrawings drawings;
        for (const SavedDrawing& drawing : drawings.all()) text += drawing.name() + " ";
        return text;
    }
};

TEST_F(SavedDrawingsTest, ALostListIsRebuiltFromWhatTheFoldersSay) {
    struct Case {
        SavedDrawing entry;
        const char* description;
        bool hasStrokes, isSigned;
    };
    // Each entry has to be found again from its folder and data.json alone. The fourth is the
    // fullest: "dw_17" in fromTpl gives back the id 17 and the mark that it was uploaded. The last
    // has neither type nor strokes.
    const Case cases[] = {
        {{"data/finished/", "tutorial_draw"}, R"({"info":{"type":"tutorial_draw"}})", true, true},
        {{"data/unfinished/", "temp"}, R"({"info":{"type":"tutorial_draw"}})", true, false},
        {{"data/contest/", "remote_vs_draw"}, R"({"info":{"type":"remote_vs_draw"}})", true, true},
        {{"data/download/", "tutorial_draw", true, "17"},
         R"({"info":{"type":"tutorial_draw"},"fromTpl":"dw_17"})",
         true,
         true},
        {{"data/car/"}, R"({"info":{}})", false, false},
    };
    for (const Case& each : cases) {
        Document document{each.entry, {{"data.json", each.description}}, each.isSigned};
        if (each.hasStrokes) document.files.push_back({"draw.pack", "\x02"});
        ASSERT_TRUE(write(document));
    }
    // With the list gone, the next SavedDrawings has to build it from the folders.
    ASSERT_TRUE(deleteFile("saved.data_c"));
    const SavedDrawings rebuilt;
    ASSERT_EQ(rebuilt.all().size(), std::size(cases));
    for (const Case& each : cases) {
        SCOPED_TRACE(each.entry.dataDir);
        // Looked up by folder, because the order of a rebuilt list is not part of the promise.
        const auto found = std::ranges::find(rebuilt.all(), each.entry.dataDir, &SavedDrawing::dataDir);
        ASSERT_NE(found, rebuilt.all().end());
        EXPECT_EQ(found->type, each.entry.type);
        EXPECT_EQ(found->uploaded, each.entry.uploaded);
        EXPECT_EQ(found->id, each.entry.id);
    }
}

TEST_F(SavedDrawingsTest, AFolderWithoutAnEntryComesBackInTheNextRun) {
    for (const char* name : {"a", "binned"}) keepDrawing(name, {});
    // Removed on purpose, so the next start must not bring it back.
    ASSERT_TRUE(SavedDrawings().remove({"data/binned/"}));
    // Of the three copies the first one alone is taken up. A name with "@new", a byte that is not
    // UTF-8 and the empty folder made below stay out of the list.
    for (const char* name : {"a (副本)", "a@new", "\xff"})
        fs::copy(home / "documents/data/a", home / "documents/data" / name);
    makeFolder("data/empty");
    start();
    EXPECT_EQ(names(), "a (副本) a ");
}

TEST_F(SavedDrawingsTest, WhatOtherVersionsWroteIsKept) {
    // Holds a field this program does not use, an element that is not an object, and an id written
    // as a number.
    Data.save("saved.data",
              Json::parse(R"([{"name":"a","uploaded":false,"stars":3},"what",{"name":"b","id":7}])"));
    SavedDrawings drawings;
    ASSERT_TRUE(write({{"data/a/", "tutorial_draw"}, {{"data.json", "{}"}}}));
    ASSERT_TRUE(drawings.markUploaded({"data/a/"}));
    ASSERT_TRUE(drawings.moveToNewest(drawings.findById("7").value()));
    // The file runs from oldest to newest, so "b" moves to the end. "stars" and "what" survive,
    // and the id stays a number although it was looked up as text.
    EXPECT_EQ(
        encodeJson(Data.loadJson("saved.data").value()),
        R"(["what",{"name":"a","uploaded":true,"stars":3,"type":"tutorial_draw"},{"name":"b","id":7,"uploaded":false}])");
}

TEST_F(SavedDrawingsTest, ChangesThatOverlapAreAllKept) {
    keepDrawing("old", {});
    SavedDrawings gallery;
    // Four million bytes for each picture keep the writer busy while the removal below comes in.
    const Pixels large{1000, 1000, std::vector<unsigned char>(1000 * 1000 * 4, 99)};
    for (const char* dataDir : {"data/a/", "data/b/"})
        writeDocument({{dataDir}, {{"thumb.png", large}}}, [](bool) {});
    // `gallery` was opened before the two new drawings. If it wrote back the list it read then,
    // they would be lost.
    ASSERT_TRUE(gallery.remove({"data/old/"}));
    finishFileWork();
    EXPECT_EQ(names(), "b a ");
}

TEST_F(SavedDrawingsTest, WhatWasWrittenLeavesTheMemory) {
    const auto pictures = std::make_shared<bool>(true);
    SavedDrawings::enter(
        {"data/a/"}, SavedDrawings::Order::filesFirst, [pictures] { return *pictures; }, [](bool) {});
    finishFileWork();
    // The callbacks hold the pictures. A count of 1 means that the finished work has let go of its
    // copy.
    EXPECT_EQ(pictures.use_count(), 1);
}

TEST_F(SavedDrawingsTest, AFailedSaveLeavesFolderAndListAsTheyWere) {
    for (const char* dataDir : {"data/a/", "data/b/"}) ASSERT_TRUE(write({{dataDir}, {{"data.json", "1"}}}));
    // The empty picture makes the save fail although data.json itself could be written. "data/a/"
    // must keep its old contents, and "data/new/" must leave neither a folder nor an entry.
    for (const char* dataDir : {"data/a/", "data/new/"})
        EXPECT_FALSE(write({{dataDir}, {{"data.json", "2"}, {"thumb.png", std::optional<Pixels>()}}}));
    EXPECT_EQ(readFile("data/a/data.json"), "1");
    EXPECT_EQ(listFolder("data"), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(names(), "b a ");
}

// Unlisted and not marked for deletion, it would be back at the next start.
TEST_F(SavedDrawingsTest, ADrawingThatCannotGoForGoodStays) {
    for (const char* name : {"a", "b", "c"}) keepDrawing(name, {});
    // A folder with something in it stands where the temporary file of the delete list belongs, so
    // that list cannot be written.
    fs::create_directories(home / "documents/delete.data_c@tmp/in the way");
    EXPECT_FALSE(SavedDrawings().remove({"data/b/"}));
    EXPECT_EQ(names(), "c b a ");
}

}  // namespace

}  // namespace ruxi
