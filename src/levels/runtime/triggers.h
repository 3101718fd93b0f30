#pragma once

#include <map>

#include "engine/display/object.h"
#include "lib/system/callback.h"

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

// A box in the frame of a painted figure's canvas. Those of painted cells have id, row and column, from 1.
struct PaintedShape {
    Vec2 centre;
    double halfWidth = 0, halfHeight = 0;
    int id = 0, row = 0, column = 0;
};

// What `placePintamo` and `pintamoComplete` carry. It is empty for all other triggers.
struct Painting {
    Ref<DisplayObject> layer;
    std::vector<PaintedShape> shapes;
};

// Who listens to which trigger. An error ends the listener that threw it, and is reported.
class TriggerHub {
  public:
    void listen(const Trigger& trigger, Callback<const Painting&> listener);
    void emit(const Trigger& trigger, const Painting& painting = {}) const;
    bool hasListener(const Trigger& trigger) const;
    void clear(const Trigger& trigger);
    void clearAll();

  private:
    using Key = std::tuple<const DisplayObject*, TriggerKind, Side>;
    struct Entry {
        Ref<DisplayObject> object;  // held, so that no other object gets its address
        Signal<const Painting&> signal;
    };
    static Key keyOf(const Trigger& trigger) { return {trigger.object.get(), trigger.kind, trigger.side}; }

    std::map<Key, Entry> entries_;
};

}  // namespace ruxi::levels
