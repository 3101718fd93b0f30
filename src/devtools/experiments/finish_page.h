#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// The popup at the end of a race, with a made-up car and the outlines of its bodies.
class TestFinishPage : public TestBase {
  public:
    TestFinishPage() : TestBase("TestFinishPage") {}

  private:
    void init(const std::any& params) override;
    void show();
};

}  // namespace ruxi::devtools
