#pragma once

#include "engine/display/group.h"

namespace ruxi {

// Rows and columns behave alike: code written for one axis serves both.
enum class Direction { horizontal, vertical };

inline double& along(Vec2& point, Direction direction) {
    return direction == Direction::horizontal ? point.x : point.y;
}
inline double along(const Vec2& point, Direction direction) {
    return direction == Direction::horizontal ? point.x : point.y;
}
inline double& placeAlong(DisplayObject& object, Direction direction) {
    return direction == Direction::horizontal ? object.x : object.y;
}

// The part of an axis that something covers.
struct Span {
    double low = 0, high = 0;
    double length() const { return high - low; }
    double centre() const { return (low + high) / 2; }
};
inline Span along(const Bounds& box, Direction direction) {
    return direction == Direction::horizontal ? Span{box.xMin, box.xMax} : Span{box.yMin, box.yMax};
}

// Converts a distance on the screen into the frame of the object's parent.
inline Vec2 wayInParent(const DisplayObject& object, Vec2 way) {
    if (!object.parent()) return way;
    const Transform inverse = object.parent()->contentTransform().inverse();
    return inverse.apply(way) - inverse.apply(Vec2{});
}
// The object's bounds in the frame that it is moved in.
inline Bounds boundsInParent(const DisplayObject& object) {
    return object.boundsThrough(object.transform()).value_or(Bounds{object.x, object.y, object.x, object.y});
}

}  // namespace ruxi
