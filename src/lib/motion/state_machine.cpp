/*
 * Runs a machine whose states are objects and whose moves are named events. Events and state
 * objects are added first; start() then checks the names and enters the first state. doEvent()
 * asks the hook's before(), leaves the old state, enters the new one, emits changed and calls the
 * hook's after(). The hook is the state object that bears the event's name, which need not be the
 * old or the new state.
 */
#include "lib/motion/state_machine.h"

#include <algorithm>

namespace ruxi {

void BaseState::removeSelf() {
    if (isDestroyed_) return;
    // Set before onDestroy(), so that a call from within it, or a later one, does nothing until
    // the state is entered again.
    isDestroyed_ = true;
    onDestroy();
}

void StateMachine::addEvent(const std::string& name, std::vector<std::string> from, const std::string& to) {
    // Several events may share a name; they stay in the order in which they were added.
    events_.emplace(name, Event{std::move(from), to});
}

void StateMachine::start(const std::string& initial) {
    const auto check = [this](const std::string& state) {
        if (!states_.contains(state)) throw ProgramError("not state with name" + state);
    };
    // All events are checked before anything is entered, so a misspelt state shows at the start
    // and not when its event first happens.
    for (const auto& [name, event] : events_) {
        for (const std::string& from : event.from)
            if (from != any && from != none) check(from);
        if (event.to != none) check(event.to);
    }
    check(initial);
    // Goes straight to enter(): no before(), leave() or after() runs for the startup.
    enter({"startup", none, initial, {}});
}

Ref<BaseState> StateMachine::getStateObject(const std::string& name) const {
    const auto found = states_.find(name);
    return found == states_.end() ? nullptr : found->second;
}

const StateMachine::Event* StateMachine::getEvent(const std::string& name) const {
    const auto first = events_.lower_bound(name);
    return first == events_.end() || first->first != name ? nullptr : &first->second;
}

// Say "jump" leads from any state to "air" and from "run" to "leap": in "run" the result is
// "leap", elsewhere "air", whichever was added first. Among equals the earlier one wins.
std::optional<std::string> StateMachine::target(const std::string& name) const {
    const auto [first, last] = events_.equal_range(name);
    if (first == last) throw ProgramError("there is no event named " + name);
    // An event for just this state goes before one for any.
    for (const std::string& from : {state_, std::string(any)})
        for (auto event = first; event != last; ++event)
            if (std::ranges::count(event->second.from, from)) return event->second.to;
    return std::nullopt;
}

bool StateMachine::canDoEvent(const std::string& name) const {
    // Looked up before isLeaving_ is asked, so an unknown name throws even during a transition.
    const bool isAllowed = target(name).has_value();
    return isAllowed && !isLeaving_;
}

std::optional<StateResult> StateMachine::doEvent(const std::string& name, std::any args) {
    if (!canDoEvent(name)) return std::nullopt;
    const StateEvent event{name, state_, *target(name), std::move(args)};
    if (const Ref<BaseState> hook = getStateObject(name); hook && !hook->before(event))
        return StateResult::cancelled;
    // Staying in the same state skips leave() and enter(), and changed is not emitted.
    if (event.from == event.to) {
        after(event);
        return StateResult::noTransition;
    }
    if (const Ref<BaseState> old = getStateObject(event.from)) {
        old->log.debug("leave");
        // An event that leave() asks for is turned down by canDoEvent(). The flag must be cleared
        // afterwards, or no later event would get through.
        isLeaving_ = true;
        guarded([&] { old->leave(event); });
        isLeaving_ = false;
        old->removeSelf();
    }
    enter(event);
    after(event);
    return StateResult::succeeded;
}

StateResult StateMachine::doEventForce(const std::string& name, std::any args) {
    // Where the event is not allowed, the target becomes the present state, which makes it a case
    // of no transition.
    const StateEvent event{name, state_, target(name).value_or(state_), std::move(args)};
    if (const Ref<BaseState> hook = getStateObject(name)) hook->before(event);
    const bool isSame = event.from == event.to;
    if (!isSame) enter(event);
    after(event);
    return isSame ? StateResult::noTransition : StateResult::succeeded;
}

void StateMachine::enter(const StateEvent& event) {
    // Set before the state's enter(), so an event asked for in there starts from the new state.
    // Its changed is then emitted ahead of this one.
    state_ = event.to;
    if (const Ref<BaseState> next = getStateObject(state_)) {
        next->log.debug("enter");
        // State objects are used again each time the machine comes back to them, so the mark of
        // the last leave is taken off.
        next->isDestroyed_ = false;
        next->enter(event);
    }
    changed.emit(event);
}

void StateMachine::after(const StateEvent& event) {
    if (const Ref<BaseState> hook = getStateObject(event.name)) hook->after(event);
}

void StateMachine::removeSelf() {
    if (const Ref<BaseState> state = getStateObject(state_)) state->removeSelf();
}

}  // namespace ruxi
