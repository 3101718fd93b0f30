#pragma once

#include "lib/scenes/my_scene.h"

namespace ruxi::mini_game {

// Hosts one machine for one role, as its MiniGameParams say. With an unknown machine or role
// it logs that, and returns to the catalogue.
class SceneMiniGame : public MyScene {
  protected:
    void onCreate() override;
};

}  // namespace ruxi::mini_game
