#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// Sprays, the fuse and the clock bar, a Bézier curve, three effects, and a sheet that is packed and
// read back. The magnet places the buttons.
class AnimatersTrial : public TestBase {
  public:
    AnimatersTrial() : TestBase("animaters") {}

  protected:
    void init(const std::any& params) override;

  private:
    void addSprays();
    void addCurve();
    void addEffects();
    void addButton(const std::string& name, const char* where, double sideways, std::function<void()> onTap);
    void startCountdowns();
    void pack();

    Ref<Group> panel_, countdowns_, sheet_;
    Ref<Timer> ticker_;
};

}  // namespace ruxi::devtools
