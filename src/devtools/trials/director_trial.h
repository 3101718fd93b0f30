#pragma once

#include "devtools/test_base.h"
#include "spare/skeletons/spine_director.h"

namespace ruxi::devtools {

// A director plays the stage: the walker goes home, the camera follows, and it begins to snow.
class DirectorTrial : public TestBase {
  public:
    DirectorTrial() : TestBase("director") {}

  protected:
    void init(const std::any& params) override;

  private:
    void begin(std::optional<CutoutData> cutouts);

    Ref<spare::SpineDirector> director_;
};

}  // namespace ruxi::devtools
