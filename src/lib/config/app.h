#pragma once

#include <functional>

#include "lib/config/config.h"
#include "lib/config/platform.h"
#include "lib/config/settings.h"

namespace ruxi {

class Scene;

// The program's configuration and what it knows of the device.
struct App {
    Config config;
    Platform pf;
    Settings settings;

    // Called when a minimised window is back. A screen that then has something to restore sets it while it is
    // shown, and empties it when it goes.
    std::function<void()> onResumeCustom;
    // Called whenever a screen has got its view, and once it is left for good. Unless replaced, they write
    // debug lines.
    std::function<void(Scene&)> onEverySceneCreate, onEverySceneDestroy;

    App();
};

App& app();

}  // namespace ruxi
