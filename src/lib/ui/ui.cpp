/*
 * Builds three kinds of button out of pictures and a component that watches the finger. In Button,
 * tell() stands between that component and the listeners, and there a button is silenced.
 * SwitchButton shows one of several Buttons at a time and puts its own switching in front of their
 * release listeners. PushButton swaps two pictures instead of changing size.
 */
#include "lib/ui/ui.h"

#include <algorithm>

#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/display/transitions.h"
#include "lib/system/path_info.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/managed_button.h"

namespace ruxi::ui {

// --- Button

void Button::build() {
    // Goes in front of the other faces, so this picture gives the button its name and the touch
    // area its centre.
    if (!options_.image.empty()) options_.faces.insert(options_.faces.begin(), {options_.image});
    face_ = createIn<Group>(*this);
    for (const ButtonFace& face : options_.faces) {
        const Ref<Image> image = createIn<Image>(*face_, face.image, face.offsetX, face.offsetY);
        image->scale(face.scale, face.scale);
    }
    // Played files find a button by its picture.
    if (!options_.faces.empty()) name = pathinfo(options_.faces.front().image).basename;
    // After the faces, since the area is measured by the first of them.
    if (options_.touchRange) addTouchRange(*options_.touchRange);
    listen();
}

// The area is never smaller than the first picture: one of 100 by 40 with a range of 80 by 80
// gives 100 by 80. It is centred on that picture, not on the button's origin, so it stays around a
// face that is offset.
void Button::addTouchRange(Vec2 range) {
    Bounds face;
    if (const Ref<DisplayObject> first = face_->child(0)) face = *first->boundsThrough(first->transform());
    const Vec2 centre = face.centre();
    const Ref<Rect> area = createIn<Rect>(*this, centre.x, centre.y, std::max(range.x, face.width()),
                                          std::max(range.y, face.height()));
    area->isVisible = false;
    area->isHitTestable = true;
}

void Button::listen() {
    const auto press = [this] { tell(options_.onPress); };
    const auto release = [this] { tell(options_.onRelease); };
    // A button that can be moved gets the managed component even if isManaged is not set.
    // onReleaseOut is handed on only in the plain case below.
    if (options_.isManaged || options_.canMoved) {
        component::add<component::ManagedButton>(*this, {.overScale = options_.overScale,
                                                         .filter = options_.filter,
                                                         .onPress = press,
                                                         .onRelease = release,
                                                         .tap = options_.canMoved});
        return;
    }
    component::add<component::Button>(*this, {.overScale = options_.overScale,
                                              .filter = options_.filter,
                                              .onPress = press,
                                              .onRelease = release,
                                              .onEnsure = [this] { tell(options_.onReleaseOut); }});
}

// The flag is read when the event comes: a button silenced between press and release reports only
// the press. The component itself is not stopped.
void Button::tell(const Callback<Button&>& listener) {
    if (!stopReceiveTouchEvent) listener(*this);
}

// Needs face_, so it can be called only after build(). A new text replaces the old one.
void Button::setText(TextOptions text) {
    if (text_) text_->removeSelf();
    text_ = createIn<Text>(*face_, std::move(text));
}

// --- SwitchButton

void SwitchButton::build() {
    const int count = static_cast<int>(options_.items.size());
    for (int i = 0; i < count; ++i) {
        // A copy, so that the wrapped listener does not get into options_.
        ButtonOptions item = options_.items[i];
        // Of three items, the first two switch on release; the last has nothing to switch to and
        // keeps its own listener. The switch comes before the listener, which thus finds the next
        // item already shown.
        if (options_.autoSwitch && i + 1 < count)
            item.onRelease = [this, onRelease = item.onRelease](Button& button) {
                switchToNext();
                onRelease(button);
            };
        items_.push_back(createIn<Button>(*this, std::move(item)));
    }
    setDefault(0);
}

// Shows one item and hides the rest; an index outside the row would hide them all.
void SwitchButton::setDefault(int index) {
    curIdx_ = index;
    for (int i = 0; i < static_cast<int>(items_.size()); ++i) items_[i]->isVisible = i == index;
}

void SwitchButton::switchToNext() {
    if (curIdx_ + 1 >= static_cast<int>(items_.size())) return;
    setDefault(curIdx_ + 1);
    if (!options_.switchMode) return;
    // The item just shown grows from a tenth of its size to its full one.
    transitions().add(items_[curIdx_],
                      {.time = 200, .xScale = 0.1, .yScale = 0.1, .kind = TransitionKind::from});
}

// Returns to the first item, not to the one before: from 2 straight to 0.
void SwitchButton::switchBack() {
    if (curIdx_ == 0) return;
    // A finger that still holds the item must not let it go unseen.
    const Ref<Button> left = items_[curIdx_];
    setDefault(0);
    cancelAllTouchEvent(*left);
}

// Hidden items get the flag too, so it still holds after a switch.
void SwitchButton::setTouchable(bool isTouchable) {
    for (const Ref<Button>& item : items_) item->stopReceiveTouchEvent = !isTouchable;
}

// --- PushButton

void PushButton::build() {
    const Ref<Image> plain = createIn<Image>(*this, options_.image),
                     pressed = createIn<Image>(*this, options_.pressedImage);
    name = pathinfo(options_.image).basename;
    pressed->isVisible = false;
    // Makes a handler that changes the pictures and then calls the listener, which so finds the
    // button in its new look. The handlers outlive build(), so they hold copies of the references.
    const auto showThen = [plain, pressed](bool isPressed, const Callback<TouchEvent&>& then) {
        return [plain, pressed, isPressed, then](TouchEvent& event) {
            plain->isVisible = !isPressed;
            pressed->isVisible = isPressed;
            then(event);
        };
    };
    // Release, ensure and cancel all bring back the plain picture; without one of them, a press
    // ending that way would leave the button looking pressed.
    component::add<component::Button>(*this, {.overScale = 1,
                                              .onPress = showThen(true, options_.onPress),
                                              .onRelease = showThen(false, options_.onRelease),
                                              .onEnsure = showThen(false, options_.onEnsure),
                                              .onCancel = showThen(false, options_.onCancel)});
}

}  // namespace ruxi::ui
