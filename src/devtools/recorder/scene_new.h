#pragma once

#include "app/tools/drawing_sound.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"

namespace ruxi::recorder {

class CustomPage;

// The screen on which a character's course is recorded or edited. It leads back to the character list.
class SceneNew : public MyScene {
  public:
    SceneNew();
    ~SceneNew() override;

  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    void go();
    void save();

    SceneDescription list_;
    Ref<CustomPage> page_;
    DrawingSound sound_;
};

}  // namespace ruxi::recorder
