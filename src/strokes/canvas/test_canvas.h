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
};

}  // namespace ruxi
