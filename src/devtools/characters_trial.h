#pragma once

#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// Looks at characters: a control named after each role shows 24 random mixtures,
// "draw" lets the pen draw one part by part, "walker" walks and waves.
class CharactersTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;

  private:
    void showMixtures(const std::string& role);
    void draw();
    void walk();

    Ref<Group> shown_;
    std::string role_;  // the last that was looked at
};

}  // namespace ruxi::devtools
