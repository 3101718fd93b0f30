#include "app/drawings/drawing_picture.h"

#include <algorithm>
#include <utility>

#include "engine/files/file.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

DrawingInfo infoOf(const SavedDrawing& drawing) {
    return loadDrawing(drawing.dataDir + "data.json").value_or(DrawingDocument{}).info;
}

}  // namespace

DrawingPainter::DrawingPainter(const SavedDrawing& drawing, std::function<void(const DrawingPicture&)> done)
    : done_(std::move(done)) {
    const Vec2 size = infoOf(drawing).canvasSize;
    canvasLayer_ = create<CanvasManager>({.width = size.x, .height = size.y}, page_);
    canvasLayer_->isVisible = false;
    canvasLayer_->translate(screen().CX, screen().CY);
    loader_.emplace(*canvasLayer_, drawing);
    loader_->paint([this] { nextTick_ = enterFrame().subscribe([this](const FrameEvent&) { finish(); }); });
}

DrawingPainter::~DrawingPainter() {
    canvasLayer_->removeSelf();
}

void DrawingPainter::finish() {
    nextTick_.reset();
    const Vec2 place = canvasLayer_->getRecordBound().centre() - Vec2{screen().CX, screen().CY};
    std::exchange(done_, nullptr)({canvasLayer_->createPicture(), place});
}

std::string thumbnailPath(const SavedDrawing& drawing) {
    return drawing.dataDir + "thumb.png";
}

bool hasCurrentThumbnail(const SavedDrawing& drawing) {
    const std::optional<FileInfo> thumbnail = fileInfo(thumbnailPath(drawing));
    if (!thumbnail) return false;
    // What is dated later than now is from before the clock was set back, and so the oldest.
    const auto order = [now = wallTimeMs()](const FileInfo& file) {
        return std::pair(file.changed <= now, file.changed);
    };
    const auto isNewer = [&](const char* name) {
        const std::optional<FileInfo> file = fileInfo(drawing.dataDir + name);
        return file && order(*file) > order(*thumbnail);
    };
    if (!isNewer(streamFile) && !isNewer("data.json")) return true;
    // A change makes a drawing unfinished, unless only its pictures can show it. Any other was
    // saved and signed as a whole, whatever times a backup gave its files.
    return !drawing.isUnfinished() && infoOf(drawing).picturedBytes == 0;
}

std::optional<Pixels> captureThumbnail(const Ref<CanvasTexture>& picture) {
    if (!picture) return std::nullopt;
    const Ref<Image> image(new Image(Picture(picture), picture->width(), picture->height()));
    return captureThumbnail(*image);
}

std::optional<Pixels> captureThumbnail(DisplayObject& object) {
    return captureObject(object, std::min(1.0, thumbnailWidth / object.contentWidth()));
}

}  // namespace ruxi
