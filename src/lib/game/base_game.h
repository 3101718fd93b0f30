#pragma once

#include "engine/display/group.h"
#include "lib/game/game_context.h"

namespace ruxi {

// The life of a game. Its owner calls create() and start() once, pause() and resume() in turn, and exit() at
// the end. From start to exit it pauses while the program is suspended. The sounds whose ids begin with its
// name are loaded until it exits, and pause with it.
//
// It is not reference-counted, so that a subclass may have a base that is.
class BaseGame {
  public:
    BaseGame(Ref<Group> view, std::string name, Ref<GameContext> context = new GameContext);
    BaseGame(const BaseGame&) = delete;
    virtual ~BaseGame() = default;

    std::vector<Ref<DisplayObject>> roles;

    const Ref<Group>& view() const { return view_; }
    const std::string& name() const { return name_; }
    const Ref<GameContext>& context() const { return context_; }  // empty after exit()
    bool isPaused() const { return isPaused_; }
    bool hasRole() const { return !roles.empty(); }

    void create();
    void start();
    // These three do nothing when the game is in that state already, or has exited.
    void pause();
    void resume();
    void exit();  // also after create() has thrown
    void reset() { onReset(); }

  protected:
    virtual void onCreate() {}
    virtual void onStart() {}
    virtual void onPause() {}
    virtual void onResume() {}
    virtual void onReset() {}
    virtual void onExit() {}
    virtual void onSystemSuspend();
    virtual void onSystemResume() { resume(); }

  private:
    Ref<Group> view_;
    std::string name_;
    Ref<GameContext> context_;
    bool isPaused_ = false, hasExited_ = false;
    Subscription systemListener_;
};

}  // namespace ruxi
