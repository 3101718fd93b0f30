#include "app/drawings/open_drawing.h"

#include <algorithm>

#include "engine/files/file.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

namespace {

void draw(CanvasManager& canvasLayer, std::string stream, bool isFake) {
    DrawDataReader reader(std::move(stream));
    canvasLayer.drawRecordDataLocally(reader, isFake);
}

}  // namespace

OpenedDrawing openDrawing(CanvasManager& canvasLayer, const SavedDrawing& drawing) {
    const DrawingInfo info = loadDrawing(drawing.dataDir + "data.json").value_or(DrawingDocument{}).info;
    const bool isTemporary = drawing.type == "temp" || drawing.type.starts_with("remote");
    const bool hasPictures = canvasLayer.edit(drawing.dataDir, Folder::documents, isTemporary);
    const std::string stored = readFile(drawing.dataDir + info.drawFile).value_or("");
    const std::string stream = wholeStrokes(stored);
    if (!hasPictures) {
        draw(canvasLayer, stream, false);
        return {stream};
    }
    // Where strokes got lost, only the pictures tell of them.
    const bool isWhole = stream.size() > 1 && stream.size() == stored.size();
    std::size_t picturedBytes = info.picturedBytes;
    if (picturedBytes == 0 && !isWhole) picturedBytes = std::max<std::size_t>(stream.size(), 1);
    if (picturedBytes == 0) {
        draw(canvasLayer, stream, true);
        return {stream};
    }
    canvasLayer.countPictures();
    draw(canvasLayer, stream.substr(0, picturedBytes), true);
    if (picturedBytes < stream.size()) draw(canvasLayer, stream[0] + stream.substr(picturedBytes), false);
    return {stream, std::min(picturedBytes, std::max<std::size_t>(stream.size(), 1))};
}

}  // namespace ruxi
