#include "lib/ui/component/endless_moving.h"

#include "engine/base/error.h"
#include "engine/display/helpers.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi::component {

EndlessMoving::EndlessMoving(DisplayObject& target, EndlessMovingOptions options)
    : Behaviour(target),
      speed(options.speed),
      limit(options.limit.value_or(along(screen().bounds(), options.direction))),
      group_(Ref(&target).as<Group>()),
      direction_(options.direction),
      wrapsOne_(options.wrapsOne) {
    if (!group_) throw ProgramError("EndlessMoving component must be add to a displayGroupObject");
    for (const Ref<DisplayObject>& piece : group_->children())
        if (const Ref<Group> inner = piece.as<Group>()) resetGroupCenter(*inner);
    if (!options.offset && group_->count() < 2)
        throw ProgramError("endless moving: one piece alone needs an offset");
    gap_ = options.offset ? *options.offset : spanOf(*group_->child(1)).low - spanOf(*group_->child(0)).high;
}

void EndlessMoving::enable() {
    disable();
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
}

void EndlessMoving::disable() {
    everyTick_.reset();
}

void EndlessMoving::step() {
    if (!group_->isOnDisplay()) return disable();
    const std::vector<Ref<DisplayObject>> pieces = group_->children();
    // The strip's ends are measured anew for each piece, so that pieces that wrap
    // in one frame line up.
    for (const Ref<DisplayObject>& piece : pieces) {
        const Span span = spanOf(*piece);
        if (span.high + gap_ >= limit.low) continue;
        moveCentreTo(*piece, spanOf(*group_).high + gap_ + (span.length() + gap_) / 2);
        if (wrapsOne_) break;
    }
    for (const Ref<DisplayObject>& piece : pieces) {
        const Span span = spanOf(*piece);
        if (span.low - gap_ + speed <= limit.high) continue;
        moveCentreTo(*piece, spanOf(*group_).low - gap_ - (span.length() + gap_) / 2);
        if (wrapsOne_) break;
    }
    if (speed != 0) moveCentreTo(*group_, spanOf(*group_).centre() + speed);
}

void EndlessMoving::moveCentreTo(DisplayObject& piece, double centre) const {
    Vec2 way;
    along(way, direction_) = centre - spanOf(piece).centre();
    way = wayInParent(piece, way);
    piece.translate(way.x, way.y);
}

}  // namespace ruxi::component
