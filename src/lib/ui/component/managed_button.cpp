#include "lib/ui/component/managed_button.h"

#include "engine/display/touches.h"

namespace ruxi::component {

namespace {

HeldButtons heldManagedButtons;

}  // namespace

ManagedButton::ManagedButton(DisplayObject& target, ManagedButtonOptions options)
    : Behaviour(target),
      region_(options.region),
      filter_(options.filter),
      onEvent_(std::move(options.onEvent)),
      isTap_(options.tap),
      look_(target, options.overScale) {
    options.onPress.listenTo(onPress);
    options.onRelease.listenTo(onRelease);
}

bool ManagedButton::touch(TouchEvent& event) {
    // Somebody may have taken the touch over, or freed all of them.
    if (eid_ && touches().owner(*eid_) != &target()) letGo();
    if (eid_ && *eid_ != event.id) return false;
    if (event.phase == TouchPhase::began)
        begin(event);
    else if (!event.isFocused || !eid_)
        return onEvent_ && onEvent_(event);
    else if (event.phase == TouchPhase::moved)
        move(event);
    else
        end(event);
    return true;
}

void ManagedButton::begin(TouchEvent& event) {
    eid_ = event.id;
    pressPlace_ = {event.x, event.y};
    pressPoint_ = pressPlace_ - target().localToContent({});
    heldManagedButtons.hold(event.id, filter_);
    touches().setFocus(target(), event.id, FocusStrength::yielding);
    watch_.start(event.id);
    look_.show(true);
    onPress.emit(event);
}

void ManagedButton::move(const TouchEvent& event) {
    const bool isStill = isInside(event);
    if (isTap_ && !isStill)
        letGo();
    else
        look_.show(isStill);
}

void ManagedButton::end(TouchEvent& event) {
    touches().unsetFocus(event.id);
    if (event.phase == TouchPhase::ended && heldManagedButtons.isHeld(event.id) && isInside(event)) {
        onRelease.emit(event);
        heldManagedButtons.release(filter_);
    } else {
        event.phase = TouchPhase::cancelled;
    }
    letGo();
}

bool ManagedButton::isInside(const TouchEvent& event) const {
    const Vec2 point{event.x, event.y};
    if (!isTap_) return isOn(target(), region_, point);
    // On the screen too: under a whole hand the list moves the cell along with its finger.
    const Vec2 region = region_.value_or(tapRegion);
    return isNear(target().localToContent({}) + pressPoint_, region, point) &&
           isNear(pressPlace_, region, point);
}

void ManagedButton::letGo() {
    if (!eid_) return;
    if (touches().owner(*eid_) == &target()) touches().unsetFocus(*eid_);
    heldManagedButtons.drop(*eid_);
    watch_.stop(*eid_);
    eid_.reset();
    look_.show(false);
}

}  // namespace ruxi::component
