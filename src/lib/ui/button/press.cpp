#include "lib/ui/button/press.h"

#include <algorithm>
#include <cmath>

namespace ruxi {

void HeldButtons::drop(const TouchId& id) {
    std::erase_if(held_, [&](const Held& held) { return held.id == id; });
}

bool HeldButtons::isHeld(const TouchId& id) const {
    return std::ranges::count(held_, id, &Held::id) > 0;
}

void HeldButtons::release(const Filter& winner) {
    std::erase_if(held_, [&](const Held& held) { return held.filter.checkConflict(winner); });
}

bool PressedLook::show(bool isPressed) {
    if (isShown_ == isPressed) return false;
    isShown_ = isPressed;
    const double factor = isPressed ? overScale_ : 1 / overScale_;
    object_.scale(factor, factor);
    return true;
}

bool isOn(const DisplayObject& object, const std::optional<Vec2>& region, Vec2 point) {
    const Bounds bounds = object.contentBounds();
    return region ? isNear(bounds.centre(), *region, point) : bounds.contains(point);
}

bool isNear(Vec2 centre, Vec2 region, Vec2 point) {
    return std::abs(point.x - centre.x) <= region.x / 2 && std::abs(point.y - centre.y) <= region.y / 2;
}

}  // namespace ruxi
