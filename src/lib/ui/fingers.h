#pragma once

#include <vector>

#include "engine/base/geometry.h"
#include "engine/display/touch_event.h"

namespace ruxi {

class DisplayObject;

// The fingers that drag one thing together: it follows their middle. A finger
// that comes or goes moves nothing.
class Fingers {
  public:
    bool isEmpty() const { return fingers_.empty(); }
    bool has(const TouchId& id) const;

    void put(const TouchId& id, Vec2 place);
    void drop(const TouchId& id);
    // Drops those whose touch an object no longer holds.
    void keepThoseOf(const DisplayObject& owner);
    // Returns how far the middle went.
    Vec2 move(const TouchId& id, Vec2 place);

  private:
    struct Finger {
        TouchId id;
        Vec2 place;
    };
    std::vector<Finger> fingers_;
};

}  // namespace ruxi
