#pragma once

#include <functional>
#include <map>

#include "engine/physics/collisions.h"

namespace ruxi::levels {

// One of two objects that touch.
struct CollisionSide {
    Ref<DisplayObject> sprite;
    std::string lhFixtureName;  // the object's own name where the fixture has none
    int lhFixtureId = 0;
};

struct TagCollision {
    CollisionSide a, b;                            // in the order of the registered tags
    std::optional<physics::CollisionPhase> phase;  // for `beginOrEnd`
    double impulse = 0;                            // for `post`
};

// Callbacks for collisions between level objects, by the pair of their tags. At most one runs for an event.
// All run after the physics step, and may register and cancel.
class TagCollisions {
  public:
    enum Kind { beginOrEnd, pre, post };
    using Callback = std::function<void(const TagCollision&)>;

    // Nothing is reported before this call.
    void useVandemapCollisionHandling();
    // In place of the one that this ordered pair has.
    void registerCallbackBetweenTags(Kind kind, int tagA, int tagB, Callback callback);
    // The older, misspelt names. They register, and write a console line that asks for the right one.
    void registerPreColisionCallbackBetweenTags(int tagA, int tagB, Callback callback);
    void registerPostColisionCallbackBetweenTags(int tagA, int tagB, Callback callback);
    void cancelCallbackBetweenTags(Kind kind, int tagA, int tagB);
    void clear();

  private:
    void dispatch(Kind kind, const physics::Impact& contact,
                  std::optional<physics::CollisionPhase> phase = {}) const;

    std::map<std::tuple<Kind, int, int>, Callback> callbacks_;
    Subscription subscriptions_[3];
};

}  // namespace ruxi::levels
