#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// A figure that is told to play the animation without a name: it stays in its setup pose.
class TestAnimationDebug : public TestBase {
  public:
    TestAnimationDebug() : TestBase("TestAnimationDebug") {}

  private:
    void init(const std::any& params) override;
};

// A walking figure whose bones are drawn over it.
class TestDrivingWheel : public TestBase {
  public:
    TestDrivingWheel() : TestBase("TestDrivingWheel") {}

  private:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
