#pragma once

#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// Looks at characters: a control named after each role shows 24 random mixtures,
// "walker" walks and waves. For the last role, "draw" lets the pen draw a mixture part by
// part, "parts" shows every variant alone, and "views" one mixture as in a course, plain,
// from live strokes and sketched over. "card" is the reference card, which makes room
// while the white sheet is touched; "wheel" can be painted.
class CharactersTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;

  private:
    void showMixtures(const std::string& role);
    void draw();
    void showParts();
    void showViews();
    void showCard();
    void showWheel();
    void walk();

    Ref<Group> shown_;
    std::string role_;  // the last that was looked at
};

}  // namespace ruxi::devtools
