/*
 * Waits 100 on its own timer, then opens the screen given in its parameters with the viewport of
 * that moment.
 */
#include "lib/scenes/scene_empty.h"

#include "engine/device/viewport.h"
#include "lib/scenes/scene_helper.h"

namespace ruxi {

void SceneEmpty::onCreate() {
    timerMgr.setTimeout(100,
                        [next = info<SceneDescription>()] { gotoScene(next, {.viewport = viewport()}); });
}

}  // namespace ruxi
