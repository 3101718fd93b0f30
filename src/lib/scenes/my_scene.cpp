#include "lib/scenes/my_scene.h"

#include "engine/display/helpers.h"
#include "lib/config/app.h"
#include "lib/scenes/loading.h"

namespace ruxi {

void MyScene::pause() {
    timerMgr.pauseAll();
    transMgr.pauseAll();
}

void MyScene::resume() {
    timerMgr.resumeAll();
    transMgr.resumeAll();
}

void MyScene::create() {
    try {
        if (app().onEverySceneCreate) app().onEverySceneCreate(*this);
        onCreate();
    } catch (...) {
        loading::destroy();  // the screen did not come to that: nothing would answer a finger any more
        throw;
    }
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
    guarded([&] { onDestroy(); });
    if (app().onEverySceneDestroy) app().onEverySceneDestroy(*this);
}

void MyScene::silence() {
    signals.clearAll();
    timerMgr.cancelAll();
    transMgr.cancelAll();
}

}  // namespace ruxi
