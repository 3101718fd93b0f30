/*
 * Finds out whether a point lies on a physics body itself and not just in the box around it. Both
 * queries take the bodies near the point and keep those that rays from four sides reach.
 * isOnBody() first turns a content point into the frame of the object's parent, while
 * queryRegion() uses the point as given.
 */
#include "lib/physics/physic_helper.h"

#include <algorithm>

#include "engine/display/group.h"
#include "engine/physics/world.h"

namespace ruxi::physic_helper {

namespace {

constexpr double margin = 1;

std::vector<Ref<DisplayObject>> bodiesNear(Vec2 point) {
    return physics::bodiesIn({point.x - margin, point.y - margin, point.x + margin, point.y + margin});
}

// The rays start 1 unit outside the object's box: for a box from 0 to 100 both ways and the point
// (30, 40), at (-1, 40), (101, 40), (30, -1) and (30, 101). A hollow that is open to one side
// fails, as the ray from there meets nothing.
bool isMetFromAllSides(Vec2 point, const DisplayObject& object) {
    const std::optional<Bounds> box = object.boundsThrough(object.transform());
    if (!box) return false;
    const Vec2 starts[] = {{box->xMin - margin, point.y},
                           {box->xMax + margin, point.y},
                           {point.x, box->yMin - margin},
                           {point.x, box->yMax + margin}};
    return std::ranges::all_of(starts, [&](Vec2 start) {
        return std::ranges::any_of(physics::castRay(start, point),
                                   [&](const physics::RayHit& hit) { return hit.object == &object; });
    });
}

}  // namespace

bool isOnBody(Vec2 point, const DisplayObject& object) {
    if (!object.parent()) return false;
    const Vec2 local = object.parent()->contentToLocal(point);
    return std::ranges::any_of(bodiesNear(local),
                               [&](const Ref<DisplayObject>& near) { return near == &object; }) &&
           isMetFromAllSides(local, object);
}

std::vector<Ref<DisplayObject>> queryRegion(Vec2 point) {
    std::vector<Ref<DisplayObject>> found = bodiesNear(point);
    std::erase_if(found,
                  [&](const Ref<DisplayObject>& object) { return !isMetFromAllSides(point, *object); });
    return found;
}

}  // namespace ruxi::physic_helper
