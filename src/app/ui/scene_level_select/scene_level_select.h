#pragma once

#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

struct LevelSelectParams {
    int pageNo = 1;        // of the screen to return to
    std::string dataPath;  // the car's folder: "data/", its name and "/"; empty: the newest car
};

}  // namespace ruxi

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
