#pragma once

#include "levels/runtime/action.h"

// What the actions on bodies, joints and motions share.
namespace ruxi::levels {

inline Vec2 placeOf(const Ref<DisplayObject>& object) {
    return {object->x, object->y};
}
// Of the object that the action's `anchor` names, else of `fallback`.
Vec2 anchorOf(const Action& action, const Ref<DisplayObject>& fallback);

// These throw: for an object without a body, and for another name than "static", "kinematic" or "dynamic".
Ref<physics::Body> requireBody(const Ref<DisplayObject>& object);
physics::BodyType bodyTypeNamed(const std::string& name);
// Nothing happens to an object without a body.
void setBodyType(const DisplayObject& object, physics::BodyType type);

// The body of the vehicle that drives in an object's place, or of the object that `ext_npc` names. Empty
// when there is no such vehicle.
Ref<DisplayObject> getNpcCarBodyByTarget(const LevelContext& ctx, const Ref<DisplayObject>& object);
Ref<DisplayObject> getNpcCarBodyByExtension(const LevelContext& ctx, const Action& action);

}  // namespace ruxi::levels
