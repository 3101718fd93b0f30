#pragma once

#include <functional>
#include <vector>

#include "engine/display/group.h"
#include "lib/scenes/context.h"

// Helpers for display objects beyond `engine/display/helpers.h`.
namespace ruxi::spare {

// Visits a whole tree, each object after all below it.
void allChildren(DisplayObject& object, const std::function<void(DisplayObject&)>& visit);
// Makes the sorted order the drawing order, back to front.
void sortChildren(Group& group,
                  const std::function<bool(const DisplayObject&, const DisplayObject&)>& isBehind);

// The sum of the places of an object and its ancestors below the stage; scale and rotation do not count.
Vec2 getOffsetFromParent(const DisplayObject& object);
// By how much another object is turned and scaled more than this one, as both stand on the screen. For
// the deltas, give the other one's group.
double getLocalRotation(const DisplayObject& object, const DisplayObject& other);
Vec2 getLocalScale(const DisplayObject& object, const DisplayObject& other);
// What a rotation or scale on the screen is in the frame of an object.
double worldRotationToLocalRotation(const DisplayObject& object, double rotation);
Vec2 worldScaleToLocalScale(const DisplayObject& object, Vec2 scale);
// Where a point of the screen lies, seen from the middle of an object and in its scale.
Vec2 getRelativePos(const DisplayObject& object, Vec2 point);
// Whether a point of the screen is at most half an object's width away from its place.
bool checkPointInCircle(Vec2 point, const DisplayObject& object);

// Moves, scales and turns an object by the numbers of another one, or by those that the other one has on the
// screen.
void setPositionAndDirection(DisplayObject& object, const DisplayObject& other, bool asOnScreen = false);
// Scales an object about a point given as shares of its box on the screen.
void anchorScale(DisplayObject& object, Vec2 factors, Vec2 anchor);

// Returns whether `build` came to its end. If it throws, what it has put on the stage is removed.
bool trycallDisplayFunction(const std::function<void()>& build);

// Makes the objects one after another, 100 ms apart, and fades each in. Ends with the context.
using ObjectMaker = std::function<Ref<DisplayObject>()>;
void delayLoad(Context& context, std::vector<ObjectMaker> makers, std::size_t first = 0);

}  // namespace ruxi::spare
