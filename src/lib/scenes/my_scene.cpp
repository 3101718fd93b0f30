#include "lib/scenes/my_scene.h"

#include <utility>

#include "engine/dialogs/alert.h"
#include "engine/display/helpers.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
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

void MyScene::askToLeave(Callback<> onLeave) {
    if (!holdsUnsavedWork()) return onLeave();
    if (question_) question_->removeSelf();  // the latest wish counts
    question_ = showLeaveQuestion(std::move(onLeave));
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
    if (question_) std::exchange(question_, nullptr)->removeSelf();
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

Ref<DisplayObject> showLeaveQuestion(Callback<> onYes) {
    return showAlert({.message = alertText("content"),
                      .buttons = {alertText("no"), alertText("yes")},
                      .onAnswer =
                          [onYes = std::move(onYes)](std::optional<int> button) {
                              if (button == 1) onYes();
                          },
                      .cancelsOutside = true,
                      .greenButton = 0,  // green is what a child has learnt to press
                      .comesFirst = true});
}

}  // namespace ruxi
