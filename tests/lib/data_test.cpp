/*
 * Runs the global Data against a real folder and compares what it returns with the raw files, so
 * that both the values and their form on disk are checked. The fixture opens Data before each
 * test, and a further open() within a test stands for the next start of the program. Names go in
 * without a suffix, while the enciphered form lies beside them with "_c" added. Several tests
 * first put the folder into a bad state by hand, with a damaged, blocked or half-written file, and
 * then check that no earlier gallery is lost.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "test_run.h"

namespace ruxi {

namespace {

// A gallery of so many drawings.
Json gallery(int count) {
    Json list = Json::array();
    // Each entry also carries the total, so a mixture of two saves equals no gallery of any size.
    for (int i = 0; i < count; ++i) list.push_back({{"name", "drawing" + std::to_string(i)}, {"of", count}});
    return list;
}

struct DataTest : testing::Test {
    DataTest() { open(); }
    // The constructor may call this because home, though declared further down, is initialised
    // before the constructor's body runs.
    void open(const std::string& key = "") {
        EXPECT_TRUE(setBaseFolders(home, ""));
        Data.open(key);
    }
    const std::string home = testing::TempDir() + "ruxi-data";
};

TEST_F(DataTest, TopLevelFilesAreEncipheredAndAllOthersPlain) {
    ASSERT_TRUE(Data.save("saved.data", gallery(3)));
    EXPECT_FALSE(fileExists("saved.data"));
    EXPECT_EQ(readFile("saved.data_c")->find("drawing"), std::string::npos);
    std::filesystem::create_directories(home + "/documents/data/abc");
    ASSERT_TRUE(Data.save("data/abc/data.json", gallery(1)));
    EXPECT_EQ(readFile("data/abc/data.json"), encodeJson(gallery(1)));
    ASSERT_TRUE(Data.save("caches", gallery(1), Folder::caches));
    EXPECT_EQ(readFile("caches", Folder::caches), encodeJson(gallery(1)));
    open();  // the next run
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(3));
    EXPECT_EQ(Data.loadJson("data/abc/data.json"), gallery(1));

    // With all set, files in subfolders are enciphered too, and the save removes the plain file of
    // the same name.
    Data.cryptConfig = {.all = true};
    ASSERT_TRUE(Data.save("data/abc/data.json", gallery(2)));
    EXPECT_FALSE(fileExists("data/abc/data.json"));
    EXPECT_EQ(Data.loadJson("data/abc/data.json"), gallery(2));
    Data.cryptConfig = {.enable = false};
    ASSERT_TRUE(Data.save("plain", gallery(1)));
    EXPECT_EQ(readFile("plain"), encodeJson(gallery(1)));
    // Data outlives the test, so the changed configuration has to be put back for the tests that
    // follow.
    Data.cryptConfig = {};
}

TEST_F(DataTest, TextsAreReadInEitherFormAndKeptUnderTheSameKey) {
    writeFile("list", "[1]");
    EXPECT_EQ(Data.readCompatibly("list"), "[1]");
    // Both forms now exist, and the enciphered one wins: "[2]" is read and not "[1]". readCrypt
    // takes the name as it stands and gets nothing from plain text.
    ASSERT_TRUE(Data.writeCrypt("list_c", "[2]"));
    EXPECT_EQ(Data.readCompatibly("list"), "[2]");
    EXPECT_EQ(Data.loadJson("list"), Json::array({2}));
    EXPECT_FALSE(Data.readCrypt("list"));
}

TEST_F(DataTest, NumbersAndTextsAreValuesNothingIsNone) {
    for (const Json& value : {Json(7), Json("7"), Json(0), Json(""), Json::object()}) {
        EXPECT_TRUE(Data.save("value", value));
        EXPECT_EQ(Data.loadJson("value"), value);
    }
    EXPECT_TRUE(Data.deleteCompatibly("value"));
    // Null and false mean that there is nothing to save. The refused save must not leave a file
    // either.
    for (const Json& value : {Json(), Json(false)}) EXPECT_FALSE(Data.save("value", value));
    EXPECT_FALSE(Data.existsCompatibly("value"));
}

TEST_F(DataTest, AFirstValueIsKeptUnlessItWasNotAskedFor) {
    EXPECT_FALSE(Data.loadJson("first"));
    EXPECT_FALSE(Data.existsCompatibly("first"));
    // The default 5 is stored as well as returned, so the second call finds it and ignores its own
    // default 6.
    EXPECT_EQ(Data.load("first", 5), 5);
    EXPECT_EQ(Data.load("first", 6), 5);
}

TEST_F(DataTest, APlainFileIsReadUntilTheNextSave) {
    writeFile("saved.data", encodeJson(gallery(2)));
    EXPECT_EQ(Data.load("saved.data", Json::array()), gallery(2));
    EXPECT_TRUE(Data.save("saved.data", gallery(3)));
    EXPECT_FALSE(fileExists("saved.data"));
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(3));
    writeFile("saved.data", encodeJson(gallery(2)));  // a save was broken off before its last step
    EXPECT_TRUE(Data.deleteCompatibly("saved.data"));
    EXPECT_FALSE(Data.existsCompatibly("saved.data"));
}

TEST_F(DataTest, TheKeyIsTheUsersOwnAndAnyLaterOneKeepsWhatWasSaved) {
    expectUnhandledErrors();
    struct stat facts;
    ASSERT_EQ(stat((home + "/documents/saved-data.key").c_str(), &facts), 0);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);
    Data.save("old", 1);
    // A value saved under the earlier key stays readable after a new key is given. "new" is
    // written under the given key alone, so opening without that key does not find it.
    open("from the settings");
    EXPECT_EQ(Data.loadJson("old"), 1);
    Data.save("new", 2);
    open();
    EXPECT_FALSE(Data.loadJson("new"));
}

TEST_F(DataTest, AKeyThatCannotBeReadIsNotReplaced) {
    expectUnhandledErrors();
    Data.save("saved.data", gallery(4));
    renameFile("saved-data.key", "hidden");
    // A folder in the key's place makes the name exist but the reading fail. That must not pass
    // for a first start, since a fresh key would make the old gallery unreadable for good.
    std::filesystem::create_directories(home + "/documents/saved-data.key");
    open();
    EXPECT_EQ(Data.load("saved.data", Json::array()), Json::array());
    EXPECT_FALSE(Data.save("saved.data", gallery(5)));
    deleteFile("saved-data.key");
    renameFile("hidden", "saved-data.key");
    open();
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(4));
}

TEST_F(DataTest, ADamagedGalleryIsSetAsideNotForgotten) {
    expectUnhandledErrors();
    // The second round needs a name of its own, "bad2", or it would overwrite the first damaged
    // copy.
    for (const char* name : {"saved.data_c.bad", "saved.data_c.bad2"}) {
        Data.save("saved.data", gallery(4));
        std::string damaged = *readFile("saved.data_c");
        damaged[30] ^= 1;  // any fixed byte would be the right one now and then
        writeFile("saved.data_c", damaged);
        EXPECT_EQ(Data.load("saved.data", Json::array()), Json::array());
        EXPECT_EQ(readFile(name), damaged);
    }
    // What a broken-off save left beside it takes its place.
    Data.save("saved.data", gallery(5));
    renameFile("saved.data_c", "saved.data_c@tmp");
    writeFile("saved.data_c", "");
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(5));
    // The second read shows that the recovery lasts and does not work just once.
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(5));
}

TEST_F(DataTest, AGalleryThatCannotBeReadIsNeitherSetAsideNorSavedOver) {
    Data.save("saved.data", gallery(4));
    renameFile("saved.data_c", "away");
    // A pipe has the right name but is no plain file, so the read fails without telling anything
    // about the contents.
    ASSERT_EQ(mkfifo(fullPath("saved.data_c")->c_str(), 0600), 0);
    EXPECT_EQ(Data.load("saved.data", Json::array()), Json::array());
    EXPECT_TRUE(Data.isUnreadable("saved.data"));
    EXPECT_FALSE(fileExists("saved.data_c.bad"));
    renameFile("away", "saved.data_c");
    // The refusal outlasts the cause: the file is back, but this list grew from the default. A
    // successful load lifts it, and the next save goes through.
    EXPECT_FALSE(Data.save("saved.data", gallery(1))) << "made from the empty list";
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(4));
    EXPECT_TRUE(Data.save("saved.data", gallery(5)));
}

TEST_F(DataTest, AMissingResourceGivesItsDefault) {
    ASSERT_TRUE(setBaseFolders(home, home));
    EXPECT_EQ(Data.load("missing.json", 5, Folder::resource), 5);
}

TEST_F(DataTest, ErrorReportsTellWhereAndNotWhat) {
    expectUnhandledErrors();
    // The closing brace is missing, so decoding fails at the very end, after all 15 bytes. The
    // message gives the place but not the name in the text.
    writeFile("secret.json", R"({"child": "Ada")");
    EXPECT_FALSE(Data.loadJson("secret.json"));
    EXPECT_EQ(app().config.errorMsg, "secret.json--> Data:load decode failed at 15 of 15 bytes");
}

TEST_F(DataTest, AFullDiskLeavesTheOldGallery) {
    ASSERT_TRUE(Data.save("saved.data", gallery(10)));
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // A write past the size limit raises SIGXFSZ, which would end the process. Ignored, it turns
    // into a failed write that save can report.
    signal(SIGXFSZ, SIG_IGN);
    // Just the soft limit is lowered. The hard one stays, so the usual limit can be set again
    // below.
    const rlimit full{2000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_FALSE(Data.save("saved.data", gallery(1000)));
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(10));
}

TEST_F(DataTest, AKeyThatTheFirstStartCouldNotSaveIsMadeLater) {
    expectUnhandledErrors();
    deleteFile("saved-data.key");
    std::filesystem::create_directories(home + "/documents/saved-data.key@tmp");  // as good as a full disk
    open();
    EXPECT_FALSE(Data.save("saved.data", gallery(1)));
    deleteFile("saved-data.key@tmp");
    // The key is made during this save. Reading the gallery after another open proves that the key
    // reached the disk too.
    EXPECT_TRUE(Data.save("saved.data", gallery(2)));
    open();
    EXPECT_EQ(Data.loadJson("saved.data"), gallery(2));
}

TEST_F(DataTest, AGallerySurvivesAKillAtAnyMomentOfASave) {
    int known = 1;
    ASSERT_TRUE(Data.save("saved.data", gallery(known)));
    // On a slow machine the first rounds end before any save does.
    for (int round = 0; round < 25 || (known == 1 && round < 400); ++round) {
        // The child saves ever larger galleries and never leaves its loop, so it cannot run on
        // into the parent's checks.
        const pid_t child = fork();
        if (child == 0)
            for (int count = known + 1;; ++count) Data.save("saved.data", gallery(count));
        // The wait grows from 1 ms by 0.7 ms a round, so the kills fall at different moments of a
        // save.
        usleep(1000 + 700 * round);
        kill(child, SIGKILL);
        // The child must be gone before the parent reads, or a save could still be under way.
        waitpid(child, nullptr, 0);
        const std::optional<Json> saved = Data.loadJson("saved.data");
        ASSERT_TRUE(saved);
        const int count = static_cast<int>(saved->size());
        EXPECT_GE(count, known);
        EXPECT_EQ(*saved, gallery(count));
        known = count;
    }
    // Without one completed save in a child the rounds would have proved nothing.
    EXPECT_GT(known, 1);
}

}  // namespace

}  // namespace ruxi
