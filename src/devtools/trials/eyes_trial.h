#pragma once

#include "devtools/test_base.h"
#include "spare/touch/gesture.h"

namespace ruxi::devtools {

// A face whose two tied eyes watch the finger, while its strokes get a tail and a name.
class EyesTrial : public TestBase {
  public:
    EyesTrial() : TestBase("eyes") {}

  protected:
    void init(const std::any& params) override;

  private:
    void startGestures(bool timerFlag);

    Ref<spare::Gesture> gesture_;
};

}  // namespace ruxi::devtools
