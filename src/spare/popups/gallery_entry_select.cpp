/*
 * Builds a card over a dimmer, with three choices and a close button. Each button's callback is
 * wrapped by leaveFor(), so that the popup is removed before the callback runs. The choices reach
 * it through the button's release animation, and the close button through the closing motion of
 * the popup.
 */
#include "spare/popups/gallery_entry_select.h"

#include "engine/display/image.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::spare {

namespace {
const std::string commonImages = "assets/images/scene/common/";
constexpr double widening = 200, closeOffset = 0.48, choicePressScale = 0.98;
}  // namespace

void GalleryEntrySelect::build() {
    name = "gallery_entry_select";
    addDimmer(*this);
    const Ref<Group> content = createIn<Group>(*this, screen().CX, screen().CY);
    const Ref<Image> card = createIn<Image>(*content, commonImages + "modify-paper.png");
    // Widened before the buttons are made, since their places are worked out from the card's
    // width.
    card->setWidth(card->width() + widening);

    const auto addChoice = [&](const char* name, const char* image, int place, const Callback<>& choice) {
        const Ref<ui::Button> button = widget::newEasyButton(
            *content, scene_,
            {.image = commonImages + image, .onRelease = [this, choice](ui::Button& released) {
                 releaseAnimate(scene_, &released, leaveFor(choice));
             }});
        button->name = name;
        component::get<component::Button>(*button)->setOverScale(choicePressScale);
        // Places 0, 1 and 2 lie left, in the middle and right. A card 800 wide and a button 200
        // wide give -250, 0 and 250.
        button->x = (place - 1) * (card->width() + button->width()) / 4;
        return button;
    };
    addChoice("redraw", "modify-redraw.png", 0, choices_.onRedraw);
    // Both redraw buttons use the same image, so the second is tinted to tell them apart. Parts of
    // the face that are not images keep their colour.
    for (const Ref<DisplayObject>& face :
         addChoice("redraw2", "modify-redraw.png", 1, choices_.onSecondRedraw)->face().children())
        if (const Ref<Image> picture = face.as<Image>()) picture->setFillColor(1, 0.6, 0.6);
    addChoice("go", "modify-go.png", 2, choices_.onGo);

    const Ref<ui::Button> close =
        widget::newEasyButton(*content, scene_, {.image = commonImages + "close.png", .onRelease = [this] {
                                                     // The motion is looked up on release, so it may be
                                                     // set up after this button, at the end of build().
                                                     popupMotion->onClose(leaveFor(choices_.onClose));
                                                 }});
    close->name = "close";
    // Just inside the top right corner of the card, which would be at 0.5.
    close->translate(closeOffset * card->width(), -closeOffset * card->height());
    popupMotion.emplace(scene_.transMgr, *this, *content);
}

Callback<> GalleryEntrySelect::leaveFor(const Callback<>& choice) {
    // The reference keeps the popup alive while it removes itself, and the callback is held as a
    // copy.
    return [self = Ref(this), choice] {
        self->removeSelf();
        choice();
    };
}

}  // namespace ruxi::spare
