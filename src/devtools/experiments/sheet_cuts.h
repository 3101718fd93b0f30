#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// Saves each frame of a sheet as a picture, in a folder of the sheet's name among the documents.
class SplitSprite : public TestBase {
  public:
    SplitSprite() : TestBase("SplitSprite") {}

  private:
    void init(const std::any&) override;
    void saveFrames(const std::string& folder);
};

// Five strips of one canvas texture: what is drawn into it later shows in all of them.
class TestTextureSheet : public TestBase {
  public:
    TestTextureSheet() : TestBase("TestTextureSheet") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
