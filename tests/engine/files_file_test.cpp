/*
 * Tests the file functions on a real file system, below a temporary root. Names, links and base
 * folders come first, then copies of the program side by side, then saving, listing and exchanging
 * folders. Much of it needs a second process: a forked child takes the part of another user,
 * another copy or a program that is killed, and answers through its exit status, a pipe or shared
 * memory. Children leave by _exit, so they don't run the test program's own ending.
 */
#include <signal.h>
#include <stdlib.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "engine/base/error.h"
#include "engine/base/start_failure.h"
#include "engine/files/folder_exchange.h"
#include "engine/files/mapped_file.h"
#include "files_fixture.h"

namespace ruxi {
namespace {

namespace fs = std::filesystem;

using FilesFileTest = FilesTest;

TEST_F(FilesFileTest, NamesStayInTheirFolder) {
    const fs::path documents = *fullPath("");
    std::ofstream(root / "outside/secret") << "secret";
    ASSERT_TRUE(makeFolder("data"));
    // One link leads out to a folder, one to a file that isn't there yet, and one stays inside.
    // The first two have to be refused, the third followed.
    fs::create_symlink(root / "outside", documents / "out");
    fs::create_symlink(root / "outside/new", documents / "dangling");
    fs::create_symlink("data", documents / "inner");

    // "data/.." is refused although it would end inside the folder. The name with a zero byte has
    // its length given, as system calls would read it as "a".
    const std::string refused[] = {"/etc/passwd",          "../outside/secret", "data/../../x", "data/..",
                                   std::string("a\0b", 3), "out/secret",        "out",          "dangling"};
    for (const std::string& name : refused) {
        EXPECT_FALSE(fullPath(name)) << name;
        EXPECT_FALSE(readFile(name)) << name;
        EXPECT_FALSE(writeFile(name, "x")) << name;
        EXPECT_FALSE(saveFile(name, "x")) << name;
    }
    // Writing through the dangling link would have created this file.
    EXPECT_FALSE(fs::exists(root / "outside/new"));
    EXPECT_TRUE(writeFile("inner/..dots..", "x"));
    EXPECT_EQ(readFile("data//./..dots.."), "x");
    // Writing to the resources is a mistake in the program and throws, unlike a bad name, which
    // gives false.
    EXPECT_THROW(writeFile("x", "x", Folder::resource), ProgramError);

    EXPECT_TRUE(deleteTree("", Folder::documents, true));
    EXPECT_TRUE(listFolder("")->empty());
    EXPECT_TRUE(fs::exists(root / "outside/secret")) << "links are removed, not followed";
}

TEST_F(FilesFileTest, StartEmptiesOnlyTheTemporaryFolder) {
    for (Folder folder : {Folder::documents, Folder::temporary, Folder::caches}) {
        ASSERT_TRUE(writeFile("kept", "x", folder));
    }
    // Setting the same folders again stands for the next start of the program.
    ASSERT_TRUE(setBaseFolders(root / "home", root / "resource"));
    EXPECT_TRUE(fileExists("kept"));
    EXPECT_TRUE(fileExists("kept", Folder::caches));
    EXPECT_TRUE(listFolder("", Folder::temporary)->empty());
}

TEST_F(FilesFileTest, WhatAnotherUserLeftInTheTemporaryFolderDoesNotStopTheStart) {
    const fs::path home = root / "family", left = home / "ruxi-temporary/left";
    fs::create_directories(left);
    std::ofstream(left / "file").put('x');
    // Without the right to write in this folder, even its owner can't delete the file in it.
    fs::permissions(left, fs::perms::owner_read | fs::perms::owner_exec);
    fs::permissions(home, fs::perms::all);
    // The child may run as another user, who has to pass through the root to reach its home.
    fs::permissions(root, fs::perms::group_exec | fs::perms::others_exec, fs::perm_options::add);
    const pid_t child = fork();
    if (child == 0) {
        constexpr uid_t nobody = 65534;
        // Exit status 2 tells a failed change of user from a failed start, which gives 1.
        if (geteuid() == 0 && setuid(nobody) != 0) _exit(2);  // root could delete anything
        const auto startsEmpty = [&] {
            return setBaseFolders(home, "") && listFolder("", Folder::temporary)->empty() &&
                   writeFile("new", "x", Folder::temporary);
        };
        // The second start finds the file "new" of the first and has to clear it away, beside what
        // can't be deleted.
        _exit(startsEmpty() && startsEmpty() ? 0 : 1);
    }
    int status = 1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
    // Gives the rights back so that the folder can be deleted after the test.
    fs::permissions(left, fs::perms::owner_all);
}

TEST_F(FilesFileTest, CopiesOfTheProgramHaveFoldersOfTheirOwn) {
    setenv("XDG_DATA_HOME", (root / "share").c_str(), 1);
    setenv("XDG_CACHE_HOME", (root / "cache").c_str(), 1);
    ASSERT_TRUE(setBaseFolders("", root / "resource"));
    const auto first = fullPath("");
    // The parent keeps its folders while the child asks for some, so the child has to be given
    // others.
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
    // The environment belongs to the whole process and would otherwise reach later tests.
    unsetenv("XDG_DATA_HOME");
    unsetenv("XDG_CACHE_HOME");
}

TEST_F(FilesFileTest, TheFirstCopyFindsTheWindowsThatAnEarlierRunHasOpened) {
    // Starts a copy and returns once its folders are set and, for a window, signed. The copy sends
    // a byte through the pipe when it is ready and then waits to be killed.
    const auto start = [this](bool isWindow) {
        int started[2] = {};
        EXPECT_EQ(pipe(started), 0);
        const pid_t copy = fork();
        if (copy == 0) {
            // Ends the copy after a minute if nobody kills it, for instance because the test
            // itself has died.
            alarm(60);
            const bool isSet = setBaseFolders(root / "home", "", CopyKind::further);
            if (isWindow) signFolders();
            if (isSet && write(started[1], "x", 1) == 1) pause();
            _exit(1);
        }
        // With the parent's writing end closed, a copy that fails and exits ends the pipe, so the
        // read below returns 0 and doesn't wait for good.
        close(started[1]);
        char byte = 0;
        EXPECT_EQ(read(started[0], &byte, 1), 1);
        close(started[0]);
        return copy;
    };
    const auto end = [](pid_t copy) {
        kill(copy, SIGKILL);
        // Waiting makes sure that the process is gone, and its locks with it, before the copies
        // are counted again.
        waitpid(copy, nullptr, 0);
    };
    const pid_t second = start(true), bigScreen = start(false), fourth = start(true);
    // The copy that didn't sign its folders is running too but isn't listed.
    EXPECT_EQ(copiesBeside(), (std::vector<int>{second, fourth}));
    end(second);
    EXPECT_EQ(copiesBeside(), std::vector<int>{fourth});
    end(fourth);
    const pid_t nextBigScreen = start(false);  // in the folders of the second window
    // The killed window had no chance to take back its sign. The copy now in its folders must not
    // pass for a window because of it.
    EXPECT_EQ(copiesBeside(), std::vector<int>());
    for (const pid_t copy : {bigScreen, nextBigScreen}) end(copy);
}

TEST_F(FilesFileTest, OnlyAHeldLockIsAnotherCopy) {
    // Neither can be opened for writing, whoever runs the test; the link not at all.
    fs::create_directories(root / "folder/lock");
    fs::create_directories(root / "link");
    fs::create_symlink("lock", root / "link/lock");
    for (const fs::path& home : {root / "folder", root / "link"}) {
        EXPECT_TRUE(setBaseFolders(home, root / "resource"));
        const pid_t second = fork();
        // The result itself is the exit status: false, a refusal, becomes the 0 expected below.
        if (second == 0) _exit(setBaseFolders(home, root / "resource"));
        int status = 1;
        waitpid(second, &status, 0);
        EXPECT_EQ(status, 0) << "a second copy is still kept out of " << home;
    }
}

TEST_F(FilesFileTest, AFolderThatCannotBeMadeIsNamed) {
    fs::create_directories(root / "other");
    // A file stands where the folder has to be made.
    std::ofstream(root / "other/documents") << "in the way";
    EXPECT_FALSE(setBaseFolders(root / "other", root / "resource"));
    EXPECT_NE(startFailure().find((root / "other/documents").string() + ": "), std::string::npos);
}

TEST_F(FilesFileTest, ResourcesAreLookedForInFixedPlaces) {
    for (const char* folder : {"resources", "usr/resources", "usr/share/ruxi-pintamo", "stick/resources",
                               "build/resources", "build/dev"})
        fs::create_directories(root / folder);
    // This file sets the build folder apart: from build/dev the resources one level up are taken,
    // but from usr/bin the folder usr/resources is passed over.
    std::ofstream(root / "build/dev/CMakeCache.txt").put('#');
    const std::pair<const char*, const char*> cases[] = {{"stick/program", "stick/resources"},
                                                         {"build/dev/program", "build/resources"},
                                                         {"build/dev/tests/program", "build/resources"},
                                                         {"usr/bin/program", "usr/share/ruxi-pintamo"}};
    for (const auto& [program, resources] : cases)
        EXPECT_EQ(findResources(root / program), (root / resources).string());
    // The root has a folder "resources", yet a program one level below it must not find it.
    EXPECT_FALSE(findResources(root / "downloads/program"));
}

TEST_F(FilesFileTest, ANamedPipeIsAFileThatCannotBeRead) {
    const std::string path = *fullPath("pipe");
    // Opening a pipe normally waits for someone at its other end. Nobody is there, so a call that
    // waited would hang the test.
    ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
    EXPECT_TRUE(fileExists("pipe"));
    EXPECT_FALSE(readFile("pipe"));
    EXPECT_FALSE(appendFile("pipe", "stroke"));
    EXPECT_TRUE(MappedFile(path).bytes().empty());
}

// A version of a file that shows whether it is whole.
std::string version(int number) {
    return std::to_string(number) + std::string(100000 + number % 7, '.') + "end";
}

// A child saves one version after another until it is killed at a random moment, 200 times over.
// The file must then hold the last version counted or the one after it.
TEST_F(FilesFileTest, SaveKilledAtAnyMomentLeavesTheOldOrTheNewFile) {
    struct Progress {
        std::atomic<int> saved;
        std::atomic<bool> hasBegun;
    };
    // Shared memory keeps the child's count after it is killed; ordinary memory would be the
    // child's own copy.
    void* shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto* progress = new (shared) Progress{};
    ASSERT_TRUE(saveFile("drawing", version(0)));
    // A fixed seed gives the same waiting times in every run, though not the same moments of
    // death.
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        progress->hasBegun = false;
        const pid_t saver = fork();
        if (saver == 0) {
            while (saveFile("drawing", version(progress->saved + 1))) {
                ++progress->saved;
                progress->hasBegun = true;
            }
            // Also set when a save fails, or the parent would wait forever for the beginning.
            progress->hasBegun = true;
            _exit(1);
        }
        while (!progress->hasBegun) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 3000));
        kill(saver, SIGKILL);
        int status = 0;
        waitpid(saver, &status, 0);
        // A child that ended by itself got here through a failed save, not through the signal.
        ASSERT_TRUE(WIFSIGNALED(status)) << "a save failed";

        const std::string now = readFile("drawing").value_or("");
        const int saved = progress->saved;
        // The kill may fall after the new file is in place but before the count goes up, so the
        // file may be one ahead.
        ASSERT_TRUE(now == version(saved) || now == version(saved + 1)) << "round " << round;
        // Catches up with the file: with 41 counted and version 42 found, the count becomes 42 and
        // the next child goes on with 43.
        progress->saved = saved + (now == version(saved + 1));
    }
    munmap(shared, sizeof(Progress));
    EXPECT_TRUE(saveFile("drawing", "after a stale temporary file"));
    EXPECT_EQ(listFolder("")->size(), 1u);
}

TEST_F(FilesFileTest, FailedWritesKeepWhatWasThere) {
    ASSERT_TRUE(writeFile("old", "old"));
    ASSERT_TRUE(makeFolder("taken/inside"));
    EXPECT_FALSE(saveFile("taken", "x"));
    EXPECT_FALSE(saveFile("missing/x", "x"));
    EXPECT_FALSE(copyFile("missing", Folder::documents, "old", Folder::documents));
    EXPECT_FALSE(moveFile("old", Folder::documents, "missing/x", Folder::caches));
    EXPECT_FALSE(deleteFile("missing"));
    EXPECT_EQ(readFile("old"), "old");
    EXPECT_EQ(listFolder(""), (std::vector<std::string>{"old", "taken"})) << "no temporary file is left";

    // A full disk, as far as this child process can tell.
    const pid_t child = fork();
    if (child == 0) {
        // Going over the size limit sends this signal, which would end the child. Ignored, it lets
        // the write fail with an error.
        signal(SIGXFSZ, SIG_IGN);
        const rlimit limit{1000, 1000};
        setrlimit(RLIMIT_FSIZE, &limit);
        // Twice the limit, so the first part can be written and the failure comes midway.
        const std::string large(2000, 'x');
        _exit(saveFile("old", large) || writeFile("new", large) ? 1 : 0);
    }
    int status = 1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0) << "a write that got lost was called a success";
    EXPECT_EQ(readFile("old"), "old");
    EXPECT_FALSE(fileExists("old@tmp"));
}

TEST_F(FilesFileTest, ListsMovesAndDeletesTrees) {
    ASSERT_TRUE(makeFolder("data/7/sub"));
    ASSERT_TRUE(makeFolder("data/7/sub")) << "there already";
    for (const char* name : {"data/7/b.JSON", "data/7/a.json", "data/7/1.png", "data/7/sub/x"}) {
        ASSERT_TRUE(writeFile(name, name));
    }
    using Names = std::vector<std::string>;
    // The ending is compared without regard to case, and the list keeps the names as they are
    // written.
    EXPECT_EQ(listFolder("data/7", Folder::documents, ".json"), (Names{"a.json", "b.JSON"}));
    EXPECT_FALSE(listFolder("data/8"));
    const auto tree = listTree("data/");
    EXPECT_EQ(tree->files, (Names{"data/7/1.png", "data/7/a.json", "data/7/b.JSON", "data/7/sub/x"}));
    EXPECT_EQ(tree->folders, (Names{"data", "data/7", "data/7/sub"}));

    EXPECT_TRUE(moveFile("data/7/1.png", Folder::documents, "1.png", Folder::caches));
    EXPECT_EQ(readFile("1.png", Folder::caches), "data/7/1.png");
    EXPECT_FALSE(fileExists("data/7/1.png"));
    // The content is the file's own name, "data/7/a.json", which has 13 characters.
    EXPECT_EQ(fileInfo("data/7/a.json")->size, 13u);
    writeFile("data/7/text", "a\r\nb\n\nc");
    // A "\r" before the line break is dropped, an empty line is kept, and the last line counts
    // without a break.
    EXPECT_EQ(readLines("data/7/text"), (Names{"a", "b", "", "c"}));
    EXPECT_TRUE(fileInfo("data/7")->isFolder);
    EXPECT_FALSE(deleteTree("")) << "a base folder stays";
    EXPECT_TRUE(deleteTree("data/7"));
    EXPECT_EQ(listFolder("data"), Names{});
}

TEST_F(FilesFileTest, AFolderIsExchangedAsAWhole) {
    // Makes the complete new folder beside the one in use, which exchangeFolder() then puts in its
    // place.
    const auto prepare = [](const char* text) {
        ASSERT_TRUE(makeFolder(besideFolder("data/a")));
        ASSERT_TRUE(writeFile(besideFolder("data/a") + "/x", text));
    };
    prepare("one");
    EXPECT_TRUE(exchangeFolder("data/a"));
    prepare("two");
    EXPECT_TRUE(exchangeFolder("data/a"));
    EXPECT_EQ(readFile("data/a/x"), "two");
    EXPECT_FALSE(exchangeFolder("data/a")) << "there is no new one";
    EXPECT_EQ(readFile("data/a/x"), "two");

    // What a crash leaves: a half new one; one set aside, with and without its follower.
    prepare("half");
    for (const char* folder : {"data/a@old", "data/b@old", "data/b@new"}) {
        ASSERT_TRUE(makeFolder(folder));
        ASSERT_TRUE(writeFile(std::string(folder) + "/x", folder));
    }
    // Where "a" is still there, it stays and its leftovers go. Where "b" is gone, the folder set
    // aside comes back, even though a new one lies beside it.
    restoreFolders("data");
    EXPECT_EQ(listFolder("data"), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(readFile("data/a/x"), "two");
    EXPECT_EQ(readFile("data/b/x"), "data/b@old");
}

}  // namespace
}  // namespace ruxi
