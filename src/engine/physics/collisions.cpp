/*
 * Turns the contact callbacks that Box2D makes during its steps into queued events, and emits them
 * to listeners afterwards. BeginContact and EndContact count the library's contacts for each pair
 * of fixtures in `pairs_` and queue an event when the count leaves or reaches zero, while PreSolve
 * and PostSolve queue impacts. deliver() swaps both queues out and sends the collisions first,
 * then the impacts. The signals are function statics and the listeners of single objects sit in
 * one map, so they do not depend on any world.
 */
#include "engine/physics/collisions.h"

#include <numeric>

#include "engine/physics/inner/contacts.h"

namespace ruxi::physics {

namespace {

using CollisionSignal = Signal<const Collision&>;

std::unordered_map<const DisplayObject*, CollisionSignal>& objectListeners() {
    static std::unordered_map<const DisplayObject*, CollisionSignal> listeners;
    return listeners;
}

void tellTarget(const Collision& event) {
    const auto found = objectListeners().find(event.target.get());
    if (found == objectListeners().end()) return;
    // Once a listener has removed the object, those after it hear nothing.
    found->second.any([&](const auto& listener) {
        guarded([&] { listener(event); });
        return event.target->isRemoved();
    });
}

}  // namespace

Signal<const Collision&>& collisionsOf(DisplayObject& object) {
    if (object.isRemoved()) {
        // Removed objects share this signal. It is emptied at each request, so listeners do not
        // pile up on it.
        static CollisionSignal unheard;
        unheard.clear();
        return unheard;
    }
    const auto [entry, isNew] = objectListeners().try_emplace(&object);
    // One hook for each entry: a second would extract an empty node, on which mapped() is
    // undefined.
    if (isNew)
        object.addRemovalHook([key = &object] {
            // Taken out first: what the listeners hold may remove more objects.
            objectListeners().extract(key).mapped().clear();
        });
    // The reference stays good while other objects are added, since an unordered_map does not move
    // its elements.
    return entry->second;
}

Signal<const Collision&>& collision() {
    static CollisionSignal signal;
    return signal;
}

Signal<const Impact&>& preCollision() {
    static Signal<const Impact&> signal;
    return signal;
}

Signal<const Impact&>& postCollision() {
    static Signal<const Impact&> signal;
    return signal;
}

namespace detail {

Contacts& contacts() {
    static Contacts all;
    return all;
}

std::size_t Contacts::KeyHash::operator()(const Key& key) const {
    const std::hash<const Body*> hash;
    return (hash(key.a) + key.fixtureA) * 1000003 + hash(key.b) + key.fixtureB;
}

// The same for both orders in which the library may name the two.
Contacts::Key Contacts::keyOf(b2Contact& contact) {
    b2Fixture *a = contact.GetFixtureA(), *b = contact.GetFixtureB();
    if (std::less()(stateOf(*b).handle, stateOf(*a).handle)) std::swap(a, b);
    return {stateOf(*a).handle, stateOf(*b).handle, numberOf(*a), numberOf(*b)};
}

void Contacts::BeginContact(b2Contact* contact) {
    const auto sideOf = [](b2Fixture* fixture) {
        return Side{stateOf(*fixture).handle, stateOf(*fixture).object, numberOf(*fixture)};
    };
    const Key key = keyOf(*contact);
    std::shared_ptr<Pair>& pair = pairs_[key];
    if (!pair)
        pair = std::make_shared<Pair>(key, sideOf(contact->GetFixtureA()), sideOf(contact->GetFixtureB()));
    // Only the first contact of a pair counts as a meeting. A box that lies on three edges of one
    // chain makes three contacts, 0 to 3, and queues one event.
    if (pair->contacts++ > 0) return;
    // The pair has parted earlier in this tick. Emptying that "ended" in place, and queueing no
    // "began", hides both and leaves the other places in the queue as they were.
    if (pair->endedAt >= 0)
        queue_[std::exchange(pair->endedAt, -1)].pair = nullptr;
    else
        queue_.push_back({pair, CollisionPhase::began});
}

void Contacts::EndContact(b2Contact* contact) {
    const auto found = pairs_.find(keyOf(*contact));
    // An end for a pair that is not in the map, as after clear(), is ignored.
    if (found == pairs_.end() || --found->second->contacts > 0) return;
    // The index is taken before the push: with two events queued, this one goes to place 2.
    found->second->endedAt = static_cast<int>(queue_.size());
    queue_.push_back({found->second, CollisionPhase::ended});
}

void Contacts::PreSolve(b2Contact* contact, const b2Manifold*) {
    if (!preCollision().isEmpty()) queueImpact(preCollision(), *contact, 0);
}

void Contacts::PostSolve(b2Contact* contact, const b2ContactImpulse* impulse) {
    if (postCollision().isEmpty()) return;
    const float* first = impulse->normalImpulses;
    // One impulse for each contact point is summed: 2 and 3 make 5.
    queueImpact(postCollision(), *contact, std::accumulate(first, first + impulse->count, 0.0));
}

void Contacts::queueImpact(Signal<const Impact&>& signal, b2Contact& contact, double impulse) {
    b2WorldManifold manifold{};
    contact.GetWorldManifold(&manifold);
    b2Fixture &a = *contact.GetFixtureA(), &b = *contact.GetFixtureB();
    // The place reported is the first contact point, also when two points share the load. The
    // signal is kept by address, which works because both signals are static.
    impacts_.push_back({&signal,
                        {stateOf(a).object, stateOf(b).object, numberOf(a), numberOf(b),
                         simulation()->scale.units(manifold.points[0]), impulse}});
}

void Contacts::deliver() {
    // A listener that leads back here returns at once, and what it caused stays in the queues.
    if (std::exchange(isDelivering_, true)) return;
    deliverQueue();
    // A listener has stopped the world: no further tick will send the ends.
    if (!simulation()) deliverQueue();
    isDelivering_ = false;
}

void Contacts::deliverQueue() {
    // Swapped out, because listeners may add to the queues while these are being walked.
    const std::vector<Event> events = std::exchange(queue_, {});
    const std::vector<QueuedImpact> impacts = std::exchange(impacts_, {});
    queue_.reserve(events.size());
    // Ended pairs leave the map before any listener runs. Their endedAt is a place in the old
    // queue, and a new meeting would otherwise use it to empty an event of the new one. The events
    // still hold the pairs.
    for (const Event& event : events)
        if (event.pair && event.phase == CollisionPhase::ended) pairs_.erase(event.pair->key);
    for (const Event& event : events)
        if (event.pair) send(*event.pair, event.phase);
    // Asked only now, since the listeners of the collisions above may have taken a body away.
    for (const auto& [signal, impact] : impacts)
        if (bodyOf(*impact.a) && bodyOf(*impact.b)) signal->emit(impact);
}

void Contacts::send(Pair& pair, CollisionPhase phase) {
    // The "began" decides for both events: a pair that was not announced gets no "ended", and an
    // announced one gets it even if a body has died since.
    if (phase == CollisionPhase::began) pair.isAnnounced = pair.a.body->isAlive() && pair.b.body->isAlive();
    if (!pair.isAnnounced) return;
    const Collision event{phase, pair.a.object, pair.b.object, pair.a.fixture, pair.b.fixture};
    tellTarget(event);
    // Each object is told of itself as the target, so the sides are swapped.
    tellTarget({phase, pair.b.object, pair.a.object, pair.b.fixture, pair.a.fixture});
    collision().emit(event);
}

void Contacts::clear() {
    pairs_.clear();
    queue_.clear();
    impacts_.clear();
}

}  // namespace detail

}  // namespace ruxi::physics
