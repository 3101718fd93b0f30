/*
 * Makes the simple buttons of the trial pages: a shape or group is placed in the parent, named so
 * that it can be looked up, and given a button component that takes over the tap handler.
 */
#include "devtools/trials/trial_button.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/shape.h"
#include "engine/display/text.h"
#include "lib/graphics/display.h"
#include "lib/ui/component/button.h"

namespace ruxi::devtools {

Ref<Group> addTrialButton(Group& parent, const std::string& name, Vec2 place, std::function<void()> onTap) {
    const Ref<Group> button = createIn<Group>(parent, place.x, place.y);
    button->name = name;
    const Ref<Rect> card = createIn<Rect>(*button, 0, 0, 276, 110, 40);
    card->setFillColor(house::sunflower);
    card->strokeWidth = 8;
    card->strokeColour = house::ink;
    const Ref<Text> label =
        createIn<Text>(*button, {.text = name, .size = 42, .font = Font::rounded, .colour = house::ink});
    // Fits long names to the card, leaving 16 free on each side: 276 - 32 gives 244 by 110.
    zoomObject(*label, {card->width() - 32, card->height()}, ZoomMode::clamp);
    component::add<component::Button>(*button, {.onRelease = std::move(onTap)});
    return button;
}

Ref<Rect> addSquareButton(Group& parent, const std::string& name, Vec2 place, double side,
                          const Colour& colour, std::function<void()> onTap) {
    const Ref<Rect> button = createIn<Rect>(parent, place.x, place.y, side, side);
    button->name = name;
    button->setFillColor(colour);
    // The component sits on the square itself, so there is no group around it and no label; the
    // name serves only for finding it.
    component::add<component::Button>(*button, {.onRelease = std::move(onTap)});
    return button;
}

}  // namespace ruxi::devtools
