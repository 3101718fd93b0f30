#pragma once

#include "engine/display/group.h"

namespace ruxi {

inline void putAt(DisplayObject& object, Vec2 place) {
    object.x = place.x;
    object.y = place.y;
}

// Inserts an object on top of another group so that it stays where it is on
// screen, as large and as turned as it was. Where the frames between make it
// slanted, its world scale and world rotation stay.
void changeParent(const Ref<DisplayObject>& object, Group& group);

// Moves a group's origin onto the centre of its contents; what is seen stays.
void resetGroupCenter(Group& group);
// Moves a group's contents so that their centre lies on its origin.
void centeringDisplayGroup(Group& group);

// Drops every listener of an object and all below it, except removal hooks.
void removeAllEvent(DisplayObject& object);
// Cancels the touches held by an object and all below it, children first.
void cancelHeldTouches(DisplayObject& object);
// The same, and a listener that holds no touch gets a "cancelled" without an id.
void cancelAllTouchEvent(DisplayObject& object);

}  // namespace ruxi
