/*
 * Makes one RecordPlayer for each layer of a recording, in the order in which ReplayPopup plays
 * them.
 */
#include "strokes/replay/record_preview.h"

#include "strokes/replay/record_player.h"

namespace ruxi {

std::vector<Ref<StrokePlayer>> RecordPreview::createPlayers(Group& group) {
    std::vector<RecordList> layers = loadRecording(path_, folder_);
    if (const std::optional<DrawingDocument> document = loadDrawing(path_, folder_)) info_ = document->info;
    // The outline is layer 0. The size is checked because resize would add an empty layer to an
    // empty recording.
    if (outlineOnly_ && layers.size() > 1) layers.resize(1);
    std::vector<Ref<StrokePlayer>> players;
    for (std::size_t layer = 0; layer < layers.size(); ++layer)
        players.push_back(
            createIn<RecordPlayer>(group, replayOptions(static_cast<int>(layer)), std::move(layers[layer])));
    return players;
}

}  // namespace ruxi
