/*
 * Walks and orders display trees, compares places, turns and scales between objects, and builds
 * objects with a fade or a clean-up. The measuring functions change nothing. Those that move an
 * object add to its present state instead of replacing it.
 */
#include "spare/helpers/objects.h"

#include <algorithm>

namespace ruxi::spare {

void allChildren(DisplayObject& object, const std::function<void(DisplayObject&)>& visit) {
    if (const auto* group = dynamic_cast<Group*>(&object))
        for (const Ref<DisplayObject>& child : group->children()) allChildren(*child, visit);
    visit(object);
}

void sortChildren(Group& group,
                  const std::function<bool(const DisplayObject&, const DisplayObject&)>& isBehind) {
    std::vector<Ref<DisplayObject>> children = group.children();
    std::stable_sort(children.begin(), children.end(),
                     [&](const auto& one, const auto& other) { return isBehind(*one, *other); });
    // Each child goes in front of those before it, so the last of the sorted list ends foremost.
    // The list is a copy, as this reorders the group.
    for (const Ref<DisplayObject>& child : children) group.bringToFront(child);
}

Vec2 getOffsetFromParent(const DisplayObject& object) {
    Vec2 sum{object.x, object.y};
    for (const Group* group = object.parent(); group && group != &stage(); group = group->parent())
        sum = sum + Vec2{group->x, group->y};
    return sum;
}

double getLocalRotation(const DisplayObject& object, const DisplayObject& other) {
    return worldRotationToLocalRotation(object, other.worldRotation());
}

Vec2 getLocalScale(const DisplayObject& object, const DisplayObject& other) {
    return worldScaleToLocalScale(object, {other.worldXScale(), other.worldYScale()});
}

double worldRotationToLocalRotation(const DisplayObject& object, double rotation) {
    return rotation - object.worldRotation();
}

Vec2 worldScaleToLocalScale(const DisplayObject& object, Vec2 scale) {
    // Scale 2 on the screen is 4 for an object that stands there at 0.5. Its own scale must not be
    // 0.
    return {scale.x / object.worldXScale(), scale.y / object.worldYScale()};
}

Vec2 getRelativePos(const DisplayObject& object, Vec2 point) {
    const Vec2 way = point - object.worldPlace();
    return {way.x / object.xScale, way.y / object.yScale};
}

bool checkPointInCircle(Vec2 point, const DisplayObject& object) {
    return distance(point, object.localToContent({})) <= object.contentWidth() / 2;
}

void setPositionAndDirection(DisplayObject& object, const DisplayObject& other, bool asOnScreen) {
    const Vec2 place = asOnScreen ? other.localToContent({}) : Vec2{other.x, other.y};
    // A step on top of its own place: from x = 5, another object at 100 leads to 105.
    object.translate(place.x, place.y);
    object.scale(asOnScreen ? other.worldXScale() : other.xScale,
                 asOnScreen ? other.worldYScale() : other.yScale);
    object.rotate(asOnScreen ? other.worldRotation() : other.rotation);
}

void anchorScale(DisplayObject& object, Vec2 factors, Vec2 anchor) {
    const auto anchorInParent = [&] {
        const Bounds box = object.contentBounds();
        const Vec2 point{box.xMin + box.width() * anchor.x, box.yMin + box.height() * anchor.y};
        return object.parent() ? object.parent()->contentToLocal(point) : point;
    };
    // Scaling keeps the object's origin in place and so shifts other points. A box from 0 to 100
    // with its origin in the middle, doubled about its left edge, spreads from -50 to 150, so the
    // step back is 50. It is measured in the parent's frame, in which translate() moves the
    // object.
    const Vec2 before = anchorInParent();
    object.scale(factors.x, factors.y);
    const Vec2 back = before - anchorInParent();
    object.translate(back.x, back.y);
}

bool trycallDisplayFunction(const std::function<void()>& build) {
    // New objects are told by the stage's count alone, so what `build` puts into groups that were
    // there before stays.
    const int count = stage().count();
    try {
        build();
        return true;
    } catch (const std::exception&) {
        while (stage().count() > count) stage().child(stage().count() - 1)->removeSelf();
        return false;
    }
}

void delayLoad(Context& context, std::vector<ObjectMaker> makers, std::size_t first) {
    constexpr double fadeTime = 200, interval = 100;
    if (first >= makers.size()) return;
    const Ref<DisplayObject> object = makers[first]();
    object->alpha = 0;
    context.transMgr.add(object, {.time = fadeTime, .alpha = 1});
    // Each call makes one object and leaves the rest to the context's timer. A fade lasts 200 ms
    // and the next object comes after 100, so two fades overlap.
    context.timerMgr.setTimeout(
        interval, [&context, makers = std::move(makers), first] { delayLoad(context, makers, first + 1); });
}

}  // namespace ruxi::spare
