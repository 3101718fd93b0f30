#pragma once

#include <optional>

#include "engine/widgets/page_view.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi::services {

// What the popups of this room share: a dimmer, and a group in the middle of the screen that
// grows when it pops up. Each has its own context, so it may lie over any screen, or none.
class ServicePopup : public Group {
  public:
    void popup() { popupMotion_->popup(); }

  protected:
    // Subclasses call it first, and then fill selectGroup().
    void build() override;
    void onRemove() override;

    Group& selectGroup() const { return *selectGroup_; }
    // Makes an object a button that is heard when it is pressed.
    void addButton(DisplayObject& object, double overScale, Callback<> onRelease);

    Context ctx_;
    std::optional<PopupMotion> popupMotion_;

  private:
    Ref<Group> selectGroup_;
};

// Shows a page. One that fails is asked for once more; after that the view says so.
// `onLink` returns whether it has taken a tapped link.
void showPage(PageView& view, const std::string& url, std::function<bool(const std::string&)> onLink);

// These popups speak Simplified Chinese, or else English.
const char* inLanguage(const char* english, const char* chinese);

}  // namespace ruxi::services
