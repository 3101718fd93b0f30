#include "lib/popups/items_entry_select.h"

#include "lib/layout/psd_ui_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/widget_helper.h"

namespace ruxi {

void ItemsEntrySelect::build() {
    name = "items_entry_select";
    addDimmer(*this);
    PsdUiManager uiMgr(scene_, *this, "items_entry_select");
    LayoutNode& selectGroup = uiMgr.layout();
    selectGroup.centering();
    selectGroup.x = screen().CX;
    selectGroup.y = screen().CY;
    popupMotion.emplace(scene_.transMgr, *this, selectGroup);

    uiMgr.registerButton("root/close", [this] { popupMotion->onClose([this] { removeSelf(); }); });
    const auto addEntry = [&](const std::string& path, const std::string& choice) {
        const Ref<Group> entry = selectGroup.require<Group>(path);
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

}  // namespace ruxi
