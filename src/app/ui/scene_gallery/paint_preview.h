#pragma once

#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "engine/draw/canvas_texture.h"
#include "lib/scenes/context.h"

namespace ruxi::gallery {

// Takes a photo of a drawing before the child's eyes: it comes up on a sheet over the
// whole screen, goes into the photo library, and leaves again.
class PaintPreview : public Group {
  public:
    explicit PaintPreview(Ref<CanvasTexture> picture) : picture_(std::move(picture)) {}

  protected:
    void build() override;

  private:
    void takePhoto();
    void leave();

    Ref<CanvasTexture> picture_;
    Ref<Rect> drawing_;
    Context context_;
    bool isKept_ = false;
};

}  // namespace ruxi::gallery
