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
    ItemsEntrySelect(Context& scene, std::string typeName, Callback<> onMorphing)
        : scene_(scene), typeName_(std::move(typeName)), onMorphing_(std::move(onMorphing)) {}

    std::optional<PopupMotion> popupMotion;

  protected:
    void build() override;

  private:
    Context& scene_;
    std::string typeName_;
    Callback<> onMorphing_;
};

}  // namespace ruxi
