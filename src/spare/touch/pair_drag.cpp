/*
 * Holds a creature while it is dragged and decides at the drop whether it has met its twin.
 * begin() puts its speed aside and marks it as not free; end() either discards both creatures and
 * counts the pair, or sends the creature back inside its boundary. setFree() gives the speed and
 * the freedom back, at once or when the way back ends. A catch on that way cancels it and keeps
 * the speed saved earlier.
 */
#include "spare/touch/pair_drag.h"

#include "engine/display/transitions.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {

constexpr double wriggleSpeed = 2.5;
constexpr double boundaryMargin = 5;
constexpr double wayBackTime = 200, blinkTime = 100;

}  // namespace

void PairCounter::countUp() {
    setText("x" + std::to_string(++count));
    x = screen().R - 0.7 * contentWidth();
    const auto shrink = [this] { transitions().add(this, {.time = blinkTime, .xScale = 1, .yScale = 1}); };
    transitions().add(this, {.time = blinkTime, .xScale = 2, .yScale = 2, .onComplete = shrink});
}

void PairDrag::begin(TouchEvent& event) {
    takeWay(event);
    // Caught on its way back it has no speed yet, and must not keep that one.
    if (std::exchange(creature_.loseTheFreedom, true))
        transitions().cancel(&creature_);
    else
        prevSpeed_ = std::exchange(creature_.speed, {});
    creature_.parent()->bringToFront(&creature_);
    animate(wriggleSpeed);
}

void PairDrag::move(TouchEvent& event) {
    const Vec2 way = takeWay(event);
    creature_.translate(way.x, way.y);
}

void PairDrag::end(TouchEvent&) {
    const Ref<Creature> twin = findTwin();
    if (!twin) return returnIntoBoundary();
    discard(creature_);
    discard(*twin);
    options_.counter->countUp();
}

Ref<Creature> PairDrag::findTwin() const {
    // Only the creature's origin must lie in the twin's bounds; overlapping edges alone make no
    // pair. The first match in child order wins.
    const Vec2 place = creature_.localToContent({});
    for (const Ref<DisplayObject>& child : creature_.parent()->children()) {
        const Ref<Creature> other = child.as<Creature>();
        if (!other || other == &creature_ || other->nameId != creature_.nameId) continue;
        if (other->contentBounds().contains(place)) return other;
    }
    return nullptr;
}

void PairDrag::discard(Creature& creature) const {
    // Emptied before the call, the field makes animate() and a second discard leave the dancer
    // alone.
    if (const Ref<SpineAnimation> dancer = std::exchange(creature.spineMsg, nullptr))
        options_.removeDancer(*dancer);
    creature.isDead = true;  // another finger may hold it, and must not pair it again
    creature.isVisible = false;
    creature.state.clear();
    options_.garbageGroup->insert(&creature);
}

void PairDrag::returnIntoBoundary() {
    // The bounds first grow by 5 on each side: with a boundary that ends at 500, a right edge at
    // 498 counts as 503 and the creature moves 3 to the left.
    const Vec2 way =
        clampBoxInToBox(inset(creature_.contentBounds(), -boundaryMargin), creature_.clampBoundary);
    if (way == Vec2{}) return setFree();
    // The callback holds a reference, so the drag lives until the creature arrives.
    const auto arrive = [self = Ref<PairDrag>(this)] { self->setFree(); };
    transitions().add(&creature_,
                      {.time = wayBackTime, .x = way.x, .y = way.y, .delta = true, .onComplete = arrive});
}

void PairDrag::setFree() {
    creature_.speed = prevSpeed_;
    creature_.loseTheFreedom = false;
    creature_.checkBoundaryTime = creature_.suspectTimer = -1;
    creature_.scaredTimer = creature_.scaredTimerDelay;
    if (creature_.counter) creature_.counter->reset();
    animate(1);
}

void PairDrag::animate(double timeScale) const {
    if (creature_.spineMsg)
        creature_.spineMsg->play(0, options_.animation, {.loop = true, .timeScale = timeScale});
}

}  // namespace ruxi::spare
