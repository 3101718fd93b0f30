#pragma once

#include "app/connect/base_custom_page.h"
#include "lib/ui/step_controller.h"

namespace ruxi::connect {

// The buttons over a page for two devices: the usual ones, and the TV button beside the way
// back. With a single step the way on is the finish button itself.
class BaseStepController : public StepController {
  public:
    // A game's buttons, with its own picture for finishing.
    static StepControllerOptions gameOptions(Callback<> onFinish, Callback<> onHomeBack);

    BaseStepController(MyScene& scene, StepControllerOptions options, BaseCustomPage& page);

    ui::SwitchButton& tvButton() const { return *tvButton_; }

  protected:
    void placeButtons() override;
    void onInit() override;
    // Also where that leaves a partner alone. The partnership ends first, so that the partner need not wait
    // for our saving.
    void askToLeave(const Callback<>& onLeave) override;

  private:
    BaseCustomPage& page_;
    Ref<ui::SwitchButton> tvButton_;
};

}  // namespace ruxi::connect
