/*
 * Lets all fingers draw one stroke, led by the first finger's pen, and replays recorded steps
 * through the same press, move and release path. isFaking_ is set during such a replay and marks
 * each stroke as it is created.
 */
#include "spare/strokes/user_canvas.h"

#include <utility>

#include "lib/system/screen.h"

namespace ruxi::spare {

UserCanvas::UserCanvas(MultitouchCanvasOptions options) : MultitouchCanvas(std::move(options)) {}

bool UserCanvas::onCreate(CanvasStroke& stroke) {
    stroke.isFake = isFaking_;
    return MultitouchCanvas::onCreate(stroke);
}

void UserCanvas::pressFinger(Finger& finger, const BaseBrush& brush) {
    if (getFingerCount() == 1) return MultitouchCanvas::pressFinger(finger, brush);
    // A further finger starts no stroke; the pen moves to it.
    moveFinger(finger, finger.place);
}

// Whichever finger moves, the first one's pen follows it.
void UserCanvas::moveFinger(Finger& moved, Vec2 place) {
    const std::vector<TouchId> ids = fingerIds();
    const std::shared_ptr<Finger> pen = finger(ids.front());
    MultitouchCanvas::moveFinger(*pen, place);
    moved.place = place;
    // All share the pen's stroke, so another finger can carry it on.
    for (const TouchId& id : ids)
        if (const std::shared_ptr<Finger> joined = finger(id)) joined->stroke = pen->stroke;
}

Undone UserCanvas::undoTargetStep(int index) {
    if (index < 0 || index >= recordCount()) return Undone::nothing;
    StrokeRecord& record = *records_[index];
    // The last stroke takes the whole record with it, so no empty one remains.
    if (record.size() == 1) {
        RecordCanvas::undoTargetStep(index);
        return Undone::record;
    }
    erase({record.back()});
    record.pop_back();
    return Undone::stroke;
}

void UserCanvas::drawRecordDataLocally(const RecordList& records, bool isFake) {
    // A finger still down would make the replayed one join its stroke.
    endAllFingers();
    isFaking_ = isFake;
    for (const StrokeSteps& steps : records) {
        for (const StrokeStep& step : steps) replay(step);
        record();
    }
    isFaking_ = false;
}

void UserCanvas::replay(const StrokeStep& step) {
    if (step.points.empty()) return;
    const auto place = [this](StrokePoint point) {
        // Relative to the screen's centre: (CX + 10, CY) becomes (10, 0) in the view.
        return view()->localToContent(point.place() - Vec2{screen().CX, screen().CY});
    };
    const TouchId id{.text = "replay"};
    const std::shared_ptr<Finger> pen = addFinger(id, place(step.points.front()));
    pressFinger(*pen, BaseBrush(step.brush));
    for (std::size_t i = 1; i < step.points.size(); ++i) moveFinger(*pen, place(step.points[i]));
    releaseFinger(id, pen->place, !isFaking_);
}

}  // namespace ruxi::spare
