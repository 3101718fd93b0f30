/*
 * Looks up the buttons of a layout by path and connects callbacks to their signals.
 */
#include "lib/layout/psd_ui_manager.h"

#include "engine/base/error.h"

namespace ruxi {

component::Button& PsdUiManager::button(std::string_view path) const {
    const Ref<DisplayObject> object = getChild(path);
    // A missing object and an object without a Button component end in the same error.
    const Ref<component::Button> found = object ? component::get<component::Button>(*object) : nullptr;
    if (!found) throw ProgramError("the layout has no button " + std::string(path));
    return *found;
}

Ref<DisplayObject> PsdUiManager::registerButton(std::string_view path, Callback<> onRelease,
                                                std::optional<double> overScale) {
    component::Button& found = button(path);
    if (overScale) found.setOverScale(*overScale);
    // Captures the owner and not the manager, so the owner must live as long as the button can be
    // pressed.
    if (autoTap_) found.onPress.add([&owner = owner_](TouchEvent&) { owner.sndMgr.tap(); });
    found.onRelease.add([onRelease = std::move(onRelease)](TouchEvent&) { onRelease(); });
    return &found.target();
}

}  // namespace ruxi
