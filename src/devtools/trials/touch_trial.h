#pragma once

#include "engine/scene/scene.h"
#include "lib/ui/slider_scale_manager.h"
#include "lib/ui/views/pagers.h"

namespace ruxi::devtools {

// All that answers fingers on one screen, to be played with several at once: a
// paged grid with cells to tap, buttons that void each other and buttons that do
// not, a field to draw on, and a row of stickers to be pulled onto it. A slider
// resizes the latest.
class TouchTrial : public Scene {
  protected:
    void create() override;
    void show(ScenePhase phase) override;

  private:
    void makeButtons();
    void makePages();
    void makeField();
    void makeSlider();
    void makeStickers();
    // Says what the last thing to happen was, so that a played file can ask.
    void say(const std::string& text) { said_->setText(text); }

    Ref<Text> said_;
    Ref<Group> field_;
    Ref<PagerSlideView> pages_;
    Ref<DotPager> dots_;
    TransitionManager transMgr_;
    std::optional<SliderScaleManager> sliderMgr_;
};

}  // namespace ruxi::devtools
