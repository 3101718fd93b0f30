#pragma once

#include "devtools/experiments/helpers.h"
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

// A lever that turns towards the finger that holds it, and a bar that turns with it.
class TestControlJoystick : public TestBase {
  public:
    TestControlJoystick() : TestBase("TestControlJoystick") {}

  private:
    void init(const std::any& params) override;
    bool touch(const TouchEvent& event);

    Lever lever_;
    Ref<Rect> bar_;
};

}  // namespace ruxi::devtools
