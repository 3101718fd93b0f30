#pragma once

#include "engine/display/image.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"
#include "lib/ui/views/pager_slide_view_cell.h"

namespace ruxi::spare {

// Photo files as a paged grid, named "photo 1" and so on. Their thumbnails come in the background.
// A damaged photo can't be picked, and says so.
class Album : public Group {
  public:
    // `onDone` gets the photo, or nothing when the album was closed.
    Album(Context& owner, std::vector<std::string> paths, Callback<Ref<Texture>> onDone)
        : owner_(owner), paths_(std::move(paths)), onDone_(std::move(onDone)) {}

  protected:
    void build() override;

  private:
    void addPhoto(Group& group, const PagerSlideViewCell& cell);
    void pick(int index);

    Context& owner_;
    std::vector<std::string> paths_;
    Callback<Ref<Texture>> onDone_;
};

}  // namespace ruxi::spare
