#pragma once

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>

#include "engine/files/file.h"
#include "engine/files/listing.h"

namespace ruxi {

// Fresh base folders for each test, and a folder outside them that must stay as it is.
class FilesTest : public testing::Test {
  protected:
    FilesTest() {
        char pattern[] = "/tmp/ruxi-files-XXXXXX";
        root = mkdtemp(pattern);
        std::filesystem::create_directories(root / "resource");
        std::filesystem::create_directories(root / "outside");
        EXPECT_TRUE(setBaseFolders(root / "home", root / "resource"));
    }
    ~FilesTest() override { std::filesystem::remove_all(root); }

    std::filesystem::path root;
};

}  // namespace ruxi
