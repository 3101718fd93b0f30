#pragma once

#include "app/drawings/saved_drawings.h"
#include "engine/draw/canvas_texture.h"

namespace ruxi {

// A saved drawing with stickers and all, and a little room around it, one pixel a unit.
// It is made from the drawing's pictures and from the strokes that came after them.
// Nothing when there is nothing to be seen.
Ref<CanvasTexture> paintDrawing(const SavedDrawing& drawing);

// The small picture of a drawing: its place, and whether it shows the latest strokes.
std::string thumbnailPath(const SavedDrawing& drawing);
bool hasCurrentThumbnail(const SavedDrawing& drawing);

// Makes it anew, and keeps it beside the drawing.
Ref<Texture> makeThumbnail(const SavedDrawing& drawing);

}  // namespace ruxi
