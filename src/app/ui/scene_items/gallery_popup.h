#pragma once

#include <optional>
#include <string>
#include <vector>

#include "lib/assets/objects_list.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::items {

// Pages of templates to draw on, over the whole screen. Only the page shown and its
// neighbours are built. It opens on the page that was last swiped to, and stays open
// after a choice; closed, it removes itself.
class GalleryPopup : public Group {
  public:
    GalleryPopup(Context& scene, std::vector<ObjectTemplate> items)
        : scene_(scene), items_(std::move(items)) {}

    Signal<DisplayObject&, const std::string&> onSelect;  // the cell, and the file of its template
    Signal<> onCancel;                                    // the child has closed it

    void show() { popupMotion_->popup(); }
    void hide(Callback<> done = {});

  protected:
    void build() override;

  private:
    void addPages(Group& gallery);
    void addCell(Group& cell, const PagerSlideViewCell& place);

    Context& scene_;
    std::vector<ObjectTemplate> items_;
    std::optional<PopupMotion> popupMotion_;
};

}  // namespace ruxi::items
