#include "app/drawings/drawing_loader.h"

#include <algorithm>
#include <utility>

#include "engine/draw/renderer.h"
#include "engine/files/file.h"
#include "engine/time/frames.h"
#include "strokes/brush/paint_work.h"

namespace ruxi {

namespace {

double workOf(const StampBatch& batch) {
    double work = 0;
    for (const Stamp& stamp : batch.stamps) work += paint_work::dab(stamp.halfSize / 8.0);
    return work;
}

double workSince(const CanvasTexture& texture, int firstEntry) {
    double work = 0;
    for (int i = firstEntry; i < texture.count(); ++i)
        if (const auto* batch = std::get_if<std::shared_ptr<const StampBatch>>(&texture.entry(i)))
            work += workOf(**batch);
    return work;
}

}  // namespace

DrawingLoader::DrawingLoader(Ref<CanvasManager> canvasLayer, const SavedDrawing& drawing)
    : canvasLayer_(std::move(canvasLayer)) {
    const DrawingInfo info = loadDrawing(drawing.dataDir + "data.json").value_or(DrawingDocument{}).info;
    const bool isTemporary = drawing.isUnfinished() || drawing.type.starts_with("remote");
    const bool hasPictures = canvasLayer_->edit(drawing.dataDir, Folder::documents, isTemporary);
    const std::string stored = readFile(drawing.dataDir + info.drawFile).value_or("");
    stream_ = wholeStrokes(stored);
    const bool isWhole = stream_.size() > 1 && stream_.size() == stored.size();
    if (!hasPictures || (isWhole && info.picturedBytes == 0)) {
        stretches_.push_back({DrawDataReader(stream_), hasPictures});
        return;
    }
    // Where strokes got lost, only the pictures show them.
    const std::size_t readable = std::max<std::size_t>(stream_.size(), 1);
    picturedBytes_ = info.picturedBytes > 0 ? std::min(info.picturedBytes, readable) : readable;
    canvasLayer_->countPictures();
    stretches_.push_back({DrawDataReader(stream_.substr(0, picturedBytes_)), true});
    if (picturedBytes_ < stream_.size())
        stretches_.push_back({DrawDataReader(stream_[0] + stream_.substr(picturedBytes_)), false});
}

DrawingLoader::DrawingLoader(Ref<CanvasManager> canvasLayer, std::string stream)
    : canvasLayer_(std::move(canvasLayer)), stream_(wholeStrokes(std::move(stream))) {
    stretches_.push_back({DrawDataReader(stream_), false});
}

void DrawingLoader::paint(std::function<void()> done) {
    queueRecords();
    if (stretches_.empty()) return done();
    done_ = std::move(done);
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { paintOneTick(); });
}

// A tick either allocates a texture or paints: fresh memory takes longer than a share of strokes.
void DrawingLoader::paintOneTick() {
    if (canvasLayer_->isRemoved()) return everyTick_.reset();
    CanvasTexture &outline = *canvasLayer_->outlineCanvas().texture(),
                  &colours = *canvasLayer_->colorCanvas().texture();
    if (outline.allocateAhead() || colours.allocateAhead()) return;
    // A canvas paints what is queued only when its picture is asked for.
    outline.picture();
    colours.picture();
    finishRendering();
    if (!stretches_.empty()) return queueRecords();
    everyTick_.reset();
    std::exchange(done_, nullptr)();
}

// One tick's share.
void DrawingLoader::queueRecords() {
    for (double work = 0; work < paint_work::tick && !stretches_.empty();) work += queueOneRecord();
}

// Returns the work that it took.
double DrawingLoader::queueOneRecord() {
    MultitouchCanvas &outline = canvasLayer_->outlineCanvas(), &colours = canvasLayer_->colorCanvas();
    Stretch& stretch = stretches_.front();
    if (!painter_)
        painter_.emplace(std::vector<Ref<MultitouchCanvas>>{&outline, &colours}, stretch.isPictured);
    const int outlineEntries = outline.texture()->count(), colourEntries = colours.texture()->count();
    const DrawRecord record = stretch.reader.read();
    painter_->paint(record);
    if (record.kind == DrawRecord::Kind::undo && !stretch.isPictured) return paint_work::undo;
    if (record.kind == DrawRecord::Kind::end || record.kind == DrawRecord::Kind::error) {
        painter_.reset();
        stretches_.pop_front();
    }
    return paint_work::record + workSince(*outline.texture(), outlineEntries) +
           workSince(*colours.texture(), colourEntries);
}

}  // namespace ruxi
