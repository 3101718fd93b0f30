#pragma once

#include "lib/game/action_manager.h"
#include "lib/motion/state_machine.h"

namespace ruxi::levels {

// A state that knows whose it is.
class RoleState : public BaseState {
  public:
    using BaseState::BaseState;

    GameContext* ctx = nullptr;
    DisplayObject* role = nullptr;
};

// The action queue and the state machine of an actor, which has this as a member. The actor starts the
// machine itself, once states and events are there.
class GameRole {
  public:
    struct StateEventRow {
        std::string name;
        std::vector<std::string> from;
        std::string to;
    };

    GameRole(DisplayObject& role, GameContext& ctx) : role_(role), ctx_(ctx) {}

    ActionManager actionMgr;
    StateMachine fsm;

    // These two do nothing after destroyRole().
    void addAction(const std::string& name, ActionParams params = {}, const Value& interrupt = false);
    void doStateEvent(const std::string& event, std::any args = {});  // if the present state allows it

    void registerState(const Ref<RoleState>& state);
    void addStateEvents(const std::vector<StateEventRow>& events);
    // Ends all actions, and then the present state.
    void destroyRole();

  private:
    DisplayObject& role_;
    GameContext& ctx_;
    bool isDestroyed_ = false;
};

}  // namespace ruxi::levels
