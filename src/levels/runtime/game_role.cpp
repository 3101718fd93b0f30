/*
 * Passes an actor's actions and events on to its queue and state machine, giving each action and
 * state the actor and its context on the way.
 */
#include "levels/runtime/game_role.h"

namespace ruxi::levels {

void GameRole::addAction(const std::string& name, ActionParams params, const Value& interrupt) {
    if (isDestroyed_) return;
    params.ctx = &ctx_;
    params.role = &role_;
    actionMgr.setNextAction(name, std::move(params), interrupt);
}

void GameRole::doStateEvent(const std::string& event, std::any args) {
    if (!isDestroyed_) fsm.doEvent(event, std::move(args));
}

void GameRole::registerState(const Ref<RoleState>& state) {
    state->ctx = &ctx_;
    state->role = &role_;
    fsm.registerStateObject(state);
}

void GameRole::addStateEvents(const std::vector<StateEventRow>& events) {
    for (const StateEventRow& event : events) fsm.addEvent(event.name, event.from, event.to);
}

void GameRole::destroyRole() {
    // Set before the teardown, so an action or event that the teardown itself asks for is dropped.
    if (std::exchange(isDestroyed_, true)) return;
    actionMgr.clearQueue();
    fsm.removeSelf();
}

}  // namespace ruxi::levels
