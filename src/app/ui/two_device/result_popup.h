#pragma once

#include "app/ui/two_device/game_result.h"
#include "app/ui/two_device/star_bars.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi::two_device {

struct ResultPopupOptions {
    GameResult result;
    Callback<> onBack, onAgain;
    Callback<const std::string&> onEmoji;  // the message for the partner: "picture,x,y"
};

// The card that ends a game: its drawings, and ten faces to put on the partner's. A layout with
// places for stars shows the scores too.
class ResultPopup : public Group {
  public:
    using Options = ResultPopupOptions;
    ResultPopup(ResultPopupOptions options, Context& scene) : options_(std::move(options)), scene_(scene) {}

    // Calls `done` when the card stands, and the cup has been given.
    void popup(Callback<> done);
    // The partner's message, unchecked. Its face lands on the own drawing.
    void onRemoteCreateEmoji(const std::string& payload);

  private:
    struct Placeholder {
        Ref<Group> faces;
        Vec2 size;
    };

    void build() override;
    void addDrawing(const LayoutNode& card, const char* slot, const GameDrawing& drawing);
    void addEmojiPicker(const LayoutNode& card);
    void sendEmoji(const std::string& path);
    bool createEmoji(const std::string& path, const Placeholder& placeholder, Vec2 place);

    ResultPopupOptions options_;
    Context& scene_;
    std::vector<Placeholder> placeholders_;
    std::optional<StarBars> stars_;
    std::optional<PopupMotion> popupMotion_;
};

}  // namespace ruxi::two_device
