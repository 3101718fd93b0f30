#pragma once

#include <map>
#include <optional>
#include <string>
#include <tuple>

#include "strokes/brush/paint_work.h"
#include "strokes/records/remote_touch.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// Limits how much another device, or a shared drawing, can make this one paint: a few bytes with a
// giant brush would keep it busy for minutes. The budget refills with time, faster than ten fingers can
// spend it. What is refused costs nothing, and must not be painted.
//
// It also limits the memory that the strokes take, where they stay for undo. That never
// refills: a device that has filled it is to be let go of.
class PaintBudget {
  public:
    struct Capacity {
        double work;
        double memory;  // bytes; an hour of one child's drawing counts for about 15e6
    };
    // The first has room for the drawing that came with an invitation too. The second holds hours of crayon,
    // or half an hour of the widest spray.
    static constexpr Capacity liveStrokes{50 * paint_work::tick, 200e6},
        wholeDrawing{2400 * paint_work::tick, 100e6};

    explicit PaintBudget(Capacity capacity = liveStrokes);

    // Enough was painted for this tick: whatever can wait should.
    bool isBusy() const;
    bool isMemoryFull() const { return isMemoryFull_; }

    // Takes a record as readRemoteTouch() returns it; an invalid one has cost its reading.
    // Strokes on different canvases may have the same id.
    bool allows(const std::optional<RemoteTouch>& touch, int canvas = 0);
    bool allowsUndo();
    // The device has sent this stream before. It takes memory too.
    void countKept(std::string stream);
    // Forgets the strokes under way. To be called when they were ended on this device, since the other one
    // may never send their ends.
    void forgetStrokes() { open_.clear(); }
    // The stream up to the first record that is too much.
    std::string trim(std::string stream);
    // All strokes of a lesson.
    bool allows(const RecordList& lesson);

  private:
    struct Stroke {
        Stroke(const BrushLook& look, Vec2 start);
        Vec2 place;
        double dabsPerPrint, dabsPerUnit, workPerDab;
    };

    bool spend(double work, double memory = 0);
    bool begin(const Stroke& stroke);
    bool move(Stroke& stroke, Vec2 place);

    Capacity capacity_;
    double spent_ = 0, refilledAt_, memory_ = 0;
    bool isMemoryFull_ = false;
    std::map<std::tuple<int, int, std::string>, Stroke> open_;  // by canvas, layer and id
};

}  // namespace ruxi
