/*
 * Creates the one App on the first call to app(), with scene hooks that log the scene's name.
 */
#include "lib/config/app.h"

#include "engine/scene/scene.h"
#include "lib/system/logger.h"

namespace ruxi {

App::App()
    : onEverySceneCreate([](Scene& scene) { Log.debug("APP:on every scene create. " + scene.name()); }),
      onEverySceneDestroy([](Scene& scene) { Log.debug("APP:on every scene destroy " + scene.name()); }) {}

App& app() {
    static App program;
    return program;
}

}  // namespace ruxi
