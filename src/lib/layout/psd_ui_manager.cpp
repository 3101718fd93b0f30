#include "lib/layout/psd_ui_manager.h"

#include "engine/base/error.h"
#include "lib/ui/component/button.h"

namespace ruxi {

Ref<DisplayObject> PsdUiManager::registerButton(std::string_view path, Callback<> onRelease,
                                                std::optional<double> overScale) {
    using component::Button;
    const Ref<DisplayObject> object = getChild(path);
    if (!object || !component::get<Button>(*object))
        throw ProgramError("the layout has no button " + std::string(path));
    const Ref<Button> button = component::get<Button>(*object);
    if (overScale) button->setOverScale(*overScale);
    button->onPress.add([&owner = owner_](TouchEvent&) { owner.sndMgr.tap(); });
    button->onRelease.add([onRelease = std::move(onRelease)](TouchEvent&) { onRelease(); });
    return object;
}

}  // namespace ruxi
