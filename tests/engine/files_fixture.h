#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/file.h"
#include "engine/files/listing.h"

namespace ruxi {

// Base folders, and a folder outside them that must stay as it is.
class FilesTest : public testing::Test {
  protected:
    FilesTest() {
        std::filesystem::create_directories(root / "resource");
        std::filesystem::create_directories(root / "outside");
        EXPECT_TRUE(setBaseFolders(root / "home", root / "resource"));
    }

    const std::filesystem::path root = testing::TempDir();
};

}  // namespace ruxi
