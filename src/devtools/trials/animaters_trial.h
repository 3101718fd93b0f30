#pragma once

#include "devtools/trials/button_trial.h"

namespace ruxi::devtools {

// Sprays, the fuse and the clock bar, a Bézier curve, three effects, and a sheet that is packed and
// read back. The magnet places the buttons.
class AnimatersTrial : public ButtonTrial {
  protected:
    void fill() override;

  private:
    void addSprays();
    void addCurve();
    void addEffects();
    void addControl(const std::string& name, const char* where, double sideways, std::function<void()> onTap);
    void startCountdowns();
    void pack();

    Ref<Group> countdowns_, sheet_;
    Ref<Timer> ticker_;
};

}  // namespace ruxi::devtools
