/*
 * Walks its target by speed times direction at each frame and checks the edges before the step.
 * The edge last reached is remembered until the object walks away from it, so each visit is told
 * once on entering and once on leaving.
 */
#include "spare/game/rl_moving.h"

#include "engine/time/frames.h"

namespace ruxi::spare {

void RLMoving::enable() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
}

void RLMoving::disable() {
    everyTick_.reset();
    if (turn_) turn_->cancel();
}

void RLMoving::move(double speed, std::optional<int> dir) {
    moveSpeed_ = speed;
    moveDir_ = dir.value_or(moveDir_);
}

void RLMoving::turnDir(std::optional<int> dir) {
    constexpr double turnTime = 200;
    if (isTurning() || dir == moveDir_) return;
    moveDir_ = dir.value_or(-moveDir_);
    // A picture that looks left (-1) and now walks right (1) gets a negative scale, so it is
    // mirrored; abs drops the sign left by earlier turns.
    const double xScale = moveDir_ * options_.dir * std::abs(target().xScale);
    turn_ = options_.ctx->transMgr.add(&target(), {.time = turnTime, .xScale = xScale});
}

bool RLMoving::isAt(int edge) const {
    const std::function<bool()>& test = edge < 0 ? options_.isArrivedLeftEdge : options_.isArrivedRightEdge;
    return test && test();
}

void RLMoving::step() {
    if (options_.ctx->paused || moveSpeed_ == 0 || isTurning()) return;
    // Listeners may drop the last other reference to this behaviour; this one keeps it alive until
    // the step ends.
    const Ref<RLMoving> alive = this;
    watchEdges();
    target().x += moveSpeed_ * moveDir_;
    moving.emit(isNearEdge());
}

void RLMoving::watchEdges() {
    if (!isNearEdge() && isAt(moveDir_)) {
        nearEdge_ = moveDir_;
        enterEdge.isEmpty() ? turnDir(-nearEdge_) : enterEdge.emit(nearEdge_);
    } else if (moveDir_ == -nearEdge_ && !isAt(nearEdge_)) {
        // The edge is cleared before the listeners run, so isNearEdge already answers no to them.
        leaveEdge.emit(std::exchange(nearEdge_, 0));
    }
}

}  // namespace ruxi::spare
