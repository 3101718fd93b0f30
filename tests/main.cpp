#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/dialogs/layer.h"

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
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner(folder));
    const int status = RUN_ALL_TESTS();
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    return status;
}
