/*
 * Moves objects off the screen and back, turns them over, and brings their middles to a point.
 * MoveGroup remembers a home for each member when it leaves and sends it there on the return; the
 * free functions keep nothing and hand their work to the TransitionManager, which must outlive a
 * flip in progress.
 */
#include "lib/motion/moves.h"

#include <cmath>
#include <utility>

#include "engine/display/group.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

using Scale = double DisplayObject::*;
using ScaleOption = std::optional<double> TransitionOptions::*;

// Narrows the object along one axis, mirrors it, and widens it again. From a scale of 1 with a
// target of 1 it goes to 0.0001, jumps to -0.0001, and opens to -1; the next flip leads from -1
// back to 1. The caller's callback hangs on the second half, so it runs once the whole turn is
// over.
void flip(const Ref<DisplayObject>& object, Scale axis, ScaleOption target, double scale, double time,
          TransitionManager& transMgr, Callback<> onComplete) {
    // Small enough for the change of sign to go unseen, but not 0, since a transform with a zero
    // scale has no inverse.
    constexpr double edgeOn = 0.0001;
    const double sign = (*object).*axis < 0 ? -1 : 1;
    TransitionOptions close{.time = time}, open{.time = time, .onComplete = std::move(onComplete)};
    close.*target = edgeOn * sign;
    open.*target = -scale * sign;
    close.onComplete = [axis, open, &transMgr](DisplayObject& card) {
        card.*axis *= -1;
        transMgr.add(&card, open);
    };
    transMgr.add(object, std::move(close));
}

}  // namespace

MoveGroup::MoveGroup(const std::vector<Ref<DisplayObject>>& objects, TransitionManager& transMgr) {
    for (const Ref<DisplayObject>& object : objects)
        members_.push_back({object, ObjectTrans(object, transMgr), {}});
}

void MoveGroup::moveOut() {
    const Screen area = screen();
    const Vec2 offsets[] = {{0, -area.RH}, {0, area.RH}, {-area.RW, 0}, {area.RW, 0}};
    for (std::size_t i = 0; i < members_.size(); ++i) {
        Member& member = members_[i];
        // Read before leave(), after which the object may stand elsewhere. When leave() refuses,
        // the old home stays, or a place off the screen would become the home.
        const Vec2 place{member.object->x, member.object->y};
        if (leave(member, offsets[i % std::size(offsets)], 0, {})) member.home = place;
    }
}

void MoveGroup::moveOutComplex(Vec2 centre, double time, Callback<> onComplete) {
    // The first member takes the callback and the others get an empty one, so it does not run once
    // for each object. An empty group never calls it.
    for (Member& member : members_) {
        const Vec2 place{member.object->x, member.object->y};
        const double angle = angleOf(centre, member.object->localToContent({}));
        // Turning about the origin keeps the length, so each member goes equally far, along the
        // line from the centre through itself. An angle of 0 leaves the offset at {RW, 0}.
        const Vec2 offset = rotateAboutPoint({screen().RW, 0}, {}, angle);
        // It may be on its way back just now, so an earlier home stays.
        if (leave(member, offset, time, std::exchange(onComplete, {})) && !member.home) member.home = place;
    }
}

bool MoveGroup::leave(Member& member, Vec2 offset, double time, Callback<> onComplete) {
    // With delta set, x and y are added to the present place and are not a destination.
    return member.trans.out(
        {.time = time, .x = offset.x, .y = offset.y, .delta = true, .onComplete = std::move(onComplete)});
}

void MoveGroup::moveInComplex(double time, Callback<> onComplete) {
    // Members without a home have never left and are passed over; the callback goes to the first
    // that has one. Homes are kept afterwards, for the next round.
    for (Member& member : members_)
        if (member.home)
            member.trans.in({.time = time,
                             .x = member.home->x,
                             .y = member.home->y,
                             .onComplete = std::exchange(onComplete, {})});
}

void flipX(const Ref<DisplayObject>& object, double scale, double time, TransitionManager& transMgr,
           Callback<> onComplete) {
    flip(object, &DisplayObject::xScale, &TransitionOptions::xScale, scale, time, transMgr,
         std::move(onComplete));
}

void flipY(const Ref<DisplayObject>& object, double scale, double time, TransitionManager& transMgr,
           Callback<> onComplete) {
    flip(object, &DisplayObject::yScale, &TransitionOptions::yScale, scale, time, transMgr,
         std::move(onComplete));
}

void groupTransitionTo(const Ref<DisplayObject>& object, TransitionOptions params,
                       TransitionManager& transMgr) {
    const Transform toContent = object->parent() ? object->parent()->contentTransform() : Transform();
    // The object as it will be scaled and turned at the end, but still at its present x and y.
    const Transform last =
        Transform::place(object->x, object->y, params.rotation.value_or(object->rotation),
                         params.xScale.value_or(object->xScale), params.yScale.value_or(object->yScale));
    // Where its middle would end up without moving.
    const Vec2 middle = (toContent * last).apply(object->localBounds().value_or(Bounds()).centre());
    // A coordinate that is not given falls back to that of the middle, so it asks for no shift.
    const Vec2 goal{params.x.value_or(middle.x), params.y.value_or(middle.y)};
    // Both points go into the parent's coordinates before they are subtracted, so the parent's own
    // position cancels out. In a parent scaled by 2, a middle at 260 with its goal at 300 gives a
    // shift of 20.
    const Vec2 shift = toContent.inverse().apply(goal) - toContent.inverse().apply(middle);
    params.x = object->x + shift.x;
    params.y = object->y + shift.y;
    transMgr.add(object, std::move(params));
}

}  // namespace ruxi
