/*
 * Moves objects between groups and centres of groups without a visible jump, and ends listeners or
 * touches in a whole subtree. A change of parent takes the object's place on screen first, inserts
 * it, and then works out the numbers that give the same picture in the new frame. The subtree
 * functions share one walk, which handles children before their parent and loops over copies, so
 * that handlers may change the tree.
 */
#include "engine/display/helpers.h"

#include "engine/display/touches.h"

namespace ruxi {

namespace {

constexpr double rounding = 1e-9;

// Returns `wanted` where it differs from `exact` by rounding only, so that moving an
// object to and fro accumulates no error.
double settled(double exact, double wanted) {
    // The tolerance is relative for large values: about 3.7e-7 at 370.
    return std::abs(exact - wanted) <= rounding * std::max(1.0, std::abs(wanted)) ? wanted : exact;
}

// Gives an object the turn and scale of a transform. Its numbers at the call
// choose among the ways to say the same: mirrored across or turned by 180
// degrees, turned by 10 or by 370.
void takeShape(DisplayObject& object, const Transform& shape) {
    const Vec2 across{shape.a, shape.b}, down{shape.c, shape.d};
    const double width = across.length(), height = down.length();
    // A rotation and two scales can only express axes at right angles. For a flat or slanted shape
    // the object keeps the numbers it has. Dividing by both lengths makes the test independent of
    // size.
    if (shape.determinant() == 0 || std::abs(dot(across, down)) > rounding * width * height) return;
    // The present sign of xScale picks the form. A shape mirrored across becomes xScale -1 with
    // rotation 0 if xScale was negative, otherwise rotation 180 with yScale -1.
    const double side = object.xScale < 0 ? -1 : 1;
    const double turn = degrees(std::atan2(across.y * side, across.x * side));
    // Takes the shortest way from the present rotation: at 370 with a turn of 10 the difference is
    // -360, its remainder 0, and 370 stays.
    object.rotation = settled(object.rotation + std::remainder(turn - object.rotation, 360), object.rotation);
    object.xScale = settled(width * side, object.xScale);
    object.yScale = settled(std::copysign(height, shape.determinant() * side), object.yScale);
}

void shiftContents(Group& group, Vec2 way) {
    for (const Ref<DisplayObject>& child : group.children())
        if (child->localBounds()) child->translate(way.x, way.y);
}

template <class Visit>
void visitChildrenFirst(DisplayObject& object, Visit visit) {
    if (auto* group = dynamic_cast<Group*>(&object))
        for (const Ref<DisplayObject>& child : group->children()) visitChildrenFirst(*child, visit);
    visit(object);
}

TouchEvent cancellation() {
    TouchEvent event;
    event.phase = TouchPhase::cancelled;
    event.isFromTouchManager = true;
    return event;
}

void cancelTouchesOf(DisplayObject& object) {
    TouchEvent event = cancellation();
    for (const TouchId& id : touches().touchesOf(object)) {
        event.id = id;
        touches().cancelTouch(event);
    }
}

}  // namespace

void changeParent(const Ref<DisplayObject>& object, Group& group) {
    if (object->parent() == &group) return group.insert(object);
    // These values depend on the old ancestors and must be read before the insertion.
    const Transform before = object->contentTransform();
    const double xScale = object->worldXScale(), yScale = object->worldYScale();
    const double rotation = object->worldRotation();
    group.insert(object);
    const Transform frame = group.contentTransform();
    // The insertion may have been refused, and a frame of zero scale has no inverse; then the
    // object's numbers are left alone.
    if (object->parent() != &group || frame.determinant() == 0) return;

    // Chosen so that the group's frame times this gives the old transform. In a group at x 30 with
    // scale 2, an object seen at x 100 gets x 35.
    const Transform inside = frame.inverse() * before;
    object->x = inside.x0;
    object->y = inside.y0;
    // These quotients stand if the result is slanted. Otherwise takeShape() replaces them, using
    // them to choose among equal forms.
    object->xScale = xScale / group.worldXScale();
    object->yScale = yScale / group.worldYScale();
    object->rotation = rotation - group.worldRotation();
    takeShape(*object, inside);
}

void resetGroupCenter(Group& group) {
    const std::optional<Bounds> box = group.Group::localBounds();
    if (!box) return;
    // The centre is taken into the parent's frame before the group moves. With contents from 0 to
    // 40 in a group at x 100 and scale 2, the group goes to 140 and the contents by -20, so the
    // left edge stays at 140 - 40 = 100.
    const Vec2 centre = box->centre(), place = group.transform().apply(centre);
    group.x = place.x;
    group.y = place.y;
    shiftContents(group, centre * -1);
}

void centeringDisplayGroup(Group& group) {
    if (const std::optional<Bounds> box = group.Group::localBounds())
        shiftContents(group, box->centre() * -1);
}

void removeAllEvent(DisplayObject& object) {
    visitChildrenFirst(object, [](DisplayObject& each) { each.removeListeners(); });
}

void cancelHeldTouches(DisplayObject& object) {
    visitChildrenFirst(object, cancelTouchesOf);
}

void cancelAllTouchEvent(DisplayObject& object) {
    visitChildrenFirst(object, [](DisplayObject& each) {
        if (!each.hasTouchListener()) return;
        // Held touches are cancelled one by one with their ids; the event without an id is for
        // listeners that hold none.
        if (!touches().touchesOf(each).empty()) return cancelTouchesOf(each);
        TouchEvent event = cancellation();
        touches().send(each, event);
    });
}

}  // namespace ruxi
