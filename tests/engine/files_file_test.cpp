#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/base/error.h"
#include "files_fixture.h"

namespace ruxi {
namespace {

namespace fs = std::filesystem;

using FilesFileTest = FilesTest;

TEST_F(FilesFileTest, NamesStayInTheirFolder) {
    const fs::path documents = *fullPath("");
    std::ofstream(root / "outside/secret") << "secret";
    ASSERT_TRUE(makeFolder("data"));
    fs::create_symlink(root / "outside", documents / "out");
    fs::create_symlink(root / "outside/new", documents / "dangling");
    fs::create_symlink("data", documents / "inner");

    const std::string refused[] = {"/etc/passwd",          "../outside/secret", "data/../../x", "data/..",
                                   std::string("a\0b", 3), "out/secret",        "out",          "dangling"};
    for (const std::string& name : refused) {
        EXPECT_FALSE(fullPath(name)) << name;
        EXPECT_FALSE(readFile(name)) << name;
        EXPECT_FALSE(writeFile(name, "x")) << name;
        EXPECT_FALSE(saveFile(name, "x")) << name;
    }
    EXPECT_FALSE(fs::exists(root / "outside/new"));
    EXPECT_TRUE(writeFile("inner/..dots..", "x"));
    EXPECT_EQ(readFile("data//./..dots.."), "x");
    EXPECT_THROW(writeFile("x", "x", Folder::resource), ProgramError);

    EXPECT_TRUE(deleteTree("", Folder::documents, true));
    EXPECT_TRUE(listFolder("")->empty());
    EXPECT_TRUE(fs::exists(root / "outside/secret")) << "links are removed, not followed";
}

TEST_F(FilesFileTest, StartEmptiesOnlyTheTemporaryFolder) {
    for (Folder folder : {Folder::documents, Folder::temporary, Folder::caches}) {
        ASSERT_TRUE(writeFile("kept", "x", folder));
    }
    ASSERT_TRUE(setBaseFolders(root / "home", root / "resource"));
    EXPECT_TRUE(fileExists("kept"));
    EXPECT_TRUE(fileExists("kept", Folder::caches));
    EXPECT_TRUE(listFolder("", Folder::temporary)->empty());
}

TEST_F(FilesFileTest, CopiesOfTheProgramHaveFoldersOfTheirOwn) {
    setenv("XDG_DATA_HOME", (root / "share").c_str(), 1);
    setenv("XDG_CACHE_HOME", (root / "cache").c_str(), 1);
    ASSERT_TRUE(setBaseFolders("", root / "resource"));
    const auto first = fullPath("");
    const pid_t second = fork();
    if (second == 0) {
        const bool isSet = setBaseFolders("", root / "resource");
        _exit(isSet && fullPath("") != first ? 0 : 1);
    }
    int status = 1;
    waitpid(second, &status, 0);
    EXPECT_EQ(status, 0);
    ASSERT_TRUE(setBaseFolders("", root / "resource"));
    EXPECT_EQ(fullPath(""), first) << "free again for the next start";
    unsetenv("XDG_DATA_HOME");
    unsetenv("XDG_CACHE_HOME");
}

}  // namespace
}  // namespace ruxi
