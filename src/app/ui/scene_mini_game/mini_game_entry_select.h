#pragma once

#include <optional>

#include "lib/layout/psd_ui_manager.h"
#include "lib/popups/popup_motion.h"

namespace ruxi::mini_game {

struct MiniGameEntrySelectOptions {
    Ref<Group> preview;          // the character; it is fitted into the card
    Callback<> onNext, onAgain;  // the popup is gone by then
    Callback<> onRemote;         // the popup stays; without this its button is hidden
};

// Celebrates what came out of a machine, and asks: draw it, or play again?
class MiniGameEntrySelect : public Group {
  public:
    using Options = MiniGameEntrySelectOptions;
    MiniGameEntrySelect(Options options, Context& scene) : options_(std::move(options)), scene_(scene) {}

    std::optional<PopupMotion> popupMotion;

  protected:
    void build() override;

  private:
    void showPreview(const LayoutNode& layout);
    void close(const Callback<>& done);

    Options options_;
    Context& scene_;
};

}  // namespace ruxi::mini_game
