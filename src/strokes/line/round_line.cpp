/*
 * Places discs along quadratic curves through the midpoints of a finger's path, and makes the
 * brushes that draw such discs. The state moves on only when a move is long enough to give places.
 */
#include "strokes/line/round_line.h"

namespace ruxi {

namespace {

constexpr double leastMove = 3;

// The coarser of two spacings wins: a length of 50 with size 30 gives the lesser of 20 and 9, plus
// 1, so 10 steps.
double stepsFor(double length, double brushSize) {
    constexpr double stepsPerUnit = 0.4, spacing = 0.2, stepsOnTheSpot = 10;
    if (length == 0) return stepsOnTheSpot;
    return std::min(std::ceil(stepsPerUnit * length), std::ceil(length / (brushSize * spacing))) + 1;
}

}  // namespace

std::vector<Vec2> RoundLine::moveTo(Vec2 point, double brushSize) {
    if (std::abs(point.x - currP_.x) <= leastMove && std::abs(point.y - currP_.y) <= leastMove) return {};
    const Vec2 end = (point + currP_) * 0.5;
    const double step = 1 / stepsFor(distance(lastP_, end), brushSize);
    std::vector<Vec2> places;
    for (double t = step; t <= 1 + step; t += step)
        places.push_back(lastP_ * ((1 - t) * (1 - t)) + currP_ * (2 * t * (1 - t)) + end * (t * t));
    lastP_ = end;
    currP_ = point;
    return places;
}

BaseBrush discBrush(double diameter, const Colour& colour, BrushMode mode) {
    BaseBrush brush;
    brush.loadPreset(findBrushPreset("default"));
    brush.setSize(diameter);
    brush.setColor(mode == BrushMode::erase ? Colour() : colour);
    brush.setMode(mode);
    return brush;
}

BaseBrush Brush::toBaseBrush() const {
    BaseBrush brush = discBrush(getSize(), color, mode);
    // Spacing goes by the radius, not the diameter: the scale is 0.5 when drawing and about 0.38
    // when erasing.
    brush.setSpacingScale(size / getSize());
    return brush;
}

}  // namespace ruxi
