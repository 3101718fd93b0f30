#include "lib/ui/component/horizontal_drag.h"

#include "engine/display/touches.h"
#include "lib/math/geometry.h"

namespace ruxi::component {

bool HorizontalDrag::touch(TouchEvent& event) {
    if (event.phase == TouchPhase::began) {
        touches().setFocus(target(), event.id, FocusStrength::yielding);
        return true;
    }
    if (!event.isFocused) return false;
    const bool isDone = event.phase != TouchPhase::moved || letsGo(event);
    // What was pulled out may hold the touch by now.
    if (isDone && touches().owner(event.id) == &target()) touches().unsetFocus(event.id);
    return true;
}

bool HorizontalDrag::letsGo(TouchEvent& event) const {
    const Vec2 start{event.xStart, event.yStart}, now{event.x, event.y};
    if (distance(start, now) <= options_.distance) return false;
    const double angle = angleOf(start, now);
    const bool isOut = angle >= leastAngle_ && angle <= mostAngle_;
    return !isOut || (options_.onDragUp && options_.onDragUp(event));
}

}  // namespace ruxi::component
