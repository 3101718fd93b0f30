/*
 * Queues the actions of one actor and runs the front one. A request drops waiting entries that
 * need not happen, joins the back, and either starts at once or interrupts the running action. An
 * action ends through over(), which leads to finishAction(), and that starts the next. An action's
 * manager_ is its link to the queue: once it is null, over() does nothing.
 */
#include "lib/game/action_manager.h"

namespace ruxi {

namespace {

// Interrupts are ignored, so a mainFunc that never leads to over() holds up the queue.
class AsyncAction : public QueuedAction {
    void start() override { params().mainFunc(*this); }
    void onInterrupt(const Value&) override {}
};

class DelayAction : public QueuedAction {
    void start() override {
        params().onBefore();
        // onBefore may have ended the action. Its onDestroy() has then run already and would not
        // cancel a timer set now.
        if (isOverred()) return;
        timerMgr_.setTimeout(params().time, [this] {
            // over() takes the action out of the queue, which may hold the last other reference to
            // it.
            const Ref<QueuedAction> alive = this;
            guarded(params().onAfter);
            over();
        });
    }
    void onInterrupt(const Value& interrupt) override {
        if (interrupt.toText() == "stop_sys_delay") over();
    }
    void onDestroy() override { timerMgr_.cancelAll(); }

    TimerManager timerMgr_;
};

// start() ends the action itself, so an interrupt arrives only while mainFunc runs, for example
// when mainFunc requests the next action. The second over() is then ignored.
class InterruptableAction : public QueuedAction {
    void start() override {
        params().mainFunc(*this);
        over();
    }
    void onInterrupt(const Value& interrupt) override {
        params().interruptFunc(*this, interrupt);
        over();
    }
    void onDestroy() override { params().destroyFunc(*this); }
};

class UninterruptableAction : public QueuedAction {
    void start() override {
        params().onExecute(*this);
        over();
    }
    void onInterrupt(const Value&) override {}
    void onDestroy() override { params().destroyFunc(*this); }
};

// A flag counts as it is; of other values, all but none are high.
bool isHigh(const Value& interrupt) {
    return interrupt.flag() ? *interrupt.flag() : !interrupt.isNone();
}

}  // namespace

void QueuedAction::over() {
    if (!isOverred_ && manager_) manager_->finishAction(this);
}

// The flag is set first, so that an over() from within onDestroy() changes nothing.
void QueuedAction::end() {
    if (!std::exchange(isOverred_, true)) guarded([this] { onDestroy(); });
}

ActionManager::ActionManager() {
    registerAction<AsyncAction>("sys.async");
    registerAction<DelayAction>("sys.delay");
    registerAction<InterruptableAction>("sys.interruptable");
    registerAction<UninterruptableAction>("sys.uninterruptable");
}

ActionManager& ActionManager::setNextAction(const std::string& name, ActionParams params,
                                            const Value& interrupt) {
    // Looked up before anything is dropped, so an unknown name leaves the queue as it was.
    const auto found = actions_.find(name);
    if (found == actions_.end())
        throw ProgramError("cannot found action with name " + name + " in action register table ");
    dropUnprotected();
    for (const Ref<QueuedAction>& earlier : queue_) earlier->todoInterrupt_ = isHigh(interrupt);

    const Ref<QueuedAction> action = found->second();
    action->name_ = name;
    action->params_ = std::move(params);
    action->manager_ = this;
    action->init();
    queue_.push_back(action);

    // The new action is in front only if nothing else is left. Otherwise the front one is
    // interrupted, at most once in its life.
    const Ref<QueuedAction> current = queue_.front();
    if (current == action)
        startFirst();
    else if (!current->isOverred_ && !std::exchange(current->wasInterrupted_, true))
        current->onInterrupt(interrupt);
    return *this;
}

// Only the last entry can be unprotected: every request drops it.
void ActionManager::dropUnprotected() {
    while (!queue_.empty() && !queue_.back()->params_.mustHappen) {
        const Ref<QueuedAction> dropped = queue_.back();
        queue_.pop_back();
        // Cut off first, so that an over() from onRemove cannot reach the queue.
        dropped->manager_ = nullptr;
        dropped->params_.onRemove(*dropped);
    }
}

void ActionManager::finishAction(const QueuedAction* action) {
    const Ref<QueuedAction> current = currentAction();
    if (action && current != action) throw ProgramError("Can only finish current action");
    if (!current || current->isOverred_) return;
    current->end();
    // Its callback may have cleared the queue, or destroyed this manager.
    if (!std::exchange(current->manager_, nullptr)) return;
    previous_ = current;
    queue_.pop_front();
    startFirst();
}

void ActionManager::startFirst() {
    const Ref<QueuedAction> action = currentAction();
    if (!action) return;
    // From now on dropUnprotected() stops at this action.
    action->params_.mustHappen = true;
    if (!guarded([&] { action->start(); })) return action->over();
    // An interrupt from the waiting time is delivered after the start, reduced to whether it was
    // high. Only the action is used here, since start() may have destroyed the manager.
    const std::optional<bool> waiting = std::exchange(action->todoInterrupt_, {});
    if (waiting && !action->isOverred_ && !action->wasInterrupted_) action->onInterrupt(*waiting);
}

void ActionManager::clearQueue() {
    previous_ = nullptr;
    // The queue is emptied and every link cut before the first end(), so no callback can start a
    // waiting action.
    const std::deque<Ref<QueuedAction>> ended = std::exchange(queue_, {});
    for (const Ref<QueuedAction>& action : ended) action->manager_ = nullptr;
    for (auto action = ended.rbegin(); action != ended.rend(); ++action) (*action)->end();
}

}  // namespace ruxi
