#pragma once

#include "app/animations/screen_effect.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// A button for each splash and for the salute. Each plays as long as it does for a child.
class SplatsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    void play(const Ref<animations::ScreenEffect>& effect, double milliseconds);

    Ref<Group> effects_;
};

}  // namespace ruxi::devtools
