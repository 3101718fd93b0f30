#pragma once

#include "devtools/trials/road_view.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// The levels that show what orders can do, as a YardHost takes their names.
std::vector<std::string> yards();

// Lists the sections of the road and the yards, and drives a cart through the chosen one. The document with
// all kinds of node is only looked at.
class LevelsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    void showList();
    // Both take a copy, since the button that holds the names goes.
    void drive(std::vector<std::string> levelNames);
    void showLevels(std::vector<std::string> levelNames);
    void addOutlinesButton();

    Ref<Group> page_;
};

}  // namespace ruxi::devtools
