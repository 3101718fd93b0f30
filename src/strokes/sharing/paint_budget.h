#pragma once

#include <algorithm>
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
// It also limits the memory that the strokes take, which never refills.
//
// What is refused is missing in the picture. So after the first refusal everything is refused: whoever sent
// it is to be let go of, and the children are told.
class PaintBudget {
  public:
    // What a page keeps of the strokes, beside its picture.
    enum class Keeps {
        nothing,  // a big screen
        stream,   // the file that it saves
        strokes,  // all dabs too, for undo
    };
    struct Capacity {
        double work;
        Keeps keeps = Keeps::nothing;
        double memory = 0;  // bytes
    };
    // For a drawing that comes all at once. Painting it takes two minutes at most. A finger that colours
    // without a pause gets there in one hour if it is quick (2000 units a second), in two if it takes its
    // time. On a canvas that was shrunk by `scale`, strokes are longer.
    static constexpr Capacity wholeDrawing(double scale = 1) {
        return {7200 * paint_work::tick * std::min(1.0, scale)};
    }

    explicit PaintBudget(Capacity capacity);

    // Enough was painted for this tick: whatever can wait should.
    bool isBusy() const;
    bool hasRefused() const { return hasRefused_; }

    // Takes a record as readRemoteTouch() returns it; an invalid one has cost its reading.
    // Strokes on different canvases may have the same id.
    bool allows(const std::optional<RemoteTouch>& touch, int canvas = 0);
    bool allowsUndo();
    // All strokes of a stream.
    bool allows(const std::string& stream);
    // The device has sent this stream before. It takes memory too.
    void countKept(const std::string& stream) { memory_ += static_cast<double>(stream.size()); }
    // Forgets the strokes under way. To be called when they were ended on this device, since the other one
    // may never send their ends.
    void forgetStrokes() { open_.clear(); }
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
    bool hasRefused_ = false;
    std::map<std::tuple<int, int, std::string>, Stroke> open_;  // by canvas, layer and id
};

}  // namespace ruxi
