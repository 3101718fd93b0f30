#pragma once

#include <any>

#include "engine/base/error.h"
#include "engine/scene/scene.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/system/signal_manager.h"

namespace ruxi {

// The base of all screens. Whatever a visit started through `timerMgr`, `transMgr`
// and `signals`, and all listeners in its view, end when the screen is left, before
// the next one is made.
class MyScene : public Scene, public Context {
  public:
    SignalManager signals;
    // Around a picture that a developer takes of the screen by a key.
    Signal<> captureScreenStart, captureScreenEnd;

    MyScene() {
        signals.add(captureScreenStart);
        signals.add(captureScreenEnd);
    }

    // What the screen was opened with. A visit without parameters keeps those of
    // the last one; before there are any, they have their defaults.
    template <class Params>
    Params info() const {
        if (!params().has_value()) return {};
        if (const Params* info = std::any_cast<Params>(&params())) return *info;
        throw ProgramError("the screen " + name() + " was opened with the wrong parameters");
    }

    void pause();
    void resume();

    // It holds a child's work that it cannot keep yet: invitations are turned away.
    virtual bool isBusy() const { return false; }
    // It holds a child's work that goes when it is left, or another child who would be left alone.
    virtual bool holdsUnsavedWork() const { return isBusy(); }
    // For every way out, the window's close button too: calls `onLeave`, but where that would lose unsaved
    // work only when the child says yes.
    void askToLeave(Callback<> onLeave);
    // The screen is about to be left for a game with that device, behind the loading overlay.
    // It keeps what is to be kept, and then calls `done`. When that failed it says false, and stays.
    virtual void onConnect(const std::function<void(bool isKept)>& done, const std::string& /*deviceId*/) {
        done(true);
    }

  protected:
    virtual void onCreate() {}
    virtual void onShow(ScenePhase) {}
    virtual void onHide(ScenePhase) {}
    virtual void onDestroy() {}

  private:
    void create() final;
    void show(ScenePhase phase) final { onShow(phase); }
    void hide(ScenePhase phase) final;
    void destroy() final;
    void silence();

    Ref<DisplayObject> question_;
};

// Asks whether to leave, before any other question. Removing the result takes the question back.
Ref<DisplayObject> showLeaveQuestion(Callback<> onYes);

}  // namespace ruxi
