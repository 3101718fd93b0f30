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

// Splashes of ink.
class TestAnimation : public TestBase {
  public:
    TestAnimation() : TestBase("TestAnimation") {}

  private:
    void init(const std::any&) override;
};

// The effect "shadow" on a snapshot.
class TestSpriteShader : public TestBase {
  public:
    TestSpriteShader() : TestBase("TestSpriteShader") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
