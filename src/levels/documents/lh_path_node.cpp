/*
 * Carries a sprite, or an object standing in for it, along a list of points in timed stretches. On
 * a tick, step() turns the target, moves it by the change in placeOnPath(), passes to the next
 * stretch once a point is reached, and then counts the time. current_ and elapsed_ tell the place
 * on the path, previousPlace_ what has been applied already. As movement is that difference, a
 * restart() shows at the next step.
 */
#include "levels/documents/lh_path_node.h"

#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/documents/lh_sprite.h"

namespace ruxi::levels {

namespace {

constexpr double nearEnough = 0.001;

// In degrees: -90 for a stretch to the right. An exactly vertical one is off by 180, which existing
// documents rely on.
double directionOf(Vec2 from, Vec2 to) {
    // From (0, 0) to (10, 10) this gives atan(1) - 90 = -45. Equal points would divide 0 by 0, so
    // face() does not pass them on.
    const Vec2 back = from - to;
    return degrees(std::atan(back.y / back.x)) + (to.x < from.x ? 90 : -90);
}

}  // namespace

LHPathNode::LHPathNode(std::vector<Vec2> points, LHSprite& sprite)
    : points_(std::move(points)),
      sprite_(&sprite),
      initialAngle_(sprite.rotation),
      previousPlace_(points_.empty() ? Vec2{} : points_.front()),
      time_(engineTime() + tickTime) {}

void LHPathNode::setPaused(bool pauses) {
    if (pauses) return everyTick_.reset();
    if (!isPaused() || !sprite_) return;
    // Leaves out the time spent paused; max() keeps the tick of delay that the constructor has
    // set.
    time_ = std::max(time_, engineTime());
    everyTick_ = enterFrame().subscribe([this](const FrameEvent& event) { step(event.time); });
}

void LHPathNode::restart() {
    current_ = 0;
    elapsed_ = 0;
}

void LHPathNode::setStartAtEndPoint(int end) {
    if (std::exchange(startAtEndPoint_, end) == end || end != 1 || points_.empty()) return;
    std::ranges::reverse(points_);
    // Takes the reversed path's place as already applied, so the next step does not throw the
    // sprite across to the other end.
    if (!isOnPath_) previousPlace_ = placeOnPath();
}

void LHPathNode::setMoveUsingDelta(bool usesDelta) {
    movesWithDelta_ = usesDelta;
    isOnPath_ = !usesDelta;
    if (usesDelta || points_.empty() || !sprite_) return;
    target().x = points_.front().x;
    target().y = points_.front().y;
}

void LHPathNode::removeSelf() {
    everyTick_.reset();
    sprite_ = nullptr;
    standIn_ = nullptr;
}

DisplayObject& LHPathNode::target() const {
    return standIn_ ? *standIn_ : *sprite_;
}

Vec2 LHPathNode::placeOnPath() const {
    const int last = static_cast<int>(points_.size()) - 1;
    // Five points and a speed of 2 make four stretches of 0.5 seconds; max() covers a single
    // point.
    const double interval = speed / std::max(1, last);
    const Vec2 from = points_[current_], to = points_[std::min(current_ + 1, last)];
    return from + (to - from) * (elapsed_ < interval ? elapsed_ / interval : 1);
}

void LHPathNode::step(double now) {
    if (points_.empty()) return;
    const Ref<LHPathNode> alive = this;
    const int last = static_cast<int>(points_.size()) - 1;
    const bool isAtEnd = current_ == last;
    // Copies, since turnAtEnd() may reverse points_ before `to` is compared.
    const Vec2 from = points_[current_], to = isAtEnd ? from : points_[current_ + 1];
    face(isAtEnd ? points_[std::max(0, last - 1)] : from, to);

    const Vec2 place = placeOnPath();
    target().translate(place.x - previousPlace_.x, place.y - previousPlace_.y);
    previousPlace_ = place;

    // Reversing comes before current_ returns to 0: the list then begins at the point just
    // reached, and the sprite turns round without a jump.
    if (isAtEnd && isCyclic) turnAtEnd();
    if (distance(place, to) < nearEnough && (!isAtEnd || isCyclic)) {
        elapsed_ = 0;
        current_ = isAtEnd ? 0 : current_ + 1;
        announce(&SpriteEvents::pathMovementHasChangedPoint);
    }
    elapsed_ += std::max(0.0, now - std::exchange(time_, now)) / 1000;
    if (!isAtEnd) return;
    announce(&SpriteEvents::pathMovementHasEnded);
    // current_ stays at the last point, so moving again takes a restart() as well as
    // setPaused(false).
    if (!isCyclic) setPaused(true);
}

void LHPathNode::face(Vec2 from, Vec2 to) {
    const bool isSinglePoint = points_.size() == 1;
    if (axisOrientation == 0 || (from == to && !isSinglePoint)) return;
    const double angle =
        (isSinglePoint ? initialAngle_ - 90 : directionOf(from, to)) + (axisOrientation == 1 ? 90 : 0);
    target().rotation = angle > 360 ? angle - 360 : angle;
}

void LHPathNode::turnAtEnd() {
    if (!restartOtherEnd) std::ranges::reverse(points_);
    target().scale(flipX ? -1 : 1, flipY ? -1 : 1);
}

void LHPathNode::announce(Signal<LHSprite&> SpriteEvents::*event) {
    // Held for both signals, as a listener of the first may call removeSelf() or release the
    // sprite.
    const Ref<LHSprite> sprite = sprite_;
    if (!sprite) return;
    (levelEvents().*event).emit(*sprite);
    (sprite->events.*event).emit(*sprite);
}

}  // namespace ruxi::levels
