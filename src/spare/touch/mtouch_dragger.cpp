/*
 * Moves the target by the way of each finger that began on it, keeping the last place of each
 * under its id.
 */
#include "spare/touch/mtouch_dragger.h"

#include "engine/display/group.h"
#include "engine/display/touches.h"

namespace ruxi::spare {

bool MTouchDragger::touch(TouchEvent& event) {
    const Vec2 now{event.x, event.y};
    if (event.phase == TouchPhase::began) {
        touches().setFocus(target(), event.id);
        places_[event.id] = now;
        options_.onBegan(event);
        return true;
    }
    const auto finger = places_.find(event.id);
    // A finger that slid in without a began phase was not stored, and its touch goes on.
    if (finger == places_.end()) return false;
    if (event.phase != TouchPhase::moved) {
        places_.erase(finger);
        options_.onEnded(event);
        return true;
    }
    const Group& frame = target().parent() ? *target().parent() : stage();
    // Both places are converted now, so a parent that moved meanwhile adds nothing; in a parent
    // scaled by 2, 10 units of finger become 5.
    const Vec2 way = (frame.contentToLocal(now) - frame.contentToLocal(std::exchange(finger->second, now))) *
                     options_.share;
    target().translate(way.x, way.y);
    options_.onMoved(event);
    return true;
}

}  // namespace ruxi::spare
