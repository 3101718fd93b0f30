/*
 * Keeps a list of the fingers on an object and turns their moves into shifts, turns and scales of
 * it. Touches on the object and on the simulator's dots enter through touch(), which drops fingers
 * whose focus went elsewhere and then acts by phase. Only fingers that begin() has stored can move
 * or end. move() compares their centre before and after the step, and turnAndScale() works from a
 * copy of the old places.
 */
#include "lib/ui/component/multitouch.h"

#include <algorithm>
#include <cmath>

#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "lib/config/app.h"
#include "lib/math/geometry.h"
#include "lib/ui/axis.h"

namespace ruxi::component {

namespace {
// Two fingers this close are one thick one.
constexpr double fingerRadius = 50;
}  // namespace

bool Multitouch::touch(TouchEvent& event) {
    // A lifted finger that left a dot has no focus any more, so dots are spared here.
    std::erase_if(fingers_, [&](const Finger& finger) {
        return !finger.dot && touches().owner(finger.id) != &target();
    });
    if (event.phase == TouchPhase::began) return begin(event);
    const auto finger = std::ranges::find(fingers_, event.id, &Finger::id);
    if (finger == fingers_.end()) return false;
    if (event.phase == TouchPhase::moved) {
        move(*finger, {event.x, event.y});
    } else if (event.phase == TouchPhase::ended) {
        touches().unsetFocus(event.id);
        // Counted before the finger is erased, so lifting one of two still ends the pinch.
        if (fingers_.size() > 1 && options_.zoom) options_.onScaleEnded();
        std::erase_if(fingers_, [&](const Finger& each) { return each.id == event.id && !each.dot; });
        options_.onEnded();
    } else {
        cancel();
    }
    return true;
}

bool Multitouch::begin(const TouchEvent& event) {
    const Vec2 place{event.x, event.y};
    if (fingers_.empty() && options_.shape && !options_.shape(place)) return false;
    const auto same = std::ranges::find_if(
        fingers_, [&](const Finger& finger) { return distance(finger.place, place) <= fingerRadius; });
    const bool isNew = same == fingers_.end();
    if (!isNew && !same->dot) return true;
    // Without the focus, the next touch() would drop the finger as lost.
    touches().setFocus(target(), event.id, FocusStrength::firm);
    if (!isNew) {
        // The finger takes over the dot's entry with its old place, so neither onBegan nor
        // onFingers is called.
        same->id = event.id;
        return true;
    }
    fingers_.push_back({event.id, place, app().pf.isSimulator ? createDot(place) : nullptr});
    if (fingers_.size() == 1) options_.onBegan();
    options_.onFingers(static_cast<int>(fingers_.size()));
    return true;
}

Ref<Circle> Multitouch::createDot(Vec2 place) {
    const Ref<Circle> dot = create<Circle>(place.x, place.y, fingerRadius);
    dot->alpha = 0.5;
    dot->addTouchListener([this](TouchEvent& event) { return touch(event); });
    dot->tapped().add([this](const TapEvent& tap) {
        if (tap.count == 2) cancel();
    });
    return dot;
}

void Multitouch::move(Finger& finger, Vec2 place) {
    const std::vector<Finger> before = fingers_;
    const Vec2 centreBefore = centre();
    finger.place = place;
    if (finger.dot) putAt(*finger.dot, place);
    if (fingers_.size() > 1) return turnAndScale(centreBefore, before);
    if (!options_.move) return;
    const Vec2 way = wayInParent(target(), centre() - centreBefore);
    target().translate(way.x, way.y);
    options_.onMoved();
}

// By what the fingers did on average, seen from where their centre was.
void Multitouch::turnAndScale(Vec2 centre, const std::vector<Finger>& before) {
    double turn = 0, ratio = 0;
    int measured = 0;
    for (std::size_t i = 0; i < before.size(); ++i) {
        const double distanceBefore = distance(centre, before[i].place);
        if (distanceBefore == 0) continue;
        // Brings the difference into -180 to 180: from 179 to -179 is -358, which becomes 2.
        turn += std::remainder(angleOf(centre, fingers_[i].place) - angleOf(centre, before[i].place), 360);
        // With fingers at 0 and 200 the centre is 100; if the second goes to 220, the ratios 1 and
        // 1.2 average to 1.1.
        ratio += distance(centre, fingers_[i].place) / distanceBefore;
        ++measured;
    }
    if (measured == 0) return;
    if (options_.rotate) target().rotate(turn / measured);
    if (!options_.zoom) return;
    for (double* scale : {&target().xScale, &target().yScale}) {
        *scale *= ratio / measured;
        const std::optional<ScaleRange>& range = options_.scaleRange;
        // Only the size is limited and the sign stays, so a mirrored object stays mirrored: with
        // 0.5 to 2, -3 becomes -2.
        if (range)
            *scale = std::copysign(std::clamp(std::abs(*scale), range->smallest, range->largest), *scale);
    }
    options_.onScaled();
}

void Multitouch::cancel() {
    if (fingers_.empty()) return;
    // The list is emptied first, so a cancel() called from within finds nothing to do.
    for (const Finger& finger : std::exchange(fingers_, {})) {
        touches().unsetFocus(finger.id);
        if (finger.dot) finger.dot->removeSelf();
    }
    options_.onCancelled();
}

void Multitouch::disable() {
    cancel();
    Behaviour::disable();
}

// Needs at least one finger, since it divides by their number.
Vec2 Multitouch::centre() const {
    Vec2 sum;
    for (const Finger& finger : fingers_) sum = sum + finger.place;
    return sum * (1.0 / static_cast<double>(fingers_.size()));
}

}  // namespace ruxi::component
