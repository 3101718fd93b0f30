#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/physics/joint.h"

namespace ruxi {

// Lets fingers drag bodies that stay under physics. Each finger that lands on a
// body itself, not just inside its bounds, pulls it with a joint of its own.
//
// Listeners hear "began" before the joint exists, "moved" after its target has
// moved, and "ended" or "cancelled" after it is gone. A drag is cancelled when
// its body, the dragger or a listener is removed; the finger must then be put
// down anew.
class PhysicMtouchDragger : public RefCounted {
  public:
    using Listener = std::function<void(const TouchEvent&)>;

    explicit PhysicMtouchDragger(double force = 9999999) : force(force) {}

    double force;  // of each finger from now on, N

    void addObject(const Ref<DisplayObject>& object);
    // Also cancels the drags of all other objects.
    void removeObject(const DisplayObject& object);
    std::vector<Ref<DisplayObject>> getObjects() const;
    // "1", "2" …: its place among the objects when it was added. Empty for one that was not.
    std::string dragId(const DisplayObject& object) const;
    // How many fingers drag an object. One that was just lifted no longer counts when listeners hear of it.
    int mtouchTimers(const DisplayObject& object) const;

    ListenerId addListener(Listener listener) { return dragged_.add(std::move(listener)); }
    // Stops the dragger for good.
    void removeListener(ListenerId id);

    void cancel();
    // Also happens when the last holder lets go.
    void removeSelf();

  private:
    struct Draggable {
        Ref<DisplayObject> object;
        std::string id;
        ListenerId removalHook;
    };
    struct Finger {
        TouchId id;
        Ref<DisplayObject> object;
        Ref<physics::Joint> joint;  // empty once its drag is over
    };

    void onLastRelease() override { removeSelf(); }
    bool touch(TouchEvent event);
    bool begin(const TouchEvent& event);
    void endDrag(const Ref<physics::Joint>& joint, const TouchEvent& event);
    void cancelDrags(const std::function<bool(const Finger&)>& isMeant);
    void forget(const DisplayObject& object);
    void dropFingers(const std::function<bool(const Finger&)>& isMeant);
    Finger* finger(const TouchId& id);

    std::vector<Draggable> objects_;
    std::vector<Finger> fingers_;
    Signal<const TouchEvent&> dragged_;
    bool isStopped_ = false;
    Subscription everyTick_;
};

}  // namespace ruxi
