/*
 * Loads a saved drawing and makes the one player that replays its stream on the requested number
 * of canvases.
 */
#include "strokes/replay/multitouch_record_preview.h"

#include "engine/files/file.h"
#include "strokes/replay/multitouch_canvas_player.h"

namespace ruxi {

std::vector<Ref<StrokePlayer>> MultitouchRecordPreview::createPlayers(Group& group) {
    const std::optional<DrawingDocument> drawing = loadDrawing(path_, folder_);
    if (!drawing) return {};
    info_ = drawing->info;
    ReplayOptions options = replayOptions(0);
    options.numCanvas = numCanvas_;
    // A stream that cannot be read counts as empty, so there is still a player that can come to
    // its end.
    std::string stream = readFile(besides(path_, info_.drawFile), folder_).value_or("");
    return {createIn<MultitouchCanvasPlayer>(group, options, std::move(stream))};
}

}  // namespace ruxi
