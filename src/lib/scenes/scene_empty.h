#pragma once

#include "lib/scenes/my_scene.h"

namespace ruxi {

// The relay: an empty screen that goes on to the one it was opened with.
class SceneEmpty : public MyScene {
  protected:
    void onCreate() override;
};

}  // namespace ruxi
