/*
 * Puts up a one-line message in a frame with a cross to close it, and keeps to one such popup at a
 * time. Both public functions hand their line to show, which returns the popup that is already on
 * the stage or makes a new one. The name that build sets is how show finds it.
 */
#include "services/popups/network_fail_tips.h"

#include <algorithm>

#include "engine/display/image.h"
#include "engine/widgets/text_edit.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"
#include "services/popups/service_popup.h"

namespace ruxi::services {

namespace {

const char* const popupName = "network_fail_tips";
constexpr std::size_t shownBytes = 39;

class NetworkFailTips : public ServicePopup {
  public:
    NetworkFailTips(std::string text, Callback<> onClose)
        : text_(std::move(text)), onClose_(std::move(onClose)) {}

  protected:
    void build() override {
        ServicePopup::build();
        name = popupName;
        const Ref<Image> frame =
            createIn<Image>(selectGroup(), "assets/images/scene/webview/ui7-kuang-1-1.png");
        const Ref<Image> icon =
            createIn<Image>(selectGroup(), "assets/images/scene/webview/ui7-icon-1-1.png");
        icon->x = -frame->width() / 2 + 1.5 * icon->width();
        const Ref<Text> words = createIn<Text>(selectGroup(), {.text = text_,
                                                               .x = icon->width() / 2,
                                                               .size = 0.025 * screen().W,
                                                               .font = Font::systemBold,
                                                               .colour = Colour::fromHex("3b3b3b")});
        // The words are fitted to 0.6 of the frame: in a frame of 600, words 720 wide are scaled
        // by 0.5 and words 180 wide by 2. The 1.0 keeps an empty text from dividing by zero.
        const double scale = 0.6 * frame->width() / std::max(1.0, words->width());
        words->scale(scale, scale);

        const Ref<ui::Button> cross = widget::newEasyButton(
            selectGroup(), ctx_,
            {.image = "assets/images/scene/common/ui7-icon-x.png", .onRelease = [this] { close(); }});
        cross->x = frame->width() / 2 - cross->width() / 10;
        cross->y = -frame->height() / 2 + cross->height() / 10;
    }

  private:
    void close() {
        // Removal comes before onClose_, so a callback that shows a new tip doesn't get this one
        // back from show. self keeps onClose_ alive meanwhile.
        const Ref<NetworkFailTips> self = this;
        removeSelf();
        onClose_();
    }

    std::string text_;
    Callback<> onClose_;
};

Ref<DisplayObject> show(std::string text, Callback<> onClose) {
    // The new text and onClose are dropped here, and that callback is never called.
    if (const Ref<DisplayObject> shown = stage().child(popupName)) return shown;
    return create<NetworkFailTips>(std::move(text), std::move(onClose));
}

}  // namespace

Ref<DisplayObject> showNetworkFailTips(const std::string& text, Callback<> onClose) {
    std::string line = leadingBytes(text, shownBytes);
    // Line breaks and other control bytes become spaces. The byte is taken as unsigned, because
    // the bytes of Chinese characters can be negative as plain char and would be blanked too.
    std::ranges::replace_if(
        line, [](unsigned char byte) { return byte < ' '; }, ' ');
    return show(std::move(line), std::move(onClose));
}

Ref<DisplayObject> showNoServerTips() {
    return show(inLanguage("The online gallery is not set up here", "这里还没有设置在线画廊"), {});
}

}  // namespace ruxi::services
