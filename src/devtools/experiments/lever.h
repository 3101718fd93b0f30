#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// A lever that turns towards the finger that holds it, and a bar that turns with it.
class TestControlJoystick : public TestBase {
  public:
    TestControlJoystick() : TestBase("TestControlJoystick") {}

  private:
    void init(const std::any& params) override;
    bool touch(const TouchEvent& event);

    Ref<DisplayObject> base_, lever_, bar_;
};

}  // namespace ruxi::devtools
