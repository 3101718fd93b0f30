/*
 * Builds a popup of six choices and can set it beside the picture it was opened from. build()
 * makes the group and the motion that popupBeside() then uses, so it has to run first. A choice
 * removes the popup at once and is then reported; the close button lets the picture slide back
 * while the content shrinks.
 */
#include "lib/popups/items_entry_select.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/widget_helper.h"

namespace ruxi {

void ItemsEntrySelect::build() {
    name = "items_entry_select";
    addDimmer(*this);
    PsdUiManager uiMgr(scene_, *this, "items_entry_select");
    selectGroup_ = &uiMgr.layout();
    selectGroup_->centering();
    selectGroup_->x = screen().CX;
    selectGroup_->y = screen().CY;
    popupMotion.emplace(scene_.transMgr, *this, *selectGroup_);

    uiMgr.registerButton("root/close", [this] {
        movePicture(pictureX_);
        popupMotion->onClose([this] { removeSelf(); });
    });
    const auto addEntry = [&](const std::string& path, const std::string& choice) {
        const Ref<Group> entry = selectGroup_->require<Group>(path);
        if (const Ref<DisplayObject> spare = entry->child(1)) spare->isVisible = false;
        uiMgr.registerButton(path, [this, entry = entry.get(), choice] {
            releaseAnimate(scene_, entry, [this, choice] {
                const Ref<ItemsEntrySelect> self = this;
                removeSelf();
                onChoose_(choice);
            });
        });
    };
    addEntry("root/test1", "morphing");
    int number = 0;
    for (const char* machine : {"vending_machine", "fruit_machine", "slot_machine", "egg_machine", "pinball"})
        addEntry("root/game" + std::to_string(++number), machine);
}

void ItemsEntrySelect::popupBeside(const std::string& picture, const Bounds& box) {
    const Screen area = screen();
    const Vec2 place = box.centre();
    const double half = selectGroup_->contentWidth() / 2, away = box.width() / 2 + half;
    const bool isRight = place.x <= area.CX;
    // On a screen from 0 to 800, a box 200 wide centred at 300 and a group 500 wide give away =
    // 350 and x = 650, which is clamped to 550. The clamp needs a group no wider than the screen.
    selectGroup_->x = std::clamp(isRight ? place.x + away : place.x - away, area.L + half, area.R - half);
    if (recordedSize(picture)) {
        picture_ = createIn<Image>(*this, picture, pictureX_ = place.x, place.y);
        bringToFront(selectGroup_);
        constexpr double seam = 44;  // the two overlap by their empty edges
        // In that example 550 - 350 + 44 = 244, so the picture slides left from 300 to 244. The
        // second bound keeps its left edge on the screen.
        const double x = std::max(selectGroup_->x - away + seam, area.L + box.width() / 2);
        if (isRight) movePicture(std::min(place.x, x));
    }
    // This comes last, because the motion ends at the x that the group has now.
    popupMotion->popup(PopupFrom{place.x, place.y});
}

void ItemsEntrySelect::movePicture(double x) {
    if (picture_) scene_.transMgr.add(picture_, {.time = 250, .x = x});
}

}  // namespace ruxi
