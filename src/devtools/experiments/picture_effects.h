#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// A cover closes over one picture in a shrinking circle, and opens over another.
class TestLoadingEffect : public TestBase {
  public:
    TestLoadingEffect() : TestBase("TestLoadingEffect") {}

  private:
    void init(const std::any& params) override;
    void play();
};

// A picture to try cuts on.
class TestMeshCut : public TestBase {
  public:
    TestMeshCut() : TestBase("TestMeshCut") {}

  private:
    void init(const std::any& params) override;
};

// The outline effect on a mesh with a transparent margin.
class TestMeshFill : public TestBase {
  public:
    TestMeshFill() : TestBase("TestMeshFill") {}

  private:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
