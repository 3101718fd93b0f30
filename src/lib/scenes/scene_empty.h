#pragma once

#include "lib/scenes/my_scene.h"

namespace ruxi {

// An empty screen that forwards to the one it was opened with, which gets the same layout.
class SceneEmpty : public MyScene {
  public:
    bool isPassage() const override { return true; }

  protected:
    void onCreate() override;
};

}  // namespace ruxi
