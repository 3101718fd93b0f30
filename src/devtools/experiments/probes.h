#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// Prints a static member before and after it is counted up.
class TestClassStatic : public TestBase {
  public:
    TestClassStatic() : TestBase("TestClassStatic") {}

  private:
    void init(const std::any& params) override;
};

// Prints the size of the content, and how it is scaled to the window.
class TestConfigContent : public TestBase {
  public:
    TestConfigContent() : TestBase("TestConfigContent") {}

  private:
    void init(const std::any& params) override;
};

// Prints where a finger is in the frame of a square whose layer is scaled.
class TestCoordinate : public TestBase {
  public:
    TestCoordinate() : TestBase("TestCoordinate") {}

  private:
    void init(const std::any& params) override;
};

// Handles an image through a wrapper that forwards to it.
class TestDisplayObj : public TestBase {
  public:
    TestDisplayObj() : TestBase("TestDisplayObj") {}

  private:
    void init(const std::any& params) override;
};

// Puts two plain groups into the layer, and prints the names of the widgets.
class TestNode : public TestBase {
  public:
    TestNode() : TestBase("TestNode") {}

  private:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
