/*
 * Follows one finger on a target and turns its moves into stamps, sent to onDrawEvent and followed
 * by invalidate. touch() does the shared part and leaves startAt() and moveTo() to the two kinds
 * of stroke: one samples smoothed curves, the other steps straight on from its last stamp. A check
 * on each frame notices when the target no longer owns the finger. That, a release and disable()
 * during a stroke all lead to finish().
 */
#include "spare/touch/stroke_listeners.h"

#include "engine/display/touches.h"
#include "engine/geometry/curve.h"
#include "engine/time/frames.h"

namespace ruxi::spare {

namespace {

constexpr double spacingPerSize = 0.2;
constexpr double chasedShare = 0.4;
constexpr double flatness = 0.5 / 200;  // how far a chord may lie from its curve

// `count` points from `from` towards `to`, the first one `spacing` away.
std::vector<Vec2> stepsTowards(Vec2 from, Vec2 to, double spacing, double count) {
    std::vector<Vec2> points;
    if (from == to) return points;
    for (int i = 1; i <= count; ++i)
        points.push_back(from + (to - from) * (i * spacing / distance(from, to)));
    return points;
}

}  // namespace

bool StrokeListener::touch(TouchEvent& event) {
    const bool isOurs = finger_ == event.id;
    if (!canDraw || (hasFinger() && !isOurs)) return false;
    const Vec2 point{event.x, event.y};
    if (event.phase == TouchPhase::began) {
        hold(event.id);
        hasMoved_ = false;
        startAt(point);
        stamp({point});
        closeGates(true);
    } else if (event.phase == TouchPhase::moved) {
        hold(event.id);
        if (!isOurs) startAt(point);
        moveTo(point, !std::exchange(hasMoved_, true));
    } else if (isOurs) {
        finish();
    }
    return true;
}

void StrokeListener::disable() {
    Behaviour::disable();
    if (finger_) finish();
}

bool StrokeListener::hasFinger() const {
    return finger_ && touches().owner(*finger_) == &target();
}

void StrokeListener::hold(const TouchId& finger) {
    finger_ = finger;
    touches().setFocus(target(), finger);
    if (fingerWatch_.isActive()) return;
    // No end is heard of a touch that another object takes over, or that ends while `canDraw` is off.
    fingerWatch_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (!hasFinger()) finish();
    });
}

void StrokeListener::finish() {
    const Ref<StrokeListener> alive = this;  // `onEnd` may remove the target
    // Cleared before onEnd, so that a disable() from within it finds no finger and doesn't finish
    // twice.
    finger_.reset();
    fingerWatch_.reset();
    closeGates(false);
    options.onEnd();
}

void StrokeListener::closeGates(bool isClosed) const {
    for (const Ref<CanvasGate>& gate : options.canvasList) gate->stopReceiveTouchEvent = isClosed;
    // The tied canvas may be in the list too, so it is opened after the loop.
    if (options.tiedCanvas) options.tiedCanvas->stopReceiveTouchEvent = false;
}

void StrokeListener::stamp(const std::vector<Vec2>& points) const {
    for (const Vec2 point : points) options.onDrawEvent(point);
    options.invalidate();
}

double StrokeListener::brushSpacing() const {
    return spacingPerSize * std::max(0.0, options.getBrushSize());
}

bool SmoothStroke::touch(TouchEvent& event) {
    StrokeListener::touch(event);
    return false;
}

void SmoothStroke::moveTo(Vec2 point, bool) {
    if (!path_.hasMovedTo(point)) return;
    options.onMove();
    stamp(path_.advance(point, brushSpacing()));
}

void SmoothStroke::quadraticBezier(Vec2 control, Vec2 end, int steps) {
    stamp(quadraticSamples(std::exchange(path_.lastP, end), control, end, steps));
}

void SmoothStroke::quadraticBezier1(Vec2 control, Vec2 end) {
    const Vec2 start = std::exchange(path_.lastP, end);
    // A chord lies bend / 4 from the curve, and a quarter of that with each halving.
    const double bend = (start - control * 2 + end).length();
    // With n steps the gap is bend / (4 n²), so n is 10 times the root of bend: a bend of 2 needs
    // 15 steps. A straight, even curve gives 0, which is raised to 1 below.
    const int steps = static_cast<int>(std::ceil(std::sqrt(bend / (4 * flatness))));
    stamp(quadraticCurve(start, control, end, std::max(steps, 1)));
}

Vec2 SmoothStroke::interpolation(Vec2 from, Vec2 to) const {
    // A distance of 10 gives 4 stamps; below 2.5 there are none and the start comes back. The
    // stroke's own path is left as it is.
    const std::vector<Vec2> points = stepsTowards(from, to, 1, std::floor(chasedShare * distance(from, to)));
    for (const Vec2 point : points) stamp({point});
    return points.empty() ? from : points.back();
}

void ChasingStroke::moveTo(Vec2 point, bool isFirstMove) {
    options.onMove();
    // On the first move both ends are the same, so nothing is stamped and only lastP_ is set.
    interpolation(isFirstMove ? point : lastP_, point);
}

void ChasingStroke::interpolation(Vec2 from, Vec2 to) {
    const double length = distance(from, to), spacing = brushSpacing();
    const double chased = std::ceil(chasedShare * length);
    // Over a length of 20, a brush of 10 has spacing 2: 8 is less than 10, so 8 stamps go one unit
    // apart. A brush of 20 has spacing 4 and gets 5 stamps, up to 20. At length 10 that spacing
    // gives 4, 8 and 12, past the finger.
    const std::vector<Vec2> points =
        chased < std::floor(length / spacing)
            ? stepsTowards(from, to, 1, chased)
            : stepsTowards(from, to, spacing, std::floor((length - 1) / spacing) + 1);
    lastP_ = points.empty() ? from : points.back();
    stamp(points);
}

}  // namespace ruxi::spare
