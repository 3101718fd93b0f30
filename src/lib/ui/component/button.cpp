#include "lib/ui/component/button.h"

#include "engine/display/touches.h"

namespace ruxi::component {

namespace {
HeldButtons heldButtons;
}

Button::Button(DisplayObject& target, ButtonOptions options)
    : Behaviour(target), region_(options.region), filter_(options.filter), look_(target, options.overScale) {
    options.onPress.listenTo(onPress);
    options.onRelease.listenTo(onRelease);
    options.onEnsure.listenTo(onEnsure);
    options.onCancel.listenTo(onCancel);
}

bool Button::touch(TouchEvent& event) {
    if (event.phase == TouchPhase::began) {
        begin(event);
        return true;
    }
    if (!event.isFocused) return false;
    if (event.phase == TouchPhase::moved) {
        if (isFocused_) showPressed(isOn(target(), region_, {event.x, event.y}));
        return isFocused_;
    }
    // Of two fingers on the button the first to end decides.
    const bool isDecided = !isFocused_;
    watch_.stop(event.id);
    if (!isDecided) {
        touches().unsetFocus(event.id);
        end(event);
    }
    heldButtons.drop(event.id);
    return !isDecided;
}

void Button::begin(TouchEvent& event) {
    heldButtons.hold(event.id, filter_);
    touches().setFocus(target(), event.id, FocusStrength::firm);
    watch_.start(event.id);
    isFocused_ = true;
    showPressed(true);
    onPress.emit(event);
}

void Button::end(TouchEvent& event) {
    isFocused_ = false;
    if (event.phase == TouchPhase::cancelled) {
        onCancel.emit(event);
    } else if (heldButtons.isHeld(event.id) && isOn(target(), region_, {event.x, event.y})) {
        onRelease.emit(event);
        heldButtons.release(filter_);
    } else {
        onEnsure.emit(event);
        event.phase = TouchPhase::cancelled;
    }
    showPressed(false);
}

void Button::showPressed(bool isPressed) {
    if (look_.show(isPressed)) onViewChange.emit(isPressed);
}

void Button::lose(const TouchId& id) {
    const Ref<Button> self = this;  // a listener may remove it
    heldButtons.drop(id);
    if (!isFocused_ || !watch_.isEmpty()) return;
    TouchEvent event;
    event.phase = TouchPhase::cancelled;
    event.id = id;
    event.target = &target();
    end(event);
}

}  // namespace ruxi::component
