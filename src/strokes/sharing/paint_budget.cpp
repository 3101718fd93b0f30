#include "strokes/sharing/paint_budget.h"

#include <algorithm>
#include <cmath>

#include "engine/time/clock.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

namespace {

constexpr double refillPerTick = 2 * paint_work::tick;
constexpr double mostAtOnce = 10 * paint_work::tick;  // three times the widest brush across the sheet
constexpr double messageWork = 1500, strokeWork = 10'000;
constexpr std::size_t mostOpenStrokes = 256;
// What stays in the memory, in bytes.
constexpr double strokeMemory = 700, pointMemory = 15, batchMemory = 100, dabMemory = 28;

// For records that name no brush.
const BrushLook usualPen{"brush_test04", 30};

}  // namespace

PaintBudget::Stroke::Stroke(const BrushLook& look, Vec2 start) : place(start) {
    const BaseBrush brush(look);
    workPerDab = paint_work::dab(brush.dabSize());
    dabsPerPrint = brush.randomSpread.value_or(RandomSpread{}).amount;
    dabsPerUnit = dabsPerPrint / brush.getDistance();
}

PaintBudget::PaintBudget(Capacity capacity) : capacity_(capacity), refilledAt_(engineTime()) {}

bool PaintBudget::isBusy() const {
    return spent_ > refillPerTick;
}

bool PaintBudget::spend(double work, double memory) {
    const double ticks = (engineTime() - refilledAt_) / tickTime;
    refilledAt_ = engineTime();
    spent_ = std::max(0.0, spent_ - ticks * refillPerTick);
    if (work > mostAtOnce || spent_ + work > capacity_.work) return false;
    isMemoryFull_ = isMemoryFull_ || memory_ + memory > capacity_.memory;
    if (isMemoryFull_) return false;
    spent_ += work;
    memory_ += memory;
    return true;
}

bool PaintBudget::begin(const Stroke& stroke) {
    return spend(strokeWork + stroke.dabsPerPrint * stroke.workPerDab, strokeMemory);
}

bool PaintBudget::move(Stroke& stroke, Vec2 place) {
    const double dabs = distance(place, stroke.place) * stroke.dabsPerUnit;
    const double batches = std::min(dabs / 2, 1.0);  // a lone dab waits for its neighbour
    if (!spend(dabs * stroke.workPerDab, pointMemory + batches * batchMemory + dabs * dabMemory))
        return false;
    stroke.place = place;
    return true;
}

bool PaintBudget::allowsUndo() {
    return spend(paint_work::undo);
}

bool PaintBudget::allows(const std::optional<RemoteTouch>& touch, int canvas) {
    if (!spend(messageWork)) return false;
    if (!touch) return true;
    const std::tuple key{canvas, touch->layer, touch->id.text};
    const auto open = open_.find(key);
    if (touch->phase == TouchPhase::began) {
        if (open != open_.end() || open_.size() >= mostOpenStrokes) return false;
        const Stroke stroke(touch->brush.value_or(usualPen), touch->place);
        return begin(stroke) && open_.emplace(key, stroke).second;
    }
    if (open == open_.end()) return true;  // no canvas knows the stroke either
    if (!move(open->second, touch->place)) return false;
    if (touch->phase != TouchPhase::moved) open_.erase(open);
    return true;
}

std::string PaintBudget::trim(std::string stream) {
    using Kind = DrawRecord::Kind;
    std::map<int, Stroke> strokes;  // by finger
    const auto allowsRecord = [&](const DrawRecord& record) {
        if (record.kind == Kind::undo) return allowsUndo();
        if (record.kind == Kind::brush) {
            const Stroke stroke(record.brush, record.place);
            strokes.insert_or_assign(record.fingerId, stroke);
            return begin(stroke);
        }
        const auto stroke = record.kind == Kind::point ? strokes.find(record.fingerId) : strokes.end();
        return spend(paint_work::record) && (stroke == strokes.end() || move(stroke->second, record.place));
    };
    for (DrawDataReader reader(stream);;) {
        const std::size_t start = reader.position();
        const DrawRecord record = reader.read();
        if (record.kind == Kind::end || record.kind == Kind::error) return stream;
        if (!allowsRecord(record)) return stream.substr(0, start);
    }
}

void PaintBudget::countKept(std::string stream) {
    PaintBudget past(wholeDrawing);
    past.trim(std::move(stream));
    memory_ += past.memory_;
}

bool PaintBudget::allows(const RecordList& lesson) {
    const auto allowsStep = [this](const StrokeStep& step) {
        Stroke stroke(step.brush, step.points.at(0).place());
        return begin(stroke) && std::ranges::all_of(step.points, [&](const StrokePoint& point) {
                   return spend(paint_work::record) && move(stroke, point.place());
               });
    };
    return std::ranges::all_of(
        lesson, [&](const StrokeSteps& steps) { return std::ranges::all_of(steps, allowsStep); });
}

}  // namespace ruxi
