#pragma once

#include <string>
#include <vector>

#include "lib/assets/objects_list.h"
#include "lib/scenes/context.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::items {

struct GalleryOptions {
    double width = 0, height = 0;
    std::string cellImage;  // the frame around each thumbnail
    std::vector<ObjectTemplate> items;
    std::string pageImage;  // a backdrop, if any
    int column = 2, row = 2;
};

// Pages of framed thumbnails in the middle of the screen, with dots below them. Only the
// page shown and its neighbours are built.
class Gallery : public Group {
  public:
    using Options = GalleryOptions;
    Gallery(GalleryOptions options, Context& scene) : options_(std::move(options)), scene_(scene) {}

    Signal<DisplayObject&, const std::string&> onSelect;  // the cell, and the file of its item

    PagerSlideView& scrollView() const { return *scrollView_; }

  protected:
    void build() override;

  private:
    void addCell(Group& cell, const PagerSlideViewCell& place);

    GalleryOptions options_;
    Context& scene_;
    Ref<PagerSlideView> scrollView_;
};

}  // namespace ruxi::items
