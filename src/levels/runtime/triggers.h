#pragma once

#include <map>

#include "engine/display/object.h"

namespace ruxi::levels {

enum class TriggerKind {
    load,
    setTag,
    // By the car.
    collide,
    collideEnded,
    repeatableCollide,
    repeatableCollideEnded,
    // By a named object.
    collideWithBegan,
    collideWithEnded,
    repeatableCollideWithBegan,
    repeatableCollideWithEnded,
    touch,
    buttonPress,
    buttonRelease,
    playerTrigger,
    camera,
    counter,
    repeatableCounter,
    placePintamo,
    pintamoComplete
};

// The side of the object on which the car is. A misspelt side is `unknown`, and never fires.
enum class Side { any, left, right, top, bottom, unknown };

struct Trigger {
    Ref<DisplayObject> object;  // may be empty
    TriggerKind kind = TriggerKind::load;
    Side side = Side::any;
};

// Who listens to which trigger. An error ends the listener that threw it, and is reported.
class TriggerHub {
  public:
    void listen(const Trigger& trigger, std::function<void()> listener);
    void emit(const Trigger& trigger) const;
    bool hasListener(const Trigger& trigger) const;
    void clear(const Trigger& trigger);
    void clearAll();

  private:
    using Key = std::tuple<const DisplayObject*, TriggerKind, Side>;
    struct Entry {
        Ref<DisplayObject> object;  // held, so that no other object gets its address
        Signal<> signal;
    };
    static Key keyOf(const Trigger& trigger) { return {trigger.object.get(), trigger.kind, trigger.side}; }

    std::map<Key, Entry> entries_;
};

}  // namespace ruxi::levels
