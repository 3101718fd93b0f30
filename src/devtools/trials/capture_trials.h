#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// The capture overlay with each cover, and what it gives back. "sample" saves a photo to the library.
class CaptureTrial : public TestBase {
  public:
    CaptureTrial() : TestBase("capture") {}

  protected:
    void init(const std::any& params) override;
    void onRemove() override;

  private:
    void open(const std::string& coverType);
    void saveSample();

    Ref<Group> capture_, result_;
};

// A picture, and the row of frames for it.
class FramesTrial : public TestBase {
  public:
    FramesTrial() : TestBase("frames") {}

  protected:
    void init(const std::any& params) override;
};

}  // namespace ruxi::devtools
