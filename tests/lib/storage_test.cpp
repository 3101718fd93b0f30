/*
 * These tests check what the program does about its disk and its files: warnings when space is
 * low, hints in many languages, resources from a folder or a packed archive, and the reading of
 * sheets and paths. Free space is passed in through a query function, so a full disk can be played
 * without having one. Files are written below a temporary home folder. The screen drawn from loose
 * files serves as the measure for the one drawn from the archive.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/files/archive.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/graphics/pictures.h"
#include "lib/start/set_up.h"
#include "lib/storage/storage_status.h"
#include "lib/system/path_info.h"
#include "test_run.h"

namespace ruxi {

namespace {

struct StorageTest : testing::Test {
    // Has to stay above the engine: members are initialised in the order of their declaration, and
    // the engine takes this path.
    const std::string home = testing::TempDir() + "ruxi-storage";
    Engine engine{{.headless = true, .home = home}};
    int passed = 0;

    // Answers the query at once with the given space. An empty value stands for a machine that
    // could not tell.
    void check(std::optional<double> free) {
        checkStorage([this] { ++passed; }, [free](const StorageAnswer& answer) { answer(free); });
    }
};

TEST_F(StorageTest, OnlyALowDiskHoldsTheStartUpAndNeverForGood) {
    // The limit lies between the two numbers used here: 201 passes at once, while 200 is still
    // low. An unknown amount passes as well.
    check(201);
    check(std::nullopt);
    EXPECT_EQ(passed, 2);
    // Time alone does not close the warning. The button and the back key each do, and each lets
    // the start-up go on exactly once.
    for (const char* way : {"tap \"alert-1\"", "key back"}) {
        const int before = passed;
        check(200);
        engine.advance(5000);
        EXPECT_EQ(passed, before);
        Play(engine).line(way);
        EXPECT_EQ(passed, before + 1);
    }
    // This query never answers. The start-up waits for a while and then goes on by itself, which
    // brings the count from 4 to 5.
    checkStorage([this] { ++passed; }, [](const StorageAnswer&) {});
    EXPECT_EQ(passed, 4);
    engine.advance(5000);
    EXPECT_EQ(passed, 5);
}

TEST_F(StorageTest, EachOutcomeHasItsOwnContinuation) {
    std::string outcomes;
    // The three values are enough, unknown and low. The first two continue without a question; the
    // third calls its continuation only when the alert is closed.
    for (const std::optional<double> free : {std::optional(201.0), {}, {200.0}})
        checkStorageThen([&] { outcomes += "low "; }, [&] { outcomes += "enough "; },
                         [free](const StorageAnswer& answer) { answer(free); });
    engine.advance(5000);
    EXPECT_EQ(outcomes, "enough enough ");
    Play(engine).line("tap \"alert-1\"");
    EXPECT_EQ(outcomes, "enough enough low ");
}

TEST_F(StorageTest, AFailedSaveIsBlamedOnTheDiskOnlyWhenThatIsFull) {
    // With 200 the hint names the disk, with 201 it speaks only of the save. In both cases the
    // continuation runs after the alert is closed.
    for (const auto& [free, hint] : {std::pair(200.0, &storageHint), {201.0, &saveHint}}) {
        showSaveFailure([this] { ++passed; }, [free](const StorageAnswer& answer) { answer(free); });
        engine.advance(1000);
        Play(engine).line("expect text \"" + translated(*hint) + "\"");
        Play(engine).line("tap \"alert-1\"");
    }
    EXPECT_EQ(passed, 2);
}

TEST_F(StorageTest, ThisMachineAnswers) {
    double free = 0;
    checkStorage([&] { free = 1; });
    EXPECT_EQ(free, 0);
    engine.advance(100);
    // The real disk decides here, so either outcome is right, as long as there is one. The answer
    // must not come within the call, as the check before shows.
    EXPECT_TRUE(free == 1 || findShown("alert"));
}

TEST_F(StorageTest, HintsSpeakTheLanguagesOfAllStores) {
    for (const char* code :
         {"ar", "ar_sa", "ca",    "zh_hans", "zh_hant", "da", "nl_nl", "en_au", "en_ca", "en_gb", "en_us",
          "en", "fi",    "fr_ca", "fr_fr",   "fr",      "cs", "de_de", "el",    "hi",    "hu",    "id",
          "it", "ja",    "ko",    "ms",      "no",      "pl", "pt_br", "pt_pt", "ro",    "hr",    "ru",
          "sk", "es_es", "es",    "es_mx",   "sv",      "th", "tr",    "he",    "uk",    "vi",    "nb_no"})
        for (const Translations* hint : {&storageHint, &saveHint}) {
            // The default text is the English one. A language whose text equals it has no
            // translation of its own, and the failure message names its code.
            const bool isEnglish = translated(*hint, code) == hint->at("default");
            EXPECT_EQ(isEnglish, std::string(code).starts_with("en")) << code;
        }
}

// Paper, a picture, and a sheet read as data.
Pixels showScreen(Engine& engine) {
    const Ref<Rect> ground = create<Rect>(768, 1024, 1536, 2048);
    repeatFill(*ground, "assets/images/bg_texture.jpg");
    const Ref<Image> logo = create<Image>("assets/images/logo/logo.png", 768, 600);
    // The picture is taken before both objects are removed, so the next call starts from the same
    // stage and the two results can be compared.
    const Pixels picture = engine.picture();
    ground->removeSelf();
    logo->removeSelf();
    return picture;
}

TEST_F(StorageTest, AScreenLooksTheSameFromAPackedBuild) {
    ASSERT_TRUE(setUpApp({}));
    const Pixels loose = showScreen(engine);

    const std::string packed = home + "/packed";
    std::filesystem::create_directories(packed);
    {
        // The writer lives in a block of its own and is gone before the archive is opened. The
        // files still come from the loose folder, because the base folders change only afterwards.
        ArchiveWriter writer(packed + "/data.bin", {.key = "a key"});
        for (const char* name :
             {"assets/image_info.json", "assets/images/bg_texture.jpg", "assets/images/logo/logo.png"})
            ASSERT_TRUE(writer.add(name, *readFile(name, Folder::resource)));
        ASSERT_TRUE(writer.finish());
    }
    ASSERT_TRUE(setBaseFolders(home, packed));
    EXPECT_FALSE(setUpApp({}));  // it has no key
    const std::string settings = home + "/settings.json";
    // The temporary stream closes at the end of this statement, so the settings are completely
    // written before setUpApp reads them.
    std::ofstream(settings) << R"({"archiveKey": "a key"})";
    ASSERT_TRUE(setUpApp({.settings = settings}));
    EXPECT_EQ(showScreen(engine).rgba, loose.rgba);
    // A file that is missing from the archive gives an empty result and no exception.
    EXPECT_FALSE(readFile("assets/images/nothing.png", Folder::resource));
    // Undoes the switch to the archive, so that whatever runs next in this process reads loose
    // files again.
    serveResourcesFromFolder();
}

TEST_F(StorageTest, RepeatedPicturesKeepTheirSizeUntilThePictureChanges) {
    const Ref<Rect> ground = create<Rect>(0, 0, 1536, 2048);
    const std::string paper = "assets/images/bg_texture.jpg";
    repeatFill(*ground, paper);
    EXPECT_EQ(ground->fill.effect.value("tilingX"), 1536 / recordedSize(paper)->width);
    EXPECT_EQ(ground->fill.effect.value("tilingY"), 2048 / recordedSize(paper)->height);
    // The narrower width has no effect on the tiling while the picture stays the same: it is still
    // 1536 divided by the picture's width.
    ground->setWidth(100);
    repeatFill(*ground, paper);
    EXPECT_EQ(ground->fill.effect.value("tilingX"), 1536 / recordedSize(paper)->width);
    EXPECT_THROW(repeatFill(*ground, "nothing.png"), ProgramError);
}

TEST_F(StorageTest, SheetsNameTheirFrames) {
    expectUnhandledErrors();
    // Frame numbers count from 1, so "hat" is the second frame, at x = 72. "gone" points to a
    // third frame that does not exist and is left out of the index.
    const std::string sheet = R"({"sheet": {"frames": [{"x": 4, "y": 4, "width": 64, "height": 32},
        {"x": 72, "y": 4, "width": 64, "height": 64}], "sheetContentWidth": 140, "sheetContentHeight": 72},
        "frameIndex": {"bow": 1, "hat": 2, "gone": 3}})";
    writeFile("stickers.json", sheet);
    // Asked for by the name of the picture, yet the data comes from the .json file beside it. The
    // name without an extension works too, as the last check shows.
    const std::optional<SheetInfo> info = getSheetInfo("stickers.png", Folder::documents);
    ASSERT_TRUE(info);
    EXPECT_EQ(info->sheet->frame(info->frameIndex.at("hat")).x, 72);
    EXPECT_FALSE(info->frameIndex.contains("gone"));
    // The same file now holds a number where a list of frames belongs. The result is empty, so the
    // first reading was not simply kept.
    writeFile("stickers.json", R"({"sheet": {"frames": 3}})");
    EXPECT_FALSE(getSheetInfo("stickers", Folder::documents));
}

TEST(PathInfoTest, PathsFallIntoParts) {
    // The folder keeps its final slash. The extension starts at the first dot of the file name, so
    // "x.tar.gz" gives ".tar.gz", while a dot in a folder name does not count.
    const struct {
        const char *path, *dirname, *filename, *basename, *extname;
    } cases[] = {
        {"assets/logo/logo.png", "assets/logo/", "logo.png", "logo", ".png"},
        {"x.tar.gz", "", "x.tar.gz", "x", ".tar.gz"},
        {"a.b/name", "a.b/", "name", "name", ""},
        {"folder/", "folder/", "", "", ""},
    };
    for (const auto& test : cases) {
        const PathInfo parts = pathinfo(test.path);
        EXPECT_EQ(parts.dirname, test.dirname);
        EXPECT_EQ(parts.filename, test.filename);
        EXPECT_EQ(parts.basename, test.basename);
        EXPECT_EQ(parts.extname, test.extname);
    }
}

}  // namespace

}  // namespace ruxi
