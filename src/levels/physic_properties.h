#pragma once

#include <optional>

#include "engine/physics/body.h"

namespace ruxi::levels {

inline constexpr std::uint16_t allCategories = 0xFFFF;

// What the body of a track is made of.
enum class FixtureType { box, circle, polygon, edge, track };

// A body as level data describes it. Its shapes are in the object's own, unscaled units.
struct PhysicProperties {
    std::optional<physics::BodyType> objectType;  // none: the object gets no body
    FixtureType fixtureType = FixtureType::edge;
    physics::BodyOptions body{.fixtures = {}};  // its `type` is not read
};

// The fixtures with their shapes at the object's present scale.
std::vector<physics::Fixture> scaledFixtures(const DisplayObject& object, const PhysicProperties& properties);

// Gives any object the body of a sprite: the shapes follow its present scale, and
// a mask of all categories stands for the first four and the last. Empty without
// an object type.
Ref<physics::Body> createPhysicObject(DisplayObject& object, const PhysicProperties& properties);
// The same with fixtures of the caller's, taken as they are. Triangles without area are left out.
Ref<physics::Body> createPhysicObject(DisplayObject& object, const PhysicProperties& properties,
                                      std::vector<physics::Fixture> fixtures);

}  // namespace ruxi::levels
