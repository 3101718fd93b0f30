/*
 * Scrolls a set of sprites, either by itself or after a position given from outside. Changes to
 * members, speed, position or pause end in listenWhileMoving(), which keeps a tick subscription
 * only while there is something to move. step() then shifts the sprites by their ratios, lets
 * wrap() bring back those that have left the screen of a continuous node, and drops removed ones.
 */
#include "levels/documents/lh_parallax_node.h"

#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

enum Direction { right, left, down, up };

}  // namespace

LHParallaxNode::LHParallaxNode(const ParallaxInfo& info, const NodeList& nodes)
    : lhUniqueName(info.uniqueName),
      isContinuous(info.isContinuous),
      direction(info.direction),
      speed_(info.isContinuous ? info.speed : 1),
      screenSize_{screen().W, screen().H},
      firstTick_(engineTime() + tickTime) {
    for (const ParallaxInfo::Member& member : info.sprites)
        if (const Ref<LHSprite> sprite = nodes.spriteWithUniqueName(member.spriteName))
            addChild(sprite, member.ratio);
}

void LHParallaxNode::addChild(const Ref<LHSprite>& sprite, Vec2 ratio) {
    if (!sprite) return logLine("Argument must not be nil");
    members_.push_back({sprite, ratio});
    // On a screen 480 wide, x 700 is cell 1 and asks for a span of 0 to 2, while x 100 is cell 0
    // and asks for -1 to 1; together they give -1 to 2. Removing a sprite does not narrow the
    // span.
    const Vec2 cell{std::trunc(sprite->x / screenSize_.x), std::trunc(sprite->y / screenSize_.y)};
    screens_ = screens_.united(Bounds{cell.x - 1, cell.y - 1, cell.x + 1, cell.y + 1});
    listenWhileMoving();
}

void LHParallaxNode::removeChild(const Ref<LHSprite>& sprite) {
    const auto found = std::ranges::find(members_, sprite, &Member::sprite);
    if (found != members_.end()) members_.erase(found);
    listenWhileMoving();
}

std::vector<Ref<LHSprite>> LHParallaxNode::spritesInNode() const {
    std::vector<Ref<LHSprite>> sprites;
    for (const Member& member : members_) sprites.push_back(member.sprite);
    return sprites;
}

void LHParallaxNode::setSpeed(double speed) {
    if (isContinuous) speed_ = std::max(0.0, speed);
    listenWhileMoving();
}

void LHParallaxNode::setPosition(Vec2 position) {
    if (!isContinuous) position_ = position;
    listenWhileMoving();
}

void LHParallaxNode::setPositionOnPointNode(Vec2 position, LHSprite& sprite, Vec2 delta) const {
    if (isContinuous) return sprite.translate(-delta.x, -delta.y);
    sprite.x = position.x;
    sprite.y = position.y;
}

void LHParallaxNode::setPaused(bool isPaused) {
    isPaused_ = isPaused;
    listenWhileMoving();
}

void LHParallaxNode::setPausedByLoader(bool pauses) {
    // A node that others have paused is left unmarked, so the matching resume finds nothing to
    // undo and the node stays paused.
    if (pauses ? isPaused_ : !wasPausedByLoader_) return;
    wasPausedByLoader_ = pauses;
    setPaused(pauses);
}

void LHParallaxNode::removeSelf() {
    members_.clear();
    listenWhileMoving();
}

void LHParallaxNode::listenWhileMoving() {
    // Whatever changes one of these conditions has to call this method, or the node stands still
    // or goes on ticking for nothing.
    const bool moves =
        !isPaused_ && !members_.empty() && (isContinuous ? speed_ != 0 : position_ != lastPosition_);
    if (!moves) return everyTick_.reset();
    if (!everyTick_.isActive())
        everyTick_ = enterFrame().subscribe([this](const FrameEvent& event) { step(event.time); });
}

void LHParallaxNode::step(double now) {
    // If tickTime were 20 and the node made at 1000, firstTick_ would be 1020 and steps before
    // 1030 would do nothing. The half tick allows for a first tick that comes a little late.
    if (now < firstTick_ + tickTime / 2) return;
    const Ref<LHParallaxNode> alive = this;
    // Uses the nominal tick, not the time passed: speed 60 with a tickTime of 20 would give 1.2
    // units a step. Both axes get this amount, so the ratio decides the axis: (1, 0) scrolls
    // sideways.
    const double scrolled = (direction == left || direction == up ? -speed_ : speed_) * tickTime / 1000;
    const Vec2 way = isContinuous ? Vec2{scrolled, scrolled} : position_ - lastPosition_;
    lastPosition_ = position_;
    // A copy, since listeners may change the list.
    for (const auto& [sprite, ratio] : std::vector(members_)) {
        // A listener called for an earlier sprite may have removed this one.
        if (sprite->isRemoved()) continue;
        sprite->translate(way.x * ratio.x, way.y * ratio.y);
        if (isContinuous) wrap(*sprite);
    }
    std::erase_if(members_, [](const Member& member) { return member.sprite->isRemoved(); });
    listenWhileMoving();
}

void LHParallaxNode::wrap(LHSprite& sprite) {
    const Bounds box = sprite.boundsThrough(sprite.transform()).value_or(Bounds{});
    // With a span of -1 to 2 and a width of 480, leaving on the left adds 480 * 2 = 960, and
    // leaving on the right adds 480 * (-1 - 1) = -960.
    if (direction == left && box.xMax <= 0)
        sprite.x += screenSize_.x * screens_.xMax;
    else if (direction == right && box.xMin >= screenSize_.x)
        sprite.x += screenSize_.x * (screens_.xMin - 1);
    else if (direction == up && box.yMax <= 0)
        sprite.y += screenSize_.y * screens_.yMax;
    else if (direction == down && box.yMin >= screenSize_.y)
        sprite.y += screenSize_.y * (screens_.yMin - 1);
    else
        return;
    levelEvents().parallaxSpriteMovedBack.emit(*this, sprite);
}

}  // namespace ruxi::levels
