#pragma once

#include "app/drawings/saved_drawings.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi {

// The strokes of a saved drawing, as far as they can be read.
struct OpenedDrawing {
    std::string stream;             // others can follow; empty when there are none
    std::size_t picturedBytes = 0;  // see DrawingInfo
};

// Restores a saved drawing in an empty canvas manager: from its pictures as far as they
// show it, and from its strokes.
OpenedDrawing openDrawing(CanvasManager& canvasLayer, const SavedDrawing& drawing);

}  // namespace ruxi
