/*
 * Subscribes to one object's collisions and reports its meeting or parting with one other object
 * through a short timer of the context.
 */
#include "levels/runtime/contact_counter.h"

#include "levels/runtime/level_context.h"

namespace ruxi::levels {

namespace {

constexpr double contactDelay = 10;

}  // namespace

Subscription watchContacts(LevelContext& ctx, ContactWatch watch, std::function<void()> callback) {
    Signal<const physics::Collision&>& collisions = physics::collisionsOf(*watch.object);
    return collisions.subscribe([ctx = Ref(&ctx), watch = std::move(watch), callback = std::move(callback),
                                 contacts = ContactCounter(),
                                 isSpent = false](const physics::Collision& collision) mutable {
        if (isSpent || collision.other != watch.other) return;
        // Counting comes first, because the counter needs both phases even if only one is watched.
        if (!contacts.count(collision.phase) || collision.phase != watch.phase) return;
        // Spent at the contact, not in the callback, so another contact within the delay cannot
        // fire again.
        isSpent = !watch.isRepeatable;
        ctx->timerMgr.setTimeout(contactDelay, [object = watch.object, callback] {
            if (!object->isRemoved()) callback();
        });
    });
}

}  // namespace ruxi::levels
