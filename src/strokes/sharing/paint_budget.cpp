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
struct Memory {
    double stroke, point, batch, dab;
};
constexpr Memory memoryOf(PaintBudget::Keeps keeps) {
    switch (keeps) {
        case PaintBudget::Keeps::nothing:
            return {};
        case PaintBudget::Keeps::stream:
            return {.stroke = 20, .point = 8};
        case PaintBudget::Keeps::strokes:
            return {.stroke = 700, .point = 15, .batch = 100, .dab = 28};
    }
    return {};
}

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
    hasRefused_ = hasRefused_ || work > mostAtOnce || spent_ + work > capacity_.work ||
                  (memory > 0 && memory_ + memory > capacity_.memory);
    if (hasRefused_) return false;
    spent_ += work;
    memory_ += memory;
    return true;
}

bool PaintBudget::begin(const Stroke& stroke) {
    return spend(strokeWork + stroke.dabsPerPrint * stroke.workPerDab, memoryOf(capacity_.keeps).stroke);
}

bool PaintBudget::move(Stroke& stroke, Vec2 place) {
    const double dabs = distance(place, stroke.place) * stroke.dabsPerUnit;
    const double batches = std::min(dabs / 2, 1.0);  // a lone dab waits for its neighbour
    const Memory each = memoryOf(capacity_.keeps);
    if (!spend(dabs * stroke.workPerDab, each.point + batches * each.batch + dabs * each.dab)) return false;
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

bool PaintBudget::allows(const std::string& stream) {
    using Kind = DrawRecord::Kind;
    std::map<int, Stroke> strokes;  // by finger
    DrawDataReader reader(stream);
    for (DrawRecord record = reader.read(); record.kind != Kind::end && record.kind != Kind::error;
         record = reader.read()) {
        if (record.kind == Kind::brush) {
            const Stroke stroke(record.brush, record.place);
            strokes.insert_or_assign(record.fingerId, stroke);
            begin(stroke);
        } else {
            const auto stroke = record.kind == Kind::point ? strokes.find(record.fingerId) : strokes.end();
            spend(paint_work::record);
            if (stroke != strokes.end()) move(stroke->second, record.place);
        }
        if (hasRefused_) return false;
    }
    return true;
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
