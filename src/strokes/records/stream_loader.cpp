#include "strokes/records/stream_loader.h"

#include <utility>

#include "engine/draw/renderer.h"
#include "engine/time/frames.h"
#include "strokes/brush/paint_work.h"

namespace ruxi {

void StreamLoader::add(const std::string& stream, bool isPictured) {
    stretches_.push_back({DrawDataReader(withoutUndone(stream)), isPictured});
}

void StreamLoader::paint(std::function<void()> done) {
    queueRecords();
    if (stretches_.empty()) return done();
    done_ = std::move(done);
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { paintOneTick(); });
}

// A tick either allocates a texture or paints: fresh memory takes longer than a share of strokes.
void StreamLoader::paintOneTick() {
    if (canvases_[0]->isRemoved()) return everyTick_.reset();
    for (const Ref<MultitouchCanvas>& canvas : canvases_)
        if (canvas->texture()->allocateAhead()) return;
    // A canvas paints what is queued only when its picture is asked for.
    for (const Ref<MultitouchCanvas>& canvas : canvases_) canvas->texture()->glName();
    finishRendering();
    if (!stretches_.empty()) return queueRecords();
    everyTick_.reset();
    std::exchange(done_, nullptr)();
}

// One tick's share.
void StreamLoader::queueRecords() {
    const auto paintedWork = [this] {
        double work = 0;
        for (const Ref<MultitouchCanvas>& canvas : canvases_) work += canvas->paintedWork();
        return work;
    };
    const double before = paintedWork();
    for (int records = 0; !stretches_.empty(); ++records) {
        if (paintedWork() - before + records * paint_work::record >= paint_work::tick) return;
        queueOneRecord();
    }
}

void StreamLoader::queueOneRecord() {
    Stretch& stretch = stretches_.front();
    if (!painter_) painter_.emplace(canvases_, stretch.isPictured);
    const DrawRecord record = stretch.reader.read();
    painter_->paint(record);
    if (record.kind != DrawRecord::Kind::end && record.kind != DrawRecord::Kind::error) return;
    painter_.reset();
    stretches_.pop_front();
}

}  // namespace ruxi
