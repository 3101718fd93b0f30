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

}  // namespace ruxi::devtools
