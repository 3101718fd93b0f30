#pragma once

#include "app/ui/scene_mini_game/machine.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::mini_game {

// Hosts one machine for one role, as its MiniGameParams say. With an unknown machine or role
// it logs that, and returns to the catalogue.
class SceneMiniGame : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    Ref<Machine> machine_;  // while the screen is shown
};

}  // namespace ruxi::mini_game
