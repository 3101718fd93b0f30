#pragma once

#include "engine/draw/canvas_texture.h"
#include "engine/draw/draw_list.h"

namespace ruxi {

// Adds the dabs to a list. `frame` leads from the canvas's units to pixels.
void paintStamps(DrawList& list, const StampBatch& batch, const Transform& frame);

}  // namespace ruxi
