/*
 * Keeps ended strokes so that they can be taken back, saved and drawn again. A stroke first waits
 * in steps_, until record() bundles all that wait there into one record. Undo takes waiting
 * strokes one by one, and after them whole records. Once the texture has no undo, the lists shrink
 * to one stroke that carries the bounds of all, so that long drawings don't pile up.
 */
#include "strokes/canvas/record_canvas.h"

#include <algorithm>
#include <utility>

#include "lib/config/app.h"

namespace ruxi {

namespace {

// The first stroke stands for all of them.
void keepOne(StrokeRecord& strokes) {
    if (strokes.empty()) return;
    CanvasStroke& first = *strokes.front();
    for (const Ref<CanvasStroke>& stroke : strokes)
        if (stroke->bounds)
            first.bounds = first.bounds ? first.bounds->united(*stroke->bounds) : stroke->bounds;
    first.stamps.clear();
    strokes.resize(1);
}

}  // namespace

RecordCanvas::RecordCanvas(CanvasOptions options) : BaseCanvas(std::move(options)) {
    rules_ = {.joinsFingers = true, .adoptsMoves = false, .leavesDotOnCancel = false};
}

void RecordCanvas::onDrawRelease(CanvasStroke& stroke, bool isKept) {
    if (!isKept) return;
    // Strokes count their own references, so a plain pointer can be kept here.
    steps_.push_back(&stroke);
    if (!texture()->hasUndo()) keepOne(steps_);
}

std::shared_ptr<StrokeRecord> RecordCanvas::record() {
    if (steps_.empty()) return nullptr;
    records_.push_back(std::make_shared<StrokeRecord>(std::exchange(steps_, {})));
    // Without undo the new record is merged into the first, so the same record is returned each
    // time.
    if (!texture()->hasUndo()) joinRecords();
    return records_.back();
}

void RecordCanvas::endUndo() {
    texture()->endUndo();
    keepOne(steps_);
    joinRecords();
}

void RecordCanvas::joinRecords() {
    if (records_.empty()) return;
    StrokeRecord& first = *records_.front();
    for (std::size_t i = 1; i < records_.size(); ++i)
        first.insert(first.end(), records_[i]->begin(), records_[i]->end());
    records_.resize(1);
    keepOne(first);
}

Undone RecordCanvas::undo() {
    if (!texture()->hasUndo()) return Undone::nothing;
    if (!steps_.empty()) {
        const Ref<CanvasStroke> stroke = steps_.back();
        steps_.pop_back();
        erase({stroke});
        return steps_.empty() ? Undone::lastPending : Undone::stroke;
    }
    if (records_.empty()) return Undone::nothing;
    undoTargetStep(recordCount() - 1);
    return Undone::record;
}

void RecordCanvas::undoDraw(int count) {
    // Works on the texture alone: steps_ and records_ keep their strokes.
    texture()->removeLast(count);
    texture()->redraw();
}

void RecordCanvas::undoTargetStep(int index) {
    if (index < 0 || index >= recordCount()) return;
    // Keeps the record alive after it has left the list, for erase() needs its strokes.
    const std::shared_ptr<StrokeRecord> record = records_[index];
    records_.erase(records_.begin() + index);
    erase(*record);
}

int RecordCanvas::indexOfTargetStep(const std::shared_ptr<StrokeRecord>& record) const {
    // Compares pointers, so another record with equal strokes is not found.
    const auto found = std::ranges::find(records_, record);
    return found == records_.end() ? -1 : static_cast<int>(found - records_.begin());
}

std::shared_ptr<StrokeRecord> RecordCanvas::getCurrentRecordSteps() const {
    return records_.empty() ? nullptr : records_.back();
}

RecordList RecordCanvas::getRecordData() const {
    RecordList list;
    for (const auto& record : records_) {
        StrokeSteps& steps = list.emplace_back();
        for (const Ref<CanvasStroke>& stroke : *record) steps.push_back(stroke->step);
    }
    return list;
}

void RecordCanvas::drawRecordData(const RecordList& records, std::string_view version) {
    for (const StrokeSteps& steps : records) {
        for (StrokeStep step : steps) {
            if (step.points.empty()) continue;
            updateBrush(step, version);
            // Developers see the oldest spray as the outline crayon.
            if (app().config.debug && step.brush.name == "brush_test01")
                step.brush = {"brush_test04", 20.8, step.brush.color};
            const Ref<CanvasStroke> stroke = beginStroke(BaseBrush(step.brush), step.points[0].place());
            if (!stroke) continue;
            // beginStroke() has already used point 0. A stroke with that point alone gets its dot
            // from endStroke().
            for (std::size_t i = 1; i < step.points.size(); ++i) moveStroke(*stroke, step.points[i].place());
            endStroke(*stroke);
        }
        // Each list becomes one record, unless none of its strokes could be drawn. Strokes that
        // were waiting before the call go into the first.
        record();
    }
}

Ref<Container> RecordCanvas::addDrawingMask(double x, double y, double width, double height) {
    const Vec2 centre = contentToLocal({x, y});
    // The canvas's own origin becomes zero in its units, so what remains of the place is the size.
    const Vec2 size = contentToLocal(localToContent({}) + Vec2{width, height});
    if (!mask_) mask_ = createIn<Container>(*this, centre.x, centre.y, size.x, size.y);
    mask_->x = centre.x;
    mask_->y = centre.y;
    mask_->setSize(size.x, size.y);
    mask_->insert(view());
    // The view now hangs in the mask and is moved back by the mask's centre, so the picture stays
    // put: 100 for the mask and -100 for the view make 0.
    view()->x = -centre.x;
    view()->y = -centre.y;
    return mask_;
}

}  // namespace ruxi
