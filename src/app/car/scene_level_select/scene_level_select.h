#pragma once

#include "app/car/document/screen_params.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::car {

// The sections of "levels.setting" as a whole screen; each leads to a drive. Without a car it opens the car
// page.
class SceneLevelSelect : public MyScene {
  private:
    void onCreate() override;
    void addLevels();
    void addBackButton();

    LevelSelectParams params_;
};

}  // namespace ruxi::car
