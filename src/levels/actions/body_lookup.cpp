/*
 * Finds places, bodies and the vehicles that drive for objects, and names or sets body types, on
 * behalf of other actions. The functions differ in how they treat absence: requireBody and
 * bodyTypeNamed throw, setBodyType does nothing, and a vehicle that isn't there gives null.
 */
#include "levels/actions/body_lookup.h"

#include "levels/runtime/helper.h"

namespace ruxi::levels {

Vec2 anchorOf(const Action& action, const Ref<DisplayObject>& fallback) {
    const std::string name = action.text("anchor");
    return placeOf(name.empty() ? fallback : action.require(name));
}

Ref<physics::Body> requireBody(const Ref<DisplayObject>& object) {
    if (const Ref<physics::Body> body = physics::bodyOf(*object)) return body;
    throw ProgramError(uniqueNameOf(object) + " has no body in " + levelNameOf(object));
}

physics::BodyType bodyTypeNamed(const std::string& name) {
    if (name == "static") return physics::BodyType::fixed;
    if (name == "kinematic") return physics::BodyType::kinematic;
    if (name == "dynamic") return physics::BodyType::dynamic;
    throw ProgramError("there is no body type " + name);
}

void setBodyType(const DisplayObject& object, physics::BodyType type) {
    if (const Ref<physics::Body> body = physics::bodyOf(object)) body->setType(type);
}

Ref<DisplayObject> getNpcCarBodyByTarget(const LevelContext& ctx, const Ref<DisplayObject>& object) {
    // The record is sought under the object's id in the npcs of the given context; a missing
    // record or car ends in null.
    const Ref<VehicleRecord> record = ctx.npcs.find<VehicleRecord>(object->idText());
    const Ref<Vehicle> vehicle = record ? record->getCar() : nullptr;
    return vehicle ? vehicle->getBody() : nullptr;
}

Ref<DisplayObject> getNpcCarBodyByExtension(const LevelContext& ctx, const Action& action) {
    // An empty ext_npc gives null before require is called.
    const std::string name = action.extension["ext_npc"].toText();
    return name.empty() ? nullptr : getNpcCarBodyByTarget(ctx, action.require(name));
}

}  // namespace ruxi::levels
