#pragma once

#include <any>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/base/signal.h"
#include "lib/system/logger.h"

namespace ruxi {

struct StateEvent {
    std::string name;
    std::string from, to;  // states
    std::any args;         // what the event was asked for with
};

// One state of a machine. Subclasses say what happens in it.
class BaseState : public RefCounted {
  public:
    explicit BaseState(std::string name) : name(std::move(name)) {}

    const std::string name;
    Logger log{"state-" + name};  // tells when the state is entered and left
    // Left or removed, and not entered again.
    bool isDestroyed() const { return isDestroyed_; }
    void removeSelf();

  protected:
    // These two run before and after every event that has the same name as this state. When before() returns
    // false, the event is refused.
    virtual bool before(const StateEvent&) { return true; }
    virtual void after(const StateEvent&) {}
    virtual void enter(const StateEvent&) {}
    virtual void leave(const StateEvent&) {}
    // After leave(), and when the state is removed.
    virtual void onDestroy() {}

  private:
    friend class StateMachine;
    bool isDestroyed_ = false;
};

enum class StateResult {
    succeeded,
    noTransition,  // the event leads to the state that the machine is in
    cancelled,     // before() refused it
};

// Goes from state to state by named events:
//
//     machine.addEvent("jump", {"stand", "run"}, "air");
class StateMachine {
  public:
    static constexpr const char* any = "*";      // as an event's `from`
    static constexpr const char* none = "none";  // the `from` of the first event; it needs no state object

    struct Event {
        std::vector<std::string> from;
        std::string to;
    };

    Signal<const StateEvent&> changed;

    void addEvent(const std::string& name, std::vector<std::string> from, const std::string& to);
    void registerStateObject(const Ref<BaseState>& state) { states_[state->name] = state; }
    // Enters the first state. Throws when an event names a state that has no object.
    void start(const std::string& initial);

    // The first of several with this name; nothing for one that was never added.
    const Event* getEvent(const std::string& name) const;
    const std::string& getState() const { return state_; }  // empty before the start
    Ref<BaseState> getStateObject(const std::string& name) const;

    // Throws for an event that was never added.
    bool canDoEvent(const std::string& name) const;
    // Does nothing and returns nothing when the event is not allowed now.
    std::optional<StateResult> doEvent(const std::string& name, std::any args = {});
    // Also during a transition, without leave(), and whatever before() says. An event that leads
    // nowhere from this state runs only before() and after().
    StateResult doEventForce(const std::string& name, std::any args = {});

    void removeSelf();

  private:
    // Where an event leads from the present state. Nothing: it is not allowed there.
    std::optional<std::string> target(const std::string& name) const;
    void enter(const StateEvent& event);
    void after(const StateEvent& event);

    std::multimap<std::string, Event> events_;
    std::map<std::string, Ref<BaseState>> states_;
    std::string state_;
    bool isLeaving_ = false;
};

}  // namespace ruxi
