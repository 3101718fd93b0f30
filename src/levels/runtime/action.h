#pragma once

#include "levels/runtime/control_update.h"
#include "levels/runtime/level_context.h"
#include "levels/runtime/properties.h"

namespace ruxi::levels {

// One order, read and checked.
struct ActionSetup {
    Ref<LevelContext> ctx;  // the context that created it
    std::string_view actionName;
    Ref<DisplayObject> target;    // never empty; a role may take its place later
    bool hasTargetProp = false;   // the order named its target …
    bool targetAltering = false;  // … and that is another object
    Values properties;            // the keys of the schema
    Values extension;             // all others
};

// What an order does, any number of times. A subclass takes `ActionSetup` first in its constructor, which
// runs when the order is read, and implements run(). An action may list itself in the context as the record
// of what it started; its timers and listeners then end in removeSelf(). A timer of the context captures
// `Ref(this)`, since an action made at run time has no other owner.
class Action : public LevelPart, public ActionSetup {
  public:
    explicit Action(ActionSetup setup) : ActionSetup(std::move(setup)) {}

    // Runs now, or after `delay`, also when the target has gone by then.
    void execute();
    // For a mini game that holds the action.
    virtual void onControlUpdate(const ControlUpdate& /*update*/) {}

    // Properties of the schema. One without a value reads as 0, "" or false.
    bool has(std::string_view name) const { return !properties[name].isNone(); }
    double number(std::string_view name) const { return properties[name].toNumber().value_or(0); }
    std::string text(std::string_view name) const { return properties[name].toText(); }
    bool flag(std::string_view name) const { return properties[name].toFlag().value_or(false); }

    // What `game`, `role` and `context` choose, from the first run on. Either may be empty.
    Ref<Game> GAME;
    Ref<Vehicle> ROLE;

    LevelPiece* piece() const;  // of the target; may be null
    // An object of that piece, by name or "$variable". require() throws where find() gives nothing.
    Ref<DisplayObject> find(const std::string& name) const;
    Ref<DisplayObject> require(const std::string& name) const;

  protected:
    // `context` is the one to work in: a sub-level where the order names one, else `ctx`.
    virtual void run(LevelContext& context) = 0;

  private:
    void runNow();
    Ref<LevelContext> contextNamed(const std::string& name) const;
};

using ActionFactory = std::function<Ref<Action>(ActionSetup)>;

// For a class: `makes<Swing>(Axis::x)` calls `Swing(setup, Axis::x)`.
template <class T, class... Args>
ActionFactory makes(Args... args) {
    return [args...](ActionSetup setup) { return Ref<Action>(new T(std::move(setup), args...)); };
}
// For an action without state.
ActionFactory runs(std::function<void(LevelContext&, Action&)> function);

// Where an action may be used: in every level, or only where the host admits all actions. In a race the
// latter do not exist.
enum class Listed { inVocabulary, outside };

// A row of the table of actions.
struct ActionType {
    std::string_view name;
    Listed listed = Listed::outside;
    Schema schema;  // without `delay`, `game`, `role` and `context`, which all have
    ActionFactory make;
    // A further check of the order's items, before the schema reads them. It throws for a faulty one.
    std::function<void(const Values& items, const Ref<DisplayObject>& target)> check = {};
};
using ActionTypes = std::vector<ActionType>;

}  // namespace ruxi::levels
