/*
 * Drives archives, settings, the course table, animation tracks and popups, then checks what lies
 * on disk or what a callback was told. The archive cases work on files in the temporary folder;
 * the popup cases tap objects by name and read a captured variable. The app is set up before each
 * test body runs. Inside a body the steps build on each other, so a later check often relies on
 * what an earlier build, save or tap left behind.
 */
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/text.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/start/set_up.h"
#include "lib/storage/data_manager.h"
#include "lib/ui_fixture.h"
#include "spare/archive/archive_tools.h"
#include "spare/game/animation_player.h"
#include "spare/models/setting_box.h"
#include "spare/models/tables.h"
#include "spare/popups/gallery_entry_select.h"
#include "spare/popups/share.h"
#include "spare/popups/test_level_select.h"

namespace ruxi::spare {
namespace {

// The base is built first, so engine exists when play binds to it; setUpApp runs last, in the
// constructor body.
struct StoresAndPopupsTest : UiTest {
    Play play{engine};
    StoresAndPopupsTest() { setUpApp({}); }
    void tapOn(const std::string& name) {
        play.line("tap \"" + name + "\"");
        engine.advance(800);
    }
};

TEST_F(StoresAndPopupsTest, AnArchiveIsBuiltFromListsGrowsAndGivesItsFilesBack) {
    using Names = std::vector<std::string>;
    const std::filesystem::path top = fullPath("", Folder::temporary).value();
    makeFolder("in/deep", Folder::temporary);
    // Each file holds its own name, so text read back from an archive tells which source file it
    // came from.
    for (const std::string name : {"a.png", "b.old.png", "deep/c.png", "d.txt"})
        writeFile("in/" + name, name, Folder::temporary);
    const std::string path = top / "data.bin";
    const ArchiveOptions options{.key = "secret"};
    // Returns the names in whatever archive lies at path afterwards, so a failed build shows the
    // previous archive's names.
    const auto packed = [&](ArchiveRecipe recipe) {
        recipe.baseDir = top / "in";
        recipe.output = path;
        recipe.options = options;
        recipe.noOverwriteAlert = true;
        buildArchive(recipe);
        engine.advance(600);
        return Archive::open(path, options).value().names();
    };
    // b.old.png is in neither this result nor the next: a name with two dots does not match png
    // here, yet does not survive excluding png either.
    EXPECT_EQ(packed({.include = {"png"}}), (Names{"a.png", "deep/c.png"}));
    EXPECT_EQ(packed({.exclude = {"png"}}), Names{"d.txt"});
    // One missing file fails the whole build although a.png exists; d.txt is what the previous
    // build left in place.
    EXPECT_EQ(packed({.fileList = Names{"a.png", "missing"}}), Names{"d.txt"});

    EXPECT_TRUE(appendFileTo(path, "more/e.png", top / "in/a.png", options.key));
    // Refused in turn are a name already packed, a key other than the archive's and a name that
    // climbs out of the root.
    EXPECT_FALSE(appendData(path, "d.txt", "again", options.key));
    EXPECT_FALSE(appendData(path, "f.txt", "unreadable", "another"));
    EXPECT_FALSE(appendData(path, "../f.txt", "outside", options.key));
    const Archive archive = Archive::open(path, options).value();
    EXPECT_EQ(archive.read("d.txt"), "d.txt");
    // Extraction drops the folder part, so more/e.png lands directly in top, with the text of
    // in/a.png it was appended from.
    EXPECT_TRUE(extract(archive, "more/e.png", top));
    EXPECT_EQ(readFile("e.png", Folder::temporary), "a.png");
}

TEST_F(StoresAndPopupsTest, AnArchiveIsReplacedOnlyAfterAskingAndOnlyByAWholeOne) {
    const std::filesystem::path top = fullPath("", Folder::temporary).value();
    for (const char* name : {"a.png", "b.png", "data.bin"}) writeFile(name, "old", Folder::temporary);
    std::vector<bool> results;
    // The output lies inside baseDir, so it is include that keeps data.bin out of its own archive;
    // excludeCheck drops b.png, which leaves a.png.
    ArchiveRecipe recipe{.baseDir = top,
                         .output = top / "data.bin",
                         .fileList = {{"a.png", "missing.png"}},
                         .include = {"png"},
                         .excludeCheck = [](const std::filesystem::path& path) { return path.stem() == "b"; },
                         .onComplete = [&](bool isBuilt) { results.push_back(isBuilt); }};
    // recipe is captured by reference, so edits between calls count. alert-1 agrees to the
    // overwrite and alert-2 declines it.
    const auto answer = [&](const char* button) {
        buildArchive(recipe);
        engine.advance(600);
        tapOn(button);
    };
    answer("alert-1");
    recipe.fileList.reset();
    answer("alert-2");
    // The old content has to outlast both the agreed build that lacked missing.png and the
    // declined one.
    EXPECT_EQ(readFile("data.bin", Folder::temporary), "old");
    answer("alert-1");
    EXPECT_EQ(results, (std::vector{false, false, true}));
    EXPECT_EQ(Archive::open(recipe.output).value().names(), std::vector<std::string>{"a.png"});

    makeFolder("folder", Folder::temporary);
    recipe.output = top / "folder";
    answer("alert-1");
    // The last result was true before this call, so false shows that onComplete ran again. A
    // folder is not replaced, and no temporary file stays beside it.
    EXPECT_FALSE(results.back() || fileExists("folder@tmp", Folder::temporary));
}

TEST_F(StoresAndPopupsTest, ASettingLastsUnlessItWasTamperedWith) {
    SettingBox box = userSettings("key");
    box.values = {{"open_app_times", 3}, {"enter_home_scene_times", 5}};
    ASSERT_TRUE(box.save());
    Json stored = Data.loadJson("user.box").value();
    // Changing the first element alone breaks the entry: loading gives 0, neither 99 nor 3, while
    // the untouched entry keeps its 5.
    stored["open_app_times"][0] = 99;
    Data.save("user.box", stored);
    EXPECT_EQ(userSettings("key").values, (Json{{"enter_home_scene_times", 5}, {"open_app_times", 0}}));
}

TEST_F(StoresAndPopupsTest, TheCourseTableHoldsTheEditionAndTheFreeCar) {
    const auto courses = allCourses("");
    EXPECT_EQ(courses.size(), 8u);
    EXPECT_TRUE(courses.at("car_free").isFree);
    EXPECT_EQ(courses.at("1").info.name, "animal");
}

TEST_F(StoresAndPopupsTest, ResettingATrackLeavesTheOthersPlaying) {
    const Ref<SpineAnimation> view = create<SpineAnimation>("walker");
    animation_player::play(*view, "walk");
    // The last argument is the track. Left out, it is 0, for reset as well, so only the first walk
    // stops.
    animation_player::play(*view, "walk", {.loop = true}, 1);
    animation_player::reset(*view);
    EXPECT_EQ(view->getCurrentName(0), "");
    EXPECT_EQ(view->getCurrentName(1), "walk");
}

TEST_F(StoresAndPopupsTest, TheCardAndTheLevelListGoAndTellTheChoice) {
    Context scene;
    std::string told;
    // word is copied into the callback because the parameter is gone once tell returns; told is
    // shared by reference.
    const auto tell = [&](std::string word) { return [&told, word] { told = word; }; };
    for (const std::string choice : {"close", "redraw", "redraw2", "go"}) {
        const auto card =
            create<GalleryEntrySelect>({tell("close"), tell("redraw"), tell("redraw2"), tell("go")}, scene);
        tapOn(choice);
        EXPECT_EQ(told, choice);
        EXPECT_TRUE(card->isRemoved());
    }
    const Ref<Group> list = createTestLevelList([&](int number) { told = std::to_string(number); });
    tapOn("35");
    EXPECT_EQ(told, "35");
    EXPECT_TRUE(list->isRemoved());
}

TEST_F(StoresAndPopupsTest, SharingAsksAGrownUpOnce) {
    int shared = 0;
    Share share([&] { ++shared; });
    share.share({"a.png"});
    EXPECT_EQ(shared, 0);
    const auto factor = [](const char* name) { return std::stoi(findShown(name).as<Text>()->text()); };
    // The product is typed from its first digit, and the share goes through on the last one
    // without a confirming key.
    for (const char digit : std::to_string(factor("num1") * factor("num2")))
        tapOn(std::string("calculater/") + digit);
    EXPECT_EQ(shared, 1);
    share.share({"b.png"});
    EXPECT_EQ(shared, 2);
}

}  // namespace
}  // namespace ruxi::spare
