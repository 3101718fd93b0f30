#pragma once

#include "devtools/road_view.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// Lists the level documents of the road and of the trials, and shows the chosen one with physics.
class LevelsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    void showList();
    // A copy, since the button that holds the names goes.
    void showLevels(std::vector<std::string> levelNames);

    Ref<Group> page_;
};

}  // namespace ruxi::devtools
