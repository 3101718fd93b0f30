/*
 * Gives popups their common parts and their page loading. build makes what popup() and
 * selectGroup() dereference, so neither may be used before it. onRemove stops the transitions and
 * timers of ctx_, and addButton keeps the popup alive through a release.
 */
#include "services/popups/service_popup.h"

#include <memory>
#include <utility>

#include "engine/app/facts.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::services {

void ServicePopup::build() {
    addDimmer(*this);
    selectGroup_ = createIn<Group>(*this, screen().CX, screen().CY);
    popupMotion_.emplace(ctx_.transMgr, *this, *selectGroup_);
}

void ServicePopup::onRemove() {
    ctx_.transMgr.cancelAll();
    ctx_.timerMgr.cancelAll();
}

void ServicePopup::addButton(DisplayObject& object, double overScale, Callback<> onRelease) {
    const auto release = [this, onRelease] {
        const Ref<ServicePopup> self = this;  // most buttons remove it
        onRelease();
    };
    component::remove<component::Button>(object);  // a layout brings its own
    component::add<component::Button>(
        object, {.overScale = overScale, .onPress = [this] { ctx_.sndMgr.tap(); }, .onRelease = release});
}

void showPage(PageView& view, const std::string& url, std::function<bool(const std::string&)> onLink) {
    // The flag is shared, so copies of the handler count one retry together. A success does not
    // reset it: a second failure, even of another page, shows the note. The view is captured by
    // reference, as a Ref in its own handler would keep it alive.
    view.onEvent = [&view, onLink, hasRetried = std::make_shared<bool>()](const PageEvent& event) {
        if (event.error.empty()) return onLink(event.url);
        if (std::exchange(*hasRetried, true))
            view.showNote(inLanguage("This page could not be loaded.", "无法加载此页面。"));
        else
            view.request(event.url);
        return true;
    };
    view.request(url);
}

const char* inLanguage(const char* english, const char* chinese) {
    return languageCode() == "zh_hans" ? chinese : english;
}

}  // namespace ruxi::services
