#include "lib/ui/button/press.h"

#include <algorithm>
#include <cmath>

#include "engine/display/touches.h"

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
    if (isPressed) {
        restScale_ = {object_.xScale, object_.yScale};
        object_.scale(overScale, overScale);
        pressedScale_ = {object_.xScale, object_.yScale};
        return true;
    }
    // A scale that somebody set meanwhile, such as a pop-in, is the true one.
    if (object_.xScale == pressedScale_.x) object_.xScale = restScale_.x;
    if (object_.yScale == pressedScale_.y) object_.yScale = restScale_.y;
    return true;
}

bool isOn(const DisplayObject& object, const std::optional<Vec2>& region, Vec2 point) {
    const Bounds bounds = object.contentBounds();
    return region ? isNear(bounds.centre(), *region, point) : bounds.contains(point);
}

bool isNear(Vec2 centre, Vec2 region, Vec2 point) {
    return std::abs(point.x - centre.x) <= region.x / 2 && std::abs(point.y - centre.y) <= region.y / 2;
}

void FocusWatch::start(const TouchId& id) {
    if (ids_.empty()) timerMgr_.setInterval(1, [this] { check(); });
    ids_.push_back(id);
}

void FocusWatch::stop(const TouchId& id) {
    std::erase(ids_, id);
    if (ids_.empty()) timerMgr_.cancelAll();
}

void FocusWatch::check() {
    const auto lost =
        std::ranges::find_if(ids_, [this](const TouchId& id) { return touches().owner(id) != &object_; });
    if (lost == ids_.end()) return;
    const TouchId id = *lost;
    stop(id);
    onLost_(id);
}

}  // namespace ruxi
