#pragma once

#include "devtools/test_base.h"
#include "levels/level_piece.h"

namespace ruxi::devtools {

// Shows one section of the road, without physics, shrunk to fit the screen.
class LevelTest : public TestBase {
  protected:
    using TestBase::TestBase;

    bool load(const std::string& levelName);
    void release();
    void onRemove() override;

    Ref<levels::LevelPiece> piece_;
};

// Saves it after three seconds, under a new name below the export folder.
class TestLevelCapture : public LevelTest {
  public:
    TestLevelCapture() : LevelTest("TestLevelCapture") {}

  private:
    void init(const std::any& params) override;
    double fitScale() const;
};

// Its button lets go of the section and of all its textures.
class TestLevelMemory : public LevelTest {
  public:
    TestLevelMemory() : LevelTest("TestLevelMemory") {}

  private:
    void init(const std::any& params) override;
    void logMemory();
};

}  // namespace ruxi::devtools
