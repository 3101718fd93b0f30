/*
 * Adds three controls: two open a popup that logs what is chosen, and one shares a picture. popup_
 * keeps the popup opened last, so that onRemove can take it away along with the trial.
 */
#include "devtools/trials/popups_trial.h"

#include "spare/popups/gallery_entry_select.h"
#include "spare/popups/test_level_select.h"

namespace ruxi::devtools {

void PopupsTrial::init(const std::any&) {
    addControl("card", [this] { openCard(); });
    addControl("levels",
               [this] { popup_ = spare::createTestLevelList([this](int number) { log("level", number); }); });
    addControl("share", [this] { share_.share({"character.png", Folder::resource}); });
}

void PopupsTrial::openCard() {
    // Makes one callback for each choice. It keeps the bare pointer, so the text must be a literal
    // or live as long as the card.
    const auto report = [this](const char* choice) { return [this, choice] { log(choice); }; };
    const Ref<spare::GalleryEntrySelect> card = create<spare::GalleryEntrySelect>(
        {report("closed"), report("redraw"), report("second redraw"), report("go on")}, *this);
    card->popupMotion->popup();
    popup_ = card;
}

void PopupsTrial::onRemove() {
    TestBase::onRemove();
    // Null as long as no popup has been opened.
    if (popup_) popup_->removeSelf();
}

}  // namespace ruxi::devtools
