#pragma once

#include <deque>
#include <map>

#include "lib/game/game_context.h"
#include "lib/system/callback.h"

namespace ruxi {

class ActionManager;
class QueuedAction;

// What a request gives its action. Each kind of action reads its own part.
struct ActionParams {
    Callback<QueuedAction&> mainFunc, onExecute, destroyFunc;
    Callback<QueuedAction&, const Value&> interruptFunc;
    double time = 0;
    Callback<> onBefore, onAfter;
    bool mustHappen = false;           // not dropped by later requests, even while it waits
    Callback<QueuedAction&> onRemove;  // it was dropped before it started
    Values values;                     // for the actions that a game adds
    // Set by a role, which outlives its queue.
    GameContext* ctx = nullptr;
    DisplayObject* role = nullptr;
};

// One thing that an actor does. This class is "sys.empty": it lasts until it is interrupted.
class QueuedAction : public RefCounted {
  public:
    const std::string& name() const { return name_; }
    const ActionParams& params() const { return params_; }
    bool isOverred() const { return isOverred_; }
    // Ends the action and starts the next. Ignored when it has ended already, or its queue has.
    void over();

  protected:
    virtual void init() {}
    virtual void start() {}
    virtual void onInterrupt(const Value& /*interrupt*/) { over(); }
    virtual void onDestroy() {}

  private:
    friend class ActionManager;
    void end();

    std::string name_;
    ActionParams params_;
    ActionManager* manager_ = nullptr;
    // An interrupt that came before the start, and whether it was a high one.
    std::optional<bool> todoInterrupt_;
    bool wasInterrupted_ = false, isOverred_ = false;
};

// Runs the actions of one actor one after another. An action that has started is never dropped: the first
// request after it asks it to end, and it decides. Of the requests that wait, the newest wins. An action
// whose start throws is reported and ends, so that it does not block the queue. It knows
//
//     "sys.async"            calls mainFunc, and lasts until someone calls over()
//     "sys.delay"            onBefore, `time` ms that no pause stops, onAfter; "stop_sys_delay" cuts it short
//     "sys.interruptable"    calls mainFunc and ends; interruptFunc and destroyFunc are optional
//     "sys.uninterruptable"  calls onExecute and ends; destroyFunc is optional
class ActionManager {
  public:
    ActionManager();
    ActionManager(const ActionManager&) = delete;
    ~ActionManager() { clearQueue(); }

    template <class T>
    void registerAction(const std::string& name) {
        actions_[name] = [] { return Ref<QueuedAction>(new T); };
    }
    // Throws for an unknown name. The running action gets `interrupt`.
    ActionManager& setNextAction(const std::string& name, ActionParams params = {},
                                 const Value& interrupt = false);
    // Ends the current action. Throws when it is given another.
    void finishAction(const QueuedAction* action = nullptr);
    // Ends all actions, the last first, and starts none.
    void clearQueue();

    Ref<QueuedAction> currentAction() const { return queue_.empty() ? nullptr : queue_.front(); }
    const Ref<QueuedAction>& previousAction() const { return previous_; }

  private:
    void dropUnprotected();
    void startFirst();

    std::map<std::string, Ref<QueuedAction> (*)()> actions_;
    std::deque<Ref<QueuedAction>> queue_;
    Ref<QueuedAction> previous_;
};

}  // namespace ruxi
