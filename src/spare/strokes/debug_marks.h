#pragma once

#include "strokes/canvas/base_canvas.h"

// Red marks on a canvas, for looking at how a line is made. Places are content coordinates.
namespace ruxi::spare {

// An arrow at the end of a movement, pointing along it.
void drawArrow(BaseCanvas& canvas, Vec2 from, Vec2 to);
void drawDebugDot(BaseCanvas& canvas, Vec2 place);

}  // namespace ruxi::spare
