/*
 * Feeds each finger point to one or more parallel lines, each with its own brush, smoothing and
 * size, and turns what they have gathered into batches of dabs. There is at least one line, which
 * the queries for emptiness and the last point rely on.
 */
#include "strokes/line/brush_stroke.h"

namespace ruxi {

BrushStroke::BrushStroke(BaseBrush brush) : brush_(std::move(brush)) {
    for (const BaseBrush& each : brush_.dual) lines_.push_back({each, {}, each.thinnest()});
    if (lines_.empty()) lines_.push_back({brush_, {}, brush_.thinnest()});
}

void BrushStroke::addPoint(Vec2 point) {
    for (Line& line : lines_) {
        // Before the point is added, because the speed is the distance from the previous one.
        if (line.brush.sizeChangeBySpeed()) followSpeed(line, point);
        line.points.add(point);
    }
}

void BrushStroke::followSpeed(Line& line, Vec2 point) {
    constexpr double share = 0.08;  // of the way to the size that fits the speed
    const double way = line.points.isEmpty() ? 0 : distance(line.points.lastPoint(), point);
    // Eases towards the fitting size, so one fast move makes no jump: from 0.5 towards 1 gives
    // 0.54.
    line.sizeScale += (line.brush.getSizeChangeValue(way) - line.sizeScale) * share;
    line.brush.setSizeScale(line.sizeScale);
}

std::vector<StampBatch> BrushStroke::drawPoints(Random& random) {
    std::vector<StampBatch> batches;
    for (Line& line : lines_) {
        const std::vector<Vec2> samples = line.points.takeSamples(line.brush.getDistance());
        if (samples.empty()) continue;
        StampBatch stamps = stampsAlong(line.brush, samples, random);
        if (!stamps.stamps.empty()) batches.push_back(std::move(stamps));
    }
    return batches;
}

}  // namespace ruxi
