#pragma once

#include <optional>

#include "app/ui/scene_morphing/scene_morphing.h"
#include "lib/ui/step_controller.h"
#include "lib/ui/tab_controller.h"

namespace ruxi::morphing {

// A page with step buttons along the top and one set of tools at a time along the bottom.
class SteppedPage : public Page {
  public:
    // The buttons and tools slide out of the screen, and back.
    void hide();
    void show(double delay = 0);

  protected:
    explicit SteppedPage(SceneMorphing& scene) : scene_(scene) {}

    // Makes `pickersGroup_`, above what the page holds so far.
    void addPickersGroup();

    SceneMorphing& scene_;
    Ref<Group> pickersGroup_;  // holds the views of the tabs
    Ref<TabController> tabController_;
    Ref<StepController> stepController_;

  private:
    std::optional<ObjectTrans> pickersSlide_;
};

}  // namespace ruxi::morphing
