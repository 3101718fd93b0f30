#pragma once

#include "engine/display/group.h"
#include "engine/display/image.h"
#include "engine/draw/canvas_texture.h"

namespace ruxi {

// A soft grey shadow around a picture, drawn once and shown twice: a little up
// and left, and a little down and right. Put it beneath what casts it.
class Shadow : public Group {
  public:
    // Of a picture, as large as it is shown, or of an object, drawn as it stands
    // now with so many pixels a unit. The object is consumed.
    Shadow(const Picture& picture, double width, double height);
    explicit Shadow(const Ref<DisplayObject>& object, double pixelScale = 1);

  protected:
    void build() override;

  private:
    Ref<CanvasTexture> texture_;
};

}  // namespace ruxi
