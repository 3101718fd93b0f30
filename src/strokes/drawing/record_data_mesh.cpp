#include "strokes/drawing/record_data_mesh.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "strokes/replay/player_canvas.h"

namespace ruxi {

namespace {

std::string pictureOf(std::string path) {
    constexpr std::string_view records = "record_data", images = "record_images", json = ".json";
    if (const std::size_t at = path.find(records); at != std::string::npos)
        path.replace(at, records.size(), images);
    if (path.ends_with(json)) path.replace(path.size() - json.size(), json.size(), ".png");
    return path;
}

// A part's strokes lie about its own origin, not about the content's centre.
RecordList centred(RecordList records) {
    const Vec2 centre{screen().CX, screen().CY};
    for (StrokeSteps& steps : records)
        for (StrokeStep& step : steps)
            for (StrokePoint& point : step.points) point = StrokePoint::rounded(point.place() + centre);
    return records;
}

}  // namespace

void RecordDataMesh::build() {
    if (const std::optional<Json> json = Data.loadJson(path_, folder_)) data_ = readPartRecording(*json);
    if (const std::string picture = pictureOf(path_); recordedSize(picture)) createIn<Image>(*this, picture);
    translate(-data_.offset.x, -data_.offset.y);
}

Ref<CanvasTexture> drawPart(const PartRecording& recording) {
    constexpr double border = 16, largest = 4096;
    const auto side = [=](double size) { return std::min(size + border, largest); };
    const Ref<Group> nowhere(new Group);
    const auto canvas =
        createIn<PlayerCanvas>(*nowhere, side(recording.bounds.width()), side(recording.bounds.height()));
    for (const RecordList* records : {&recording.color, &recording.outline})
        canvas->drawRecordData(centred(*records), "2.0");
    return canvas->texture();
}

}  // namespace ruxi
