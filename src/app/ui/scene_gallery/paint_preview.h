#pragma once

#include <optional>

#include "app/drawings/drawing_picture.h"
#include "engine/display/group.h"
#include "lib/scenes/context.h"

namespace ruxi::gallery {

// Takes a photo of a drawing before the child's eyes: it comes up on a sheet over the
// whole screen, goes into the photo library, and leaves again.
class PaintPreview : public Group {
  public:
    PaintPreview(SavedDrawing drawing, DrawingInfo info)
        : drawing_(std::move(drawing)), info_(std::move(info)) {}

  protected:
    void build() override;
    void onRemove() override { painter_.reset(); }

  private:
    void present(const DrawingPicture& picture);
    void takePhoto();
    void leave();

    SavedDrawing drawing_;
    DrawingInfo info_;
    std::optional<DrawingPainter> painter_;
    Ref<Group> sheet_;
    Context context_;
    bool isKept_ = false;
};

}  // namespace ruxi::gallery
