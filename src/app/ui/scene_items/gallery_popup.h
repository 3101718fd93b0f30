#pragma once

#include <optional>
#include <string>
#include <vector>

#include "lib/assets/objects_list.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi::items {

// A Gallery of templates to draw on, over the whole screen. It opens on the page that was
// last swiped to, and stays open after a choice; closed, it removes itself.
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
    void addGallery(Group& parent);

    Context& scene_;
    std::vector<ObjectTemplate> items_;  // until the gallery is built
    std::optional<PopupMotion> popupMotion_;
};

}  // namespace ruxi::items
