#include "strokes/drawing/record_data_mesh.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

std::string pictureOf(std::string path) {
    constexpr std::string_view records = "record_data", images = "record_images", json = ".json";
    if (const std::size_t at = path.find(records); at != std::string::npos)
        path.replace(at, records.size(), images);
    if (path.ends_with(json)) path.replace(path.size() - json.size(), json.size(), ".png");
    return path;
}

Ref<PlayerCanvas> createCanvasFor(Group& parent, const PartRecording& recording) {
    const Vec2 size = partPictureSize(recording);
    return createIn<PlayerCanvas>(parent, size.x, size.y);
}

}  // namespace

void RecordDataMesh::build() {
    if (const std::optional<Json> json = Data.loadJson(path_, folder_)) data_ = readPartRecording(*json);
    if (const std::string picture = pictureOf(path_); recordedSize(picture)) createIn<Image>(*this, picture);
    translate(-data_.offset.x, -data_.offset.y);
    if (!brush_) return;
    sketch_ = createCanvasFor(*this, data_);
    sketch_->takeFingers(*brush_);
}

void RecordDataMesh::showStrokes() {
    removeChildren();
    sketch_ = nullptr;
    const Ref<CanvasTexture> strokes = drawPart(data_);
    createIn<Image>(*this, Picture(strokes), strokes->width(), strokes->height());
}

void RecordDataMesh::createMesh() {
    for (const RecordList* records : {&data_.color, &data_.outline})
        for (const StrokeSteps& steps : *records)
            for (const StrokeStep& step : steps) drawOneSubStep(step);
}

void RecordDataMesh::drawOneSubStep(const StrokeStep& step) {
    constexpr double penSize = 18;
    if (step.points.empty()) return;
    if (!sketch_) sketch_ = createCanvasFor(*this, data_);
    const Vec2 centre{screen().CX, screen().CY};
    const BaseBrush pen(BrushLook{"default", penSize, step.brush.color});
    const Ref<CanvasStroke> stroke = sketch_->beginStroke(pen, step.points[0].place() + centre);
    for (std::size_t i = 1; i < step.points.size(); ++i)
        sketch_->addPoint(*stroke, step.points[i].place() + centre);
    sketch_->drawPoints(*stroke);
    sketch_->endStroke(*stroke, false);
}

RecordList partRecords(const PartRecording& recording) {
    RecordList records = recording.color;
    records.insert(records.end(), recording.outline.begin(), recording.outline.end());
    const Vec2 centre{screen().CX, screen().CY};
    for (StrokeSteps& steps : records)
        for (StrokeStep& step : steps)
            for (StrokePoint& point : step.points) point = StrokePoint::rounded(point.place() + centre);
    return records;
}

Vec2 partPictureSize(const PartRecording& recording) {
    constexpr double border = 16;
    return {std::min(recording.bounds.width() + border, largestCanvas),
            std::min(recording.bounds.height() + border, largestCanvas)};
}

Ref<CanvasTexture> drawPart(const PartRecording& recording) {
    const Ref<Group> nowhere(new Group);
    const Ref<PlayerCanvas> canvas = createCanvasFor(*nowhere, recording);
    canvas->drawRecordData(partRecords(recording), "2.0");
    return canvas->texture();
}

}  // namespace ruxi
