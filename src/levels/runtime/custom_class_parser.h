#pragma once

#include <unordered_map>

#include "levels/runtime/action.h"
#include "levels/runtime/contact_counter.h"

namespace ruxi::levels {

// Makes the trigger keys of level objects live in one context: reads their orders, and listens for what
// fires them. Each object is parsed once. An error in the level, also in an onLoad order, is thrown.
class CustomClassParser {
  public:
    explicit CustomClassParser(LevelContext& ctx) : ctx_(ctx) {}

    // Parses all, then runs their onLoad orders.
    void parseAndRegister(const std::vector<Ref<DisplayObject>>& objects);
    // The same, for a host with a car: its contacts fire triggers, in sub-levels too.
    void registerWithCar(const std::vector<Ref<DisplayObject>>& objects);

    // Switches the object's triggers off. Three kinds go on: those for one side of the object, `onCamera` and
    // `onCarEnd`.
    void clearSignal(const Ref<DisplayObject>& object);
    // Actions that aim at one object aim at another from now on.
    void replaceTarget(const Ref<DisplayObject>& old, const Ref<DisplayObject>& replacement);
    // The actions of one of an object's keys, such as "onPlayerTrigger".
    std::vector<Ref<Action>> actionsOf(const Ref<DisplayObject>& object, std::string_view key) const;

    // What the counter triggers of an object watch. Null for an object without any.
    double* actionCounterValue(const Ref<DisplayObject>& object);
    // The objects of a piece whose counter triggers still wait.
    std::vector<Ref<DisplayObject>> counters(const LevelPiece* piece) const;

    void removeSelf();  // for the context

  private:
    struct Key;
    static const Key keys[];
    struct Parsed {
        Ref<DisplayObject> object;
        std::vector<std::pair<std::string_view, std::vector<Ref<Action>>>> actions;  // by key
        std::vector<Subscription> sources;
        std::optional<ContactCounter> carContacts;
        bool awaitsLoad = false, awaitsCarStart = false, awaitsCarEnd = false;
        ListenerId touchListener = 0;
        std::optional<double> counterValue;
    };
    struct Counter {
        Trigger trigger;
        const double* value = nullptr;
        double awaited = 0;
    };

    void parse(const Ref<DisplayObject>& object);
    void parseKey(Parsed& parsed, const Key& key, std::string orders);
    void watchNamedObject(Parsed& parsed, const Trigger& trigger, const std::string& name);
    void watchTouch(Parsed& parsed, const Trigger& trigger);
    void watchButton(Parsed& parsed, const Trigger& trigger);
    void watchCounter(Parsed& parsed, const Trigger& trigger, const std::string& awaited);
    void checkCounters();
    void fireCarTriggers(Parsed& parsed, bool hasBegun, const Vehicle& car);
    void onCarCollision(const physics::Collision& collision, const Vehicle& car);

    LevelContext& ctx_;
    std::unordered_map<const DisplayObject*, Parsed> parsed_;
    std::vector<Counter> counters_;
    Subscription everyTick_, carCollisions_;
};

}  // namespace ruxi::levels
