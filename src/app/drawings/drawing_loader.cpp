#include "app/drawings/drawing_loader.h"

#include <algorithm>
#include <utility>

#include "engine/files/file.h"

namespace ruxi {

DrawingLoader::DrawingLoader(CanvasManager& canvasLayer, const SavedDrawing& drawing)
    : DrawingLoader(canvasLayer) {
    const DrawingInfo info = loadDrawing(drawing.dataDir + "data.json").value_or(DrawingDocument{}).info;
    const bool isTemporary = drawing.isUnfinished() || drawing.type.starts_with("remote");
    const bool hasPictures = canvasLayer.edit(drawing.dataDir, Folder::documents, isTemporary);
    const std::string stored = readFile(drawing.dataDir + info.drawFile).value_or("");
    stream_ = wholeStrokes(stored);
    const bool isWhole = stream_.size() > 1 && stream_.size() == stored.size();
    if (!hasPictures || (isWhole && info.picturedBytes == 0)) {
        strokes_.add(stream_, hasPictures);
        return;
    }
    // Where strokes got lost, only the pictures show them.
    const std::size_t readable = std::max<std::size_t>(stream_.size(), 1);
    picturedBytes_ = info.picturedBytes > 0 ? std::min(info.picturedBytes, readable) : readable;
    canvasLayer.countPictures();
    strokes_.add(stream_.substr(0, picturedBytes_), true);
    if (picturedBytes_ < stream_.size()) strokes_.add(stream_[0] + stream_.substr(picturedBytes_));
}

DrawingLoader::DrawingLoader(CanvasManager& canvasLayer, std::string stream) : DrawingLoader(canvasLayer) {
    stream_ = wholeStrokes(std::move(stream));
    strokes_.add(stream_);
}

DrawingLoader::DrawingLoader(CanvasManager& canvasLayer)
    : strokes_({&canvasLayer.outlineCanvas(), &canvasLayer.colorCanvas()}) {
    canvasLayer.endUndo();
}

}  // namespace ruxi
