#pragma once

#include "app/tools/worktable.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// The drawing tray over two real canvases: the least that a drawing page has to do.
// What is drawn here is not kept.
class TrayTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    DrawingSound sound_;
};

}  // namespace ruxi::devtools
