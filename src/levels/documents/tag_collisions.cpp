/*
 * Routes physics contacts to callbacks chosen by the tags of the two objects.
 * useVandemapCollisionHandling subscribes to three engine events, and each of them ends in
 * dispatch, which finds the callback by kind and tag pair and describes both sides to it.
 * Registering and subscribing are independent and can come in either order, but clear() undoes
 * both.
 */
#include "levels/documents/tag_collisions.h"

#include "levels/documents/lh_sprite.h"

namespace ruxi::levels {

namespace {

// A body's fixtures are numbered, and each LHFixture covers an inclusive run of numbers: with
// first 2 and last 4, number 3 belongs to it. The fallback reads levelObject() unchecked, so the
// caller must have made sure that it is not null.
CollisionSide sideOf(const Ref<DisplayObject>& object, int fixtureNumber) {
    if (const Ref<LHSprite> sprite = object.as<LHSprite>())
        for (const LHFixture& fixture : sprite->lhFixtures)
            if (fixtureNumber >= fixture.first && fixtureNumber <= fixture.last)
                return {object, fixture.lhFixtureName, fixture.lhFixtureID};
    return {object, levelObject(object)->lhUniqueName};
}

void warnOfOldName(const std::string& kind) {
    logLine("register" + kind + "ColisionCallbackBetweenTags is DEPRECATED. Please use register" + kind +
            "CollisionCallbackBetweenTags instead");
}

}  // namespace

void TagCollisions::useVandemapCollisionHandling() {
    // The Kind values 0 to 2 double as indexes into subscriptions_. This event has a phase but no
    // impulse, so it is repacked as an Impact and the phase travels separately.
    subscriptions_[beginOrEnd] = physics::collision().subscribe([this](const physics::Collision& event) {
        dispatch(beginOrEnd, {event.target, event.other, event.fixture, event.otherFixture}, event.phase);
    });
    subscriptions_[pre] =
        physics::preCollision().subscribe([this](const physics::Impact& event) { dispatch(pre, event); });
    subscriptions_[post] =
        physics::postCollision().subscribe([this](const physics::Impact& event) { dispatch(post, event); });
}

void TagCollisions::registerCallbackBetweenTags(Kind kind, int tagA, int tagB, Callback callback) {
    callbacks_[{kind, tagA, tagB}] = std::move(callback);
}

void TagCollisions::registerPreColisionCallbackBetweenTags(int tagA, int tagB, Callback callback) {
    registerCallbackBetweenTags(pre, tagA, tagB, std::move(callback));
    warnOfOldName("Pre");
}

void TagCollisions::registerPostColisionCallbackBetweenTags(int tagA, int tagB, Callback callback) {
    registerCallbackBetweenTags(post, tagA, tagB, std::move(callback));
    warnOfOldName("Post");
}

// Takes the tags in the order of registration: cancelling (2, 1) leaves a callback for (1, 2) in
// place.
void TagCollisions::cancelCallbackBetweenTags(Kind kind, int tagA, int tagB) {
    callbacks_.erase({kind, tagA, tagB});
}

void TagCollisions::clear() {
    callbacks_.clear();
    for (Subscription& subscription : subscriptions_) subscription.reset();
}

void TagCollisions::dispatch(Kind kind, const physics::Impact& contact,
                             std::optional<physics::CollisionPhase> phase) const {
    const LevelObject *a = levelObject(contact.a), *b = levelObject(contact.b);
    if (!a || !b) return;
    // The order of the contact is tried first, then the reverse. With a callback for tags (1, 2)
    // and a contact of 2 with 1, the first search fails, the second succeeds, and the sides are
    // swapped below so that event.a has tag 1. If both orders are registered, only the direct
    // match runs.
    auto found = callbacks_.find({kind, a->lhTag, b->lhTag});
    const bool isSwapped = found == callbacks_.end();
    if (isSwapped) found = callbacks_.find({kind, b->lhTag, a->lhTag});
    if (found == callbacks_.end()) return;

    TagCollision event{sideOf(contact.a, contact.fixtureA), sideOf(contact.b, contact.fixtureB), phase,
                       contact.impulse};
    if (isSwapped) std::swap(event.a, event.b);
    const Callback callback = found->second;  // it may cancel itself
    callback(event);
}

}  // namespace ruxi::levels
