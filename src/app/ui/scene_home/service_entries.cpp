#include "app/ui/scene_home/service_entries.h"

#include "engine/app/facts.h"
#include "engine/display/helpers.h"
#include "lib/config/store.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget.h"
#include "services/popups/network_fail_tips.h"

namespace ruxi::home {

void ServiceEntries::add(MyScene& scene, Vec2 sharePlace) {
    Group& view = scene.view();
    putAt(*widget::newEasyButton(
              view, scene,
              {.image = "assets/images/buttons/share.png", .onRelease = [this, &view] { share(view); }}),
          sharePlace);
    if (checkIfNeedsComplaintEntry()) addComplaintEntry(view);
}

void ServiceEntries::clear() {
    network_.reset();
    if (rate_) rate_->removeForm();
    if (noServerTips_) std::exchange(noServerTips_, nullptr)->removeSelf();
}

// The gallery opens only once the server has answered.
void ServiceEntries::share(Group& view) {
    if (!services::hasServer()) {
        noServerTips_ = services::showNoServerTips();
        return;
    }
    const Ref<Group> veil = createIn<Group>(view);
    addDimmer(*veil);
    const auto open = [] {
        // Another finger may have chosen another screen meanwhile.
        if (!loading::isShown()) gotoScene(scene_info::webview(), transition::forward());
    };
    if (!network_) network_.emplace();
    network_->networkTest(open, [veil] { veil->removeSelf(); });
}

void ServiceEntries::addComplaintEntry(Group& view) {
    const Ref<Group> entry = createIn<Group>(view);
    entry->name = "complaint";
    createIn<Rect>(*entry, 0, 0, 150, 128)->fill = Fill::none();
    const Ref<Text> word = createIn<Text>(*entry, {.text = "投诉", .size = 55, .colour = {0, 0, 0, 0.7}});
    putAt(*entry, {screen().R - 16 - word->width() / 2, screen().B - 16 - word->height() / 2});
    component::add<component::Button>(*entry, {.onRelease = [this] {
        if (!rate_) rate_.emplace();
        rate_->onDislike(languageCode());
    }});
}

}  // namespace ruxi::home
