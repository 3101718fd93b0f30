#pragma once

#include <vector>

#include "strokes/line/smooth_line.h"
#include "strokes/line/stamping.h"

namespace ruxi {

// A line under a finger: points in, dabs out. It has its own copy of the brush,
// so that nothing else changes it on the way.
class BrushStroke {
  public:
    explicit BrushStroke(BaseBrush brush);

    void addPoint(Vec2 point);
    // The dabs for what was added since the last call, none or one batch for
    // each brush that follows the line.
    std::vector<StampBatch> drawPoints(Random& random = ruxi::random());

    const BaseBrush& brush() const { return brush_; }
    bool isEmpty() const { return lines_[0].points.isEmpty(); }
    Vec2 lastPoint() const { return lines_[0].points.lastPoint(); }

  private:
    struct Line {
        BaseBrush brush;
        SmoothLine points;
        double sizeScale;
    };
    static void followSpeed(Line& line, Vec2 point);

    BaseBrush brush_;
    std::vector<Line> lines_;  // one, or one for each of the brush's own brushes
};

}  // namespace ruxi
