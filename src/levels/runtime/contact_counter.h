#pragma once

#include "engine/physics/collisions.h"

namespace ruxi::levels {

// Turns the contacts of many fixtures into one touch-down and one parting.
class ContactCounter {
  public:
    // Returns whether this is the first contact, or the end of the last. The end of a contact whose
    // beginning it has not seen counts for nothing.
    bool count(physics::CollisionPhase phase) {
        if (phase == physics::CollisionPhase::began) return ++contacts_ == 1;
        return contacts_ > 0 && --contacts_ == 0;
    }
    bool isTouching() const { return contacts_ > 0; }

  private:
    int contacts_ = 0;
};

class LevelContext;

struct ContactWatch {
    Ref<DisplayObject> object, other;
    physics::CollisionPhase phase = physics::CollisionPhase::began;
    bool isRepeatable = true;
};
// Calls back 10 ms after two objects meet, or part, for as long as the result is kept.
[[nodiscard]] Subscription watchContacts(LevelContext& ctx, ContactWatch watch,
                                         std::function<void()> callback);

}  // namespace ruxi::levels
