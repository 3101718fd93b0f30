#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/display/layer.h"
#include "test_run.h"

namespace {

bool areErrorsExpected = false;

// The engine swallows what a callback throws, so a test would not notice.
class ErrorWatch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        areErrorsExpected = false;
        before_ = ruxi::unhandledErrorCount();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        ruxi::setErrorListener(nullptr);  // a program that the test started may have left one
        const long errors = ruxi::unhandledErrorCount() - before_;
        if (errors > 0 && !areErrorsExpected)
            ADD_FAILURE() << errors << " unhandled errors, see the log above";
        if (errors == 0 && areErrorsExpected) ADD_FAILURE() << "the expected unhandled error did not happen";
    }

    long before_ = 0;
};

// Chance differs from run to run, unless --gtest_random_seed is given. A failure tells the seed.
class Seeder : public testing::EmptyTestEventListener {
    static int seed() { return testing::UnitTest::GetInstance()->random_seed(); }
    void OnTestStart(const testing::TestInfo&) override { ruxi::random().seed(seed()); }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (test.result()->Failed()) ruxi::logLine("--gtest_random_seed=" + std::to_string(seed()));
    }
};

// Leaves an empty folder to the next test.
class Cleaner : public testing::EmptyTestEventListener {
  public:
    explicit Cleaner(std::filesystem::path folder) : folder_(std::move(folder)) {}
    void OnTestEnd(const testing::TestInfo&) override {
        std::error_code error;
        std::filesystem::remove_all(folder_, error);
        std::filesystem::create_directory(folder_, error);
    }

  private:
    std::filesystem::path folder_;
};

}  // namespace

std::filesystem::path ruxi::sourceFile(const std::filesystem::path& path) {
    return RUXI_SOURCE_DIR / path;
}

void ruxi::expectUnhandledErrors() {
    areErrorsExpected = true;
}

// Tests run side by side: each run of the program has a folder of its own for
// testing::TempDir(), which goes with it. Every test finds it empty.
int main(int count, char** arguments) {
    std::string folder = (std::filesystem::temp_directory_path() / "ruxi-test-XXXXXX").string();
    if (!mkdtemp(folder.data())) return 1;
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
    // What lives as long as the program is there before anybody counts objects.
    ruxi::stage();
    ruxi::dialogLayer();

    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new Seeder);
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner(folder));
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);
    const int status = RUN_ALL_TESTS();
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    // The driver that tests/card/run chooses may still be compiling, and crashes if the program's end takes
    // away what it needs for that.
    if (std::getenv("GALLIUM_DRIVER")) std::quick_exit(status);
    return status;
}
