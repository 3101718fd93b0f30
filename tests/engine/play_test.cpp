/*
 * A stream opened on a directory has no lines to give, and playing it must return something other
 * than 0.
 */
#include "engine/app/play.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/app/engine.h"

namespace ruxi {

namespace {

TEST(PlayTest, AFolderInPlaceOfAFileFails) {
    Engine engine({.headless = true, .home = testing::TempDir()});
    std::ifstream lines(testing::TempDir());
    EXPECT_NE(engine.play(lines), 0);
}

}  // namespace

}  // namespace ruxi
