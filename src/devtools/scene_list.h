#pragma once

#include "devtools/scenes.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// The screen "developer": a card for each row of the table, under its heading.
class SceneList : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    void addCard(Vec2 place, const DeveloperScene& scene);

    Ref<Group> cards_;
    std::optional<double> lastPlace_;  // of the cards, so that the list opens where it was left
};

}  // namespace ruxi::devtools
