#include "strokes/records/stream_painter.h"

namespace ruxi {

StreamPainter::StreamPainter(std::vector<Ref<MultitouchCanvas>> canvases, bool isFake)
    : canvases_(std::move(canvases)), isFake_(isFake) {
    if (canvases_.empty()) throw ProgramError("a stream needs a canvas to be painted on");
    current_ = canvases_[0];
}

StreamPainter::~StreamPainter() {
    finish();
}

const Ref<MultitouchCanvas>& StreamPainter::canvasOf(int layer) const {
    return canvases_[static_cast<std::size_t>(layer) <= canvases_.size() ? layer - 1 : 0];
}

void StreamPainter::paint(const DrawRecord& record) {
    Finger& finger = fingers_[static_cast<std::uint8_t>(record.fingerId)];
    switch (record.kind) {
        case DrawRecord::Kind::brush:
            return begin(record);
        case DrawRecord::Kind::point:
            if (!finger.stroke) return;
            finger.canvas->addPoint(*finger.stroke, record.place);
            if (!paintsWholeStrokes) finger.canvas->drawPoints(*finger.stroke);
            return;
        case DrawRecord::Kind::fingerEnd:
            return end(finger);
        case DrawRecord::Kind::undo:
            canvasOf(record.layer)->undoLayer(record.layer);
            return;
        case DrawRecord::Kind::stepEnd:
            current_->record();
            return;
        case DrawRecord::Kind::end:
        case DrawRecord::Kind::error:
            return finish();
    }
}

void StreamPainter::begin(const DrawRecord& record) {
    Finger& finger = fingers_[static_cast<std::uint8_t>(record.fingerId)];
    end(finger);  // in case the stream forgot to
    current_ = finger.canvas = canvasOf(record.layer);
    finger.stroke = current_->beginStroke(BaseBrush(record.brush), record.place);
    if (!finger.stroke) return;
    finger.stroke->layer = record.layer;
    finger.stroke->isFake = isFake_;
}

void StreamPainter::end(Finger& finger) {
    const Ref<CanvasStroke> stroke = std::exchange(finger.stroke, nullptr);
    if (!stroke) return;
    finger.canvas->drawPoints(*stroke);
    const std::vector<StrokePoint>& points = stroke->step.points;
    if (points.size() <= longestWithDot) finger.canvas->drawMeshElement(*stroke, points.back().place());
    finger.canvas->endStroke(*stroke);
}

void StreamPainter::finish() {
    for (Finger& finger : fingers_) end(finger);
}

void StreamPainter::paintAll(DrawDataReader& reader) {
    for (;;) {
        const DrawRecord record = reader.read();
        paint(record);
        if (record.kind == DrawRecord::Kind::end || record.kind == DrawRecord::Kind::error) return;
    }
}

}  // namespace ruxi
