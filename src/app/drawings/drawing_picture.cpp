#include "app/drawings/drawing_picture.h"

#include <algorithm>

#include "app/drawings/open_drawing.h"
#include "engine/display/image.h"
#include "engine/draw/capture.h"
#include "engine/files/file.h"
#include "lib/system/screen.h"
#include "strokes/drawing/drawing_page.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

namespace {

constexpr double widestThumbnail = 896;

struct PlainPage : DrawingPage {};

std::string documentPath(const SavedDrawing& drawing) {
    return drawing.dataDir + "data.json";
}

}  // namespace

Ref<CanvasTexture> paintDrawing(const SavedDrawing& drawing) {
    const Vec2 size = loadDrawing(documentPath(drawing)).value_or(DrawingDocument{}).info.canvasSize;
    PlainPage page;
    const Ref<CanvasManager> canvas = create<CanvasManager>({.width = size.x, .height = size.y}, page);
    canvas->x = screen().CX;
    canvas->y = screen().CY;
    openDrawing(*canvas, drawing);
    const Ref<CanvasTexture> picture = canvas->createPicture();
    canvas->removeSelf();
    return picture;
}

std::string thumbnailPath(const SavedDrawing& drawing) {
    return drawing.dataDir + "thumb.png";
}

bool hasCurrentThumbnail(const SavedDrawing& drawing) {
    const std::optional<FileInfo> thumbnail = fileInfo(thumbnailPath(drawing)),
                                  strokes = fileInfo(drawing.dataDir + "draw.pack");
    if (!thumbnail) return false;
    if (!strokes || strokes->changed <= thumbnail->changed) return true;
    if (drawing.type == "temp") return false;
    // A finished drawing was saved as a whole, its strokes last, unless some came later.
    const std::optional<DrawingDocument> document = loadDrawing(documentPath(drawing));
    return !document || document->info.picturedBytes == 0 || document->info.picturedBytes >= strokes->size;
}

Ref<Texture> makeThumbnail(const SavedDrawing& drawing) {
    const Ref<CanvasTexture> picture = paintDrawing(drawing);
    if (!picture) return nullptr;
    const Ref<Image> image(new Image(Picture(picture), picture->width(), picture->height()));
    const double scale = std::min(1.0, widestThumbnail / picture->width());
    if (!saveObject(*image, thumbnailPath(drawing), Folder::documents, scale)) return picture;
    return loadTexture(thumbnailPath(drawing), Folder::documents);
}

}  // namespace ruxi
