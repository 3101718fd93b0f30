#pragma once

#include "devtools/test_base.h"
#include "levels/runtime/level_context.h"

namespace ruxi::devtools {

// The sheet on which a figure is painted during a drive, without a level.
class TestSpineCanvas : public TestBase {
  public:
    TestSpineCanvas() : TestBase("TestSpineCanvas") {}

  private:
    void init(const std::any&) override;
    void onRemove() override;

    Ref<levels::LevelContext> ctx_ = new levels::LevelContext;
};

// A game role that soon begins to walk, and a skeleton in its set-up pose at the origin.
class TestSpinePlay : public TestBase {
  public:
    TestSpinePlay() : TestBase("TestSpinePlay") {}

  private:
    void init(const std::any&) override;
    void onRemove() override;

    Ref<GameContext> ctx_ = new GameContext;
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
