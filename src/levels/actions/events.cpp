/*
 * Connects orders through the named signals of a game. `event_dispatcher` emits a signal, and
 * `event_register` subscribes to one and, when it comes, calls a method of the game or runs
 * further orders on its target. Both build the signal's name with withSuffix(), so they meet only
 * if event and id agree. Without a game neither does anything.
 */
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

constexpr std::string_view methodPrefix = "game:";

std::string withSuffix(const std::string& event, const Action& action) {
    // For the event "open", no id gives "open", the id "door" gives "open-door", and "self" puts
    // the target's unique name after the dash.
    const std::string id = action.text("id");
    if (id.empty()) return event;
    return event + "-" + (id == "self" ? uniqueNameOf(action.target) : id);
}

void dispatchEvent(LevelContext&, Action& action) {
    if (!action.GAME) return;
    const std::string event = action.text("event");
    const std::string name = withSuffix(event.empty() ? action.GAME->SIG_DEFAULT : event, action);
    Log.debug("event_dispatcher, sigName = " + name);
    action.GAME->signals().emit(name, signalArgument(action));
}

// Each run adds a listener. They end with the context, which the game may outlive.
class EventRegister : public Action {
  public:
    using Action::Action;
    void removeSelf() override { listeners_.clear(); }

  private:
    void run(LevelContext& context) override {
        if (!GAME || text("event").empty() || text("listener").empty()) return;
        const std::string name = withSuffix(text("event"), *this);
        Log.debug((flag("once") ? "event_register_once, sigName = " : "event_register, sigName = ") + name);
        // The action joins the context at its first listener only. However often it runs, it is
        // listed once, and its removal ends all the subscriptions together.
        if (listeners_.empty()) context.enterFrames.add(this);
        // The index is read before the new subscription is appended, so it is that subscription's
        // own place: with two listeners present, the third gets 2. Entries are reset but not
        // erased, which keeps the later places right.
        listeners_.push_back(GAME->signals()[name].subscribe(
            [self = Ref(this), context = Ref(&context), index = listeners_.size()](const Values&) {
                // Ends before the orders run, so a one-time listener that causes the same signal
                // again does not hear it twice.
                if (self->flag("once")) self->listeners_[index].reset();
                self->hear(*context);
            }));
    }

    void hear(LevelContext& context) {
        // "game:open" calls the game's method "open", even when the target is gone. Other text is
        // taken as orders, which need a target that still exists.
        const std::string listener = text("listener");
        if (listener.starts_with(methodPrefix))
            GAME->callMethod(listener.substr(methodPrefix.size()));
        else if (!target->isRemoved())
            parseAndRun(context, listener, target);
    }

    std::vector<Subscription> listeners_;
};

}  // namespace

ActionTypes eventActions() {
    return {
        {"event_dispatcher",
         Listed::outside,
         {textProperty("id", "", 0, 100), textProperty("event", "", 0, 100)},
         runs(dispatchEvent)},
        {"event_register",
         Listed::outside,
         {textProperty("id"), flagProperty("once", false), textProperty("event", {}, 0, 100),
          textProperty("listener", {})},
         makes<EventRegister>()},
    };
}

}  // namespace ruxi::levels
