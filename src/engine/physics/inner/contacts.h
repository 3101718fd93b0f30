#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/collisions.h"
#include "engine/physics/inner/simulation.h"

namespace ruxi::physics::detail {

// Collects what the library reports during its steps, when nothing may be
// changed, and sends it afterwards. It outlives the world, since a listener may
// stop that.
class Contacts : public b2ContactListener {
  public:
    // Sends what has been collected. What the listeners cause waits for the next call.
    void deliver();
    void clear();

  private:
    struct Side {
        Ref<Body> body;
        Ref<DisplayObject> object;
        int fixture;
    };
    struct Key {
        const Body *a, *b;
        int fixtureA, fixtureB;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };
    // Two fixtures that touch. One fixture of ours may be many to the library.
    struct Pair {
        Key key;
        Side a, b;
        int contacts = 0;
        int endedAt = -1;  // place of its "ended" in the queue
        bool isAnnounced = false;
    };
    struct Event {
        std::shared_ptr<Pair> pair;  // empty when the event was called off
        CollisionPhase phase;
    };
    struct QueuedImpact {
        Signal<const Impact&>* signal;
        Impact impact;
    };

    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;
    void PreSolve(b2Contact* contact, const b2Manifold*) override;
    void PostSolve(b2Contact* contact, const b2ContactImpulse* impulse) override;

    static Key keyOf(b2Contact& contact);
    void queueImpact(Signal<const Impact&>& signal, b2Contact& contact, double impulse);
    void deliverQueue();
    static void send(Pair& pair, CollisionPhase phase);

    std::unordered_map<Key, std::shared_ptr<Pair>, KeyHash> pairs_;
    std::vector<Event> queue_;
    std::vector<QueuedImpact> impacts_;
    bool isDelivering_ = false;
};

Contacts& contacts();

}  // namespace ruxi::physics::detail
