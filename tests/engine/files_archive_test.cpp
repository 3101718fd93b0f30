/*
 * Writes resource archives, with a key and without, and reads them back through the same calls
 * that read the resource folder. Handmade bytes then show which archives are opened and how many
 * entries they yield. The place that resources come from outlasts a single call, so the fixture
 * sets it back to the folder after a test.
 */
#include <fstream>

#include "engine/base/error.h"
#include "engine/files/archive.h"
#include "files_fixture.h"

namespace ruxi {
namespace {

class FilesArchiveTest : public FilesTest {
  protected:
    ~FilesArchiveTest() override { serveResourcesFromFolder(); }

    std::string path(const char* name = "data.bin") { return root / "resource" / name; }
    void put(const std::string& bytes) { std::ofstream(path(), std::ios::binary) << bytes; }
    // Gives 999 for an archive that isn't opened, to tell it from one that opens with 0 entries.
    std::size_t entriesOf(const std::string& bytes) {
        put(bytes);
        const auto archive = Archive::open(path());
        return archive ? archive->size() : 999;
    }
};

TEST_F(FilesArchiveTest, ServesTheResourceFolderAlone) {
    std::ofstream(root / "resource/loose.json") << "loose";
    // The length is given because the text holds a zero byte, which would otherwise end it after
    // two characters.
    const std::string binary("a\n\0b", 4);
    for (const ArchiveOptions& options : {ArchiveOptions{}, ArchiveOptions{.key = "abcdefgh1234"}}) {
        serveResourcesFromFolder();
        EXPECT_EQ(readFile("loose.json", Folder::resource), "loose");
        {
            ArchiveWriter writer(path(), options);
            ASSERT_TRUE(writer.add("assets/a.png", binary) && writer.add("empty", ""));
            // The name is added a second time on purpose: the later bytes are the ones read back.
            ASSERT_TRUE(writer.add("assets/a.png", binary + "later") && writer.finish());
        }
        EXPECT_TRUE(serveResourcesFromArchive("data.bin", options));
        EXPECT_EQ(readFile("assets/a.png", Folder::resource), binary + "later");
        EXPECT_EQ(readFile("empty", Folder::resource), "");
        EXPECT_TRUE(fileExists("empty", Folder::resource));
        EXPECT_FALSE(fileExists("loose.json", Folder::resource));
        EXPECT_FALSE(readFile("loose.json", Folder::resource));
        using Names = std::vector<std::string>;
        EXPECT_EQ(listFolder("", Folder::resource), (Names{"assets", "empty"}));
        EXPECT_EQ(listFolder("assets", Folder::resource, ".png"), Names{"a.png"});
        // "asset" begins the name of an entry but is no folder in the archive, so there is no
        // list, not even an empty one.
        EXPECT_FALSE(listFolder("asset", Folder::resource));
    }
    EXPECT_FALSE(serveResourcesFromArchive("data.bin", {.key = ""}));
    EXPECT_FALSE(readFile("loose.json", Folder::resource)) << "no way back to the folder";
    EXPECT_TRUE(serveResourcesFromArchive("data.bin", {.key = "another"}));
    // With the wrong key the archive still opens, but its entries are not found under their names.
    EXPECT_FALSE(readFile("empty", Folder::resource));
}

TEST_F(FilesArchiveTest, ReadsItsFormAndRefusesDamage) {
    // After the first line comes the number of entries as eight hex digits, then for an entry its
    // name, its size in decimal and its bytes. Nothing parts the bytes from the next name: "xyz"
    // is the content of "a/b", and "c" begins the second entry. Cut after 28 bytes, the text ends
    // with that "c", so one entry is left. A damaged entry ends the reading and keeps those before
    // it, while a wrong head refuses the archive.
    const std::string whole = "ruxipemo\n00000002\na/b\n3\nxyzc\n10\n0123456789";
    constexpr std::size_t refused = 999;
    struct Case {
        std::string bytes;
        std::size_t entries;
    };
    const Case cases[] = {
        {whole, 2},
        {whole.substr(0, whole.size() - 1), 1},
        {whole.substr(0, 28), 1},
        {"ruxipemo\n0000000a\na\n0\n", 1},
        {"ruxipemo\n00000000\n", 0},
        {"ruxipemo\n00000001\na\n18446744073709551615\nxyz", 0},
        {"ruxipemo\n00000001\na\n-1\nxyz", 0},
        {"ruxipemo\r\n00000000\n", refused},
        {"another1\n00000000\n", refused},
        {"ruxipemo\n0000000A\n", refused},
        {"ruxipemo\n1\n", refused},
        {"", refused},
    };
    for (const Case& each : cases) EXPECT_EQ(entriesOf(each.bytes), each.entries) << each.bytes.substr(0, 60);
    // The last case left the file empty, so the good bytes are put back.
    put(whole);
    EXPECT_EQ(Archive::open(path())->read("c"), "0123456789");
}

TEST_F(FilesArchiveTest, UnfinishedArchiveLeavesTheOldOne) {
    put("old");
    {
        ArchiveWriter writer(path());
        EXPECT_TRUE(writer.add("a", "a"));
        EXPECT_THROW(writer.add("../a", "a"), ProgramError);
        // A name ends at the line break in the archive's form, so one inside a name would be read
        // as two lines.
        EXPECT_THROW(writer.add("a\nb", "a"), ProgramError);
    }
    EXPECT_EQ(readFile("data.bin", Folder::resource), "old");
    // The archive begun above has left no second file behind when its writer goes without
    // finish().
    EXPECT_EQ(listFolder("", Folder::resource)->size(), 1u);
}

}  // namespace
}  // namespace ruxi
