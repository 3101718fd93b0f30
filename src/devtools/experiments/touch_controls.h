#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// A steering wheel that logs its direction and value.
class TestSteeringWheel : public TestBase {
  public:
    TestSteeringWheel() : TestBase("TestSteeringWheel") {}

  private:
    void init(const std::any&) override;
};

// A tap on a picture in a group that is dragged: it ends only when the drag says so.
class TestUiPickerView : public TestBase {
  public:
    TestUiPickerView() : TestBase("TestUiPickerView") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
