#pragma once

#include <optional>
#include <string>

#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi {

// What a child can do with a character of the catalogue: mix it, or let one of five
// machines make one.
class ItemsEntrySelect : public Group {
  public:
    // When it is gone it reports the choice: "morphing", "vending_machine", "fruit_machine",
    // "slot_machine", "egg_machine" or "pinball".
    ItemsEntrySelect(Context& scene, Callback<const std::string&> onChoose)
        : scene_(scene), onChoose_(std::move(onChoose)) {}

    std::optional<PopupMotion> popupMotion;

  protected:
    void build() override;

  private:
    Context& scene_;
    Callback<const std::string&> onChoose_;
};

}  // namespace ruxi
