#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// The slot machine's layout, and two ideas for a reel.
class TestSlotMachine : public TestBase {
  public:
    TestSlotMachine() : TestBase("TestSlotMachine") {}

  private:
    void init(const std::any&) override;
    void initPicker();   // digits that run upward without end
    void initPicker2();  // a column of characters
};

// The vending machine's shelves. A frame marks the box that was tapped last.
class TestVendingMachine : public TestBase {
  public:
    TestVendingMachine() : TestBase("TestVendingMachine") {}

  private:
    void init(const std::any&) override;
};

// One character, drawn from the recordings of its parts.
class TestCombination : public TestBase {
  public:
    TestCombination() : TestBase("TestCombination") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
