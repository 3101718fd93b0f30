/*
 * Packs and unpacks zips as work beside the main thread, and checks that a zip is unpacked as a
 * whole or not at all. Sound zips are packed by the engine, while the hostile and damaged ones are
 * made with libzip or by changing bytes. Answers arrive during pollFileWork(), so the tests have
 * to keep polling until one is there.
 */
#include <sys/stat.h>
#include <zip.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/files/file_work.h"
#include "engine/files/zip.h"
#include "files_fixture.h"

namespace ruxi {
namespace {

namespace fs = std::filesystem;

struct ZipPart {
    std::string name;
    std::string bytes = "x";
    // A Unix file mode, for entries such as links; 0 leaves the attributes as libzip sets them.
    zip_uint32_t mode = 0;
};

class FilesZipTest : public FilesTest {
  protected:
    // A zip as a stranger may make it.
    void makeZip(const std::vector<ZipPart>& parts) {
        zip_t* zip = zip_open(fullPath("in.zip")->c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const ZipPart& part : parts) {
            // The 0 leaves the bytes with the caller. libzip reads them in zip_close(), so the
            // parts have to live until then.
            zip_source_t* source = zip_source_buffer(zip, part.bytes.data(), part.bytes.size(), 0);
            const auto index = static_cast<zip_uint64_t>(zip_file_add(zip, part.name.c_str(), source, 0));
            // Stored without compression, so that a test can find and change the content in the
            // zip's bytes.
            zip_set_file_compression(zip, index, ZIP_CM_STORE, 0);
            // Zips made on Unix keep the file mode in the upper 16 of the 32 attribute bits.
            if (part.mode) zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, part.mode << 16);
        }
        ASSERT_EQ(zip_close(zip), 0);
    }

    // Starts the work and polls until it has answered. With 10000 ticks of at least a millisecond
    // it waits ten seconds or more before it gives up.
    ZipAnswer answerOf(const std::function<void(ZipDone)>& ask) {
        ZipAnswer answer;
        bool isAnswered = false;
        ask([&](const ZipAnswer& given) {
            answer = given;
            isAnswered = true;
        });
        EXPECT_FALSE(isAnswered) << "the answer comes in a later tick";
        for (int tick = 0; tick < 10000 && !isAnswered; ++tick) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            pollFileWork();
        }
        EXPECT_TRUE(isAnswered);
        return answer;
    }
    ZipAnswer unpack(const ZipUnpacking& unpacking) {
        return answerOf([&](ZipDone done) { unpackZip(unpacking, done); });
    }
};

TEST_F(FilesZipTest, PacksAndUnpacks) {
    ASSERT_TRUE(makeFolder("data/7") && writeFile("data/7/1.png", std::string(100000, 'p')));
    ASSERT_TRUE(writeFile("画.json", "{}"));
    const ZipPacking packing{
        .zip = "out.zip", .zipFolder = Folder::caches, .files = {"data/7/1.png", "画.json"}};
    EXPECT_FALSE(answerOf([&](ZipDone done) { packZip(packing, done); }).failed);

    const ZipAnswer answer = unpack(
        {.zip = "out.zip", .zipFolder = Folder::caches, .into = "new/place", .intoFolder = Folder::caches});
    EXPECT_FALSE(answer.failed);
    // The names come back in the order in which they were packed.
    EXPECT_EQ(answer.names, packing.files);
    EXPECT_EQ(readFile("new/place/data/7/1.png", Folder::caches), std::string(100000, 'p'));
    EXPECT_EQ(readFile("new/place/画.json", Folder::caches), "{}");

    const ZipPacking lacking{.zip = "lacking.zip", .files = {"画.json", "missing"}};
    EXPECT_TRUE(answerOf([&](ZipDone done) { packZip(lacking, done); }).failed);
    // The first file could be packed, but the failure at the second must leave no half zip.
    EXPECT_FALSE(fileExists("lacking.zip"));
}

TEST_F(FilesZipTest, HostileZipsWriteNothing) {
    fs::create_symlink(root / "outside", *fullPath("") + "/out");
    ASSERT_TRUE(makeFolder("folder") && writeFile("kept", "old"));
    std::vector<ZipPart> tooMany;
    for (int i = 0; i < 1001; ++i) tooMany.push_back({std::to_string(i)});
    struct Case {
        const char* what;
        std::vector<ZipPart> parts;
    };
    // The cases begin with a harmless "kept", or, with too many parts, hold 1001 entries.
    // Unpacking that wrote before it had checked every part would replace the "old" in that file.
    // Some pairs are harmful only together: "a" can't be both a file and a folder, and "a/b" and
    // "a//b" are the same place.
    const Case cases[] = {
        {"climbs out", {{"kept"}, {"../outside"}}},
        {"climbs out further in", {{"kept"}, {"a/../../x"}}},
        {"absolute", {{"kept"}, {(root / "outside/x").string()}}},
        {"through a link that is there", {{"kept"}, {"out/x"}}},
        {"a link of its own", {{"kept"}, {"link", root / "outside", S_IFLNK | 0777}}},
        {"a file as folder", {{"kept"}, {"a"}, {"a/b"}}},
        {"the same file twice", {{"kept"}, {"a/b"}, {"a//b"}}},
        {"a folder's place", {{"kept"}, {"folder"}}},
        {"an endless name", {{"kept"}, {std::string(300, 'n')}}},
        {"too many", tooMany},
        {"too large", {{"kept"}, {"large", std::string(2000000, 'x')}}},
    };
    const auto before = listTree("")->files;
    for (const Case& each : cases) {
        makeZip(each.parts);
        EXPECT_TRUE(unpack({.zip = "in.zip", .mostBytes = 1000000}).failed) << each.what;
        // Removed before the comparison, as the list of files was taken before there was a zip.
        deleteFile("in.zip");
        EXPECT_EQ(listTree("")->files, before) << each.what;
        EXPECT_EQ(readFile("kept"), "old") << each.what;
    }
    // Neither the link made above nor the one inside a zip has led a file out here.
    EXPECT_TRUE(fs::is_empty(root / "outside"));
    EXPECT_TRUE(listFolder("", Folder::temporary)->empty());
}

TEST_F(FilesZipTest, DamagedZipsWriteNothing) {
    makeZip({{"first"}, {"second", "some longer content"}});
    const std::string whole = *readFile("in.zip");
    const std::size_t content = whole.find("some longer");
    // "PK\1\2" begins an entry of the directory at the end of the zip; the second one belongs to
    // "second".
    const std::size_t directory = whole.find("PK\1\2", whole.find("PK\1\2") + 1);
    std::string changed = whole;
    // The content no longer fits the checksum kept in the zip.
    changed[content] = 'S';
    std::string lying = whole;
    // The unpacked size stands 24 bytes into the entry, lowest byte first. The content has 19
    // bytes and is now said to have 3.
    lying[directory + 24] = 3;  // the size it tells, less than what comes
    for (const std::string& bytes :
         {changed, lying, whole.substr(0, whole.size() / 2), std::string("no zip")}) {
        ASSERT_TRUE(writeFile("in.zip", bytes));
        EXPECT_TRUE(unpack({.zip = "in.zip", .into = "new"}).failed);
        // The first part is whole in the changed and the lying zip, yet not even the folder may be
        // made.
        EXPECT_FALSE(fileExists("new"));
    }
    EXPECT_TRUE(unpack({.zip = "missing.zip"}).failed);
}

}  // namespace
}  // namespace ruxi
