#pragma once

#include <optional>
#include <string>

#include "lib/layout/layout_node.h"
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
    // Grows out of the character's picture, which lies there, and comes to rest beside it. The picture stays
    // bright, and makes room on a narrow screen.
    void popupBeside(const std::string& picture, const Bounds& box);

  protected:
    void build() override;

  private:
    void movePicture(double x);

    Context& scene_;
    Callback<const std::string&> onChoose_;
    Ref<LayoutNode> selectGroup_;
    Ref<DisplayObject> picture_;
    double pictureX_ = 0;  // in the catalogue
};

}  // namespace ruxi
