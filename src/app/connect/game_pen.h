#pragma once

#include "strokes/brush/base_brush.h"

namespace ruxi::connect {

// The one crayon of the games. Their strokes travel without a brush.
inline BaseBrush gamePen() {
    BaseBrush pen(BrushLook{.name = "brush_test04"});
    pen.setSizeScale(0.2);
    return pen;
}

}  // namespace ruxi::connect
