#pragma once

#include "strokes/canvas/base_canvas.h"

namespace ruxi {

// For painting on things, such as the body of a car: a finger that comes in from
// beside it paints too, and a cancelled tap leaves nothing.
class TestCanvas : public BaseCanvas {
  public:
    explicit TestCanvas(CanvasOptions options) : BaseCanvas(std::move(options)) {
        rules_.leavesDotOnCancel = false;
    }

    // For strokes that are translucent as a whole, however their dabs overlap. The owner supplies
    // a texture of the canvas's size and an object that shows it on top, and draws each stroke there
    // between the two calls. Popping merges it in at the brush's `totalAlpha`, except an eraser's.
    Ref<CanvasTexture> standInTexture;
    Ref<DisplayObject> standInView;
    void pushTexture();
    void popTexture();
};

}  // namespace ruxi
