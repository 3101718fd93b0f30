/*
 * Moves a target along a baked curve, one step per frame. A step adds the time since the last one,
 * turns it into a share of the way, places the target there and, if wanted, turns it to its
 * heading. When a cyclic pass is over, endPass prepares the next one, from the same end or the
 * other. The target has to be set before the start for its offset to be measured then.
 */
#include "levels/exports/godot_path_follow.h"

#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi::levels {

namespace {

// How far back the heading is taken from when there is no look-ahead, in units.
constexpr double leastLookBack = 0.01;

}  // namespace

GodotPathFollow::GodotPathFollow(PathMotion given, std::shared_ptr<const Curve> baked)
    : motion(std::move(given)),
      curve(baked ? std::move(baked) : std::make_shared<const Curve>(motion.curve, motion.spacing)),
      isBackwards_(motion.startAtEndPoint) {}

void GodotPathFollow::setTarget(const Ref<DisplayObject>& target) {
    target_ = target;
    // Going up is a heading of -90 degrees, so the 90 added here cancels it: a target at rotation
    // 20 keeps 20 on its way up.
    if (target) initAngle_ = target->rotation + 90;
}

void GodotPathFollow::startPathMovement() {
    if (isStarted()) return;
    if (target_ && !targetOffset_)
        targetOffset_ = Vec2{target_->x, target_->y} - interpolateBaked(0).value_or(Vec2{});
    // It keeps itself while it runs: the object that held it may go before its target.
    everyTick_ =
        enterFrame().subscribe([self = Ref(this)](const FrameEvent& event) { self->step(event.time); });
}

void GodotPathFollow::stopPathMovement() {
    everyTick_.reset();
}

void GodotPathFollow::setPaused(bool isPaused) {
    if (isPaused == pausedAt_.has_value()) return;
    // The last time moves on by the length of the pause. Last stepped at 990, paused at 1000 and
    // resumed at 4000, it becomes 3990, and the next step counts only the 10 before the pause and
    // what follows it.
    if (pausedAt_ && lastTime_) *lastTime_ += engineTime() - *pausedAt_;
    pausedAt_ = isPaused ? std::optional(engineTime()) : std::nullopt;
}

void GodotPathFollow::clearSelf() {
    target_ = nullptr;
    stopPathMovement();
}

std::optional<Vec2> GodotPathFollow::interpolateBaked(double fraction) const {
    return curve->interpolateBaked((isBackwards_ ? 1 - fraction : fraction) * curve->getBakedLength(),
                                   motion.cubicInterp);
}

void GodotPathFollow::step(double now) {
    if (!target_ || pausedAt_) return;
    if (target_->isRemoved()) return clearSelf();
    // The first step adds nothing, as there is no last time yet.
    seconds_ += (now - lastTime_.value_or(now)) / 1000;
    lastTime_ = now;
    // A time of 0 puts the target at the end at once, and as the share is then not above 1,
    // endPass never divides by 0.
    const double fraction = motion.time > 0 ? seconds_ / motion.time : 1;
    const std::optional<Vec2> point = interpolateBaked(fraction);
    if (!point) return;
    const Vec2 place = motion.relativeMove ? *point + targetOffset_.value_or(Vec2{}) : *point;
    target_->x = place.x;
    target_->y = place.y;
    // At the end of a pass the point is the path's end, whatever time is left over.
    if (motion.rotate) face(*point, std::min(fraction, 1.0));
    if (motion.cyclicMotion && fraction > 1) endPass();
}

void GodotPathFollow::endPass() {
    // What ran over counts for the next pass: 2.1 seconds of 2 leave 0.1. A restart at the other
    // end drops it below.
    seconds_ = std::fmod(seconds_, motion.time);
    if (motion.flipX) target_->xScale = -target_->xScale;
    if (motion.flipY) target_->yScale = -target_->yScale;
    if (!motion.restartAtOtherEnd) return;
    seconds_ = 0;
    isBackwards_ = !isBackwards_;
    restartedAtOtherEnd.emit();
}

void GodotPathFollow::face(Vec2 point, double fraction) {
    const double length = curve->getBakedLength();
    if (length <= 0) return;
    const double lookahead = motion.lookahead / length, travelled = fraction * length;
    double ahead = travelled + lookahead;
    if (motion.cyclicMotion && curve->isClosed()) ahead = std::fmod(ahead, length);
    Vec2 heading = lookahead == 0 ? Vec2{} : *interpolateBaked(ahead / length) - point;
    // There is no look-ahead, or the point ahead is the same one, so the heading comes from a
    // point behind.
    if (heading == Vec2{})
        heading = point - *interpolateBaked((travelled - std::max(lookahead, leastLookBack)) / length);
    if (heading != Vec2{}) target_->rotation = initAngle_ + degrees(std::atan2(heading.y, heading.x));
}

}  // namespace ruxi::levels
