#pragma once

#include <optional>

#include "app/ui/scene_webview/older_transfers.h"
#include "engine/display/text.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// A control for each piece of the maker's services that no screen of a child loads. It turns
// test mode on, and sets the odds so that the promotions show.
class ServicesTrial : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    void addControl(const std::string& name, Callback<> onRelease);
    Group& clearedShelf();
    void showAd();
    void showBanner();
    void showBadge(bool isRate);
    void withNewest(Callback<const services::Listing&> then);
    void uploadNewest();
    void say(const std::string& text) { said_->setText(text); }

    std::optional<webview::OlderTransfers> transfers_;
    Ref<Group> controls_, shelf_;
    Ref<Text> said_;
};

}  // namespace ruxi::devtools
