#pragma once

#include <map>
#include <optional>
#include <string>
#include <tuple>

#include "strokes/brush/paint_work.h"
#include "strokes/records/remote_touch.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// Limits how much another device can make this one paint: a few bytes with a giant brush
// would keep it busy for minutes. The budget refills with time, faster than ten fingers can
// spend it. What is refused costs nothing, and must not be painted.
class PaintBudget {
  public:
    // Capacities. The second holds hours of crayon, or half an hour of the widest spray.
    static constexpr double liveStrokes = 50 * paint_work::tick, wholeDrawing = 2400 * paint_work::tick;

    explicit PaintBudget(double capacity = liveStrokes);

    // Enough was painted for this tick: whatever can wait should.
    bool isBusy() const;

    // Takes a record as readRemoteTouch() returns it; an invalid one has cost its reading.
    // Strokes on different canvases may have the same id.
    bool allows(const std::optional<RemoteTouch>& touch, int canvas = 0);
    bool allowsUndo();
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
        double workPerUnit, workPerDab;
    };

    bool spend(double work);
    bool move(Stroke& stroke, Vec2 place);

    double capacity_, spent_ = 0, refilledAt_;
    std::map<std::tuple<int, int, std::string>, Stroke> open_;  // by canvas, layer and id
};

}  // namespace ruxi
