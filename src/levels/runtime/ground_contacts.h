#pragma once

#include <algorithm>
#include <vector>

#include "engine/physics/collisions.h"

namespace ruxi::levels {

// Whether a vehicle stands on something. It keeps the contacts that it has counted, since the other object
// may be hidden, become a sensor or go between the two ends of one.
class GroundContacts {
  public:
    // `isGround` matters only when the contact begins.
    void count(const physics::Collision& collision, bool isGround) {
        const Contact contact{collision.target.get(), collision.other, collision.fixture,
                              collision.otherFixture};
        if (collision.phase == physics::CollisionPhase::ended)
            std::erase(contacts_, contact);
        else if (isGround)
            contacts_.push_back(contact);
    }
    bool isTouching() const { return !contacts_.empty(); }
    void clear() { contacts_.clear(); }

  private:
    struct Contact {
        const DisplayObject* member;
        Ref<DisplayObject> other;
        int fixture, otherFixture;
        bool operator==(const Contact&) const = default;
    };
    std::vector<Contact> contacts_;
};

}  // namespace ruxi::levels
