#pragma once

#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi::spare {

// Each is called when the card is gone.
struct GalleryEntryChoices {
    Callback<> onClose, onRedraw, onSecondRedraw, onGo;
};

// A card with two ways to draw a picture again, and one to go on with it.
class GalleryEntrySelect : public Group {
  public:
    using Options = GalleryEntryChoices;
    GalleryEntrySelect(GalleryEntryChoices choices, Context& scene)
        : choices_(std::move(choices)), scene_(scene) {}

    std::optional<PopupMotion> popupMotion;

  protected:
    void build() override;

  private:
    Callback<> leaveFor(const Callback<>& choice);

    GalleryEntryChoices choices_;
    Context& scene_;
};

}  // namespace ruxi::spare
