#include "lib/scenes/my_scene.h"

#include "engine/display/helpers.h"

namespace ruxi {

void MyScene::pause() {
    timerMgr.pauseAll();
    transMgr.pauseAll();
}

void MyScene::resume() {
    timerMgr.resumeAll();
    transMgr.resumeAll();
}

void MyScene::hide(ScenePhase phase) {
    guarded([&] { onHide(phase); });
    if (phase != ScenePhase::will) return;
    // First the listeners: one that loses its finger may start something.
    removeAllEvent(view());
    silence();
}

void MyScene::destroy() {
    silence();
    onDestroy();
}

void MyScene::silence() {
    signals.clearAll();
    timerMgr.cancelAll();
    transMgr.cancelAll();
}

}  // namespace ruxi
