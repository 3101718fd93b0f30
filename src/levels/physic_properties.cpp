/*
 * Puts a body on a display object from the shapes in its level data. The shorter
 * createPhysicObject() scales copies of the fixtures and widens or narrows nothing but a full
 * mask, then hands over to the longer one, which drops flat triangles and adds the body. Callers
 * with fixtures of their own enter at the second step, so theirs are neither scaled nor given
 * another mask.
 */
#include "levels/physic_properties.h"

#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

constexpr std::uint16_t spriteCategories = 0x800F;

void scaleShape(physics::FixtureShape& shape, Vec2 scale) {
    const auto scaled = [&](Vec2 point) { return Vec2{point.x * scale.x, point.y * scale.y}; };
    if (auto* polygon = std::get_if<physics::PolygonShape>(&shape))
        for (Vec2& point : polygon->points) point = scaled(point);
    // A mirrored object has a negative scale: half sizes must stay positive, while the centre has
    // to change sides. With an x scale of -2, a half width of 10 centred at 5 becomes 20 centred
    // at -10.
    if (auto* box = std::get_if<physics::BoxShape>(&shape))
        *box = {box->halfWidth * std::abs(scale.x), box->halfHeight * std::abs(scale.y), scaled(box->centre)};
    // A circle cannot become an ellipse, so the y scale is ignored.
    if (auto* circle = std::get_if<physics::CircleShape>(&shape)) circle->radius *= std::abs(scale.x);
}

bool isFlatTriangle(const physics::Fixture& fixture) {
    const auto* polygon = std::get_if<physics::PolygonShape>(&fixture.shape);
    if (!polygon || polygon->points.size() != 3) return false;
    const std::vector<Vec2>& corners = polygon->points;
    // The cross product is twice the area, so triangles under half a square unit count as flat.
    return std::abs(cross(corners[1] - corners[0], corners[2] - corners[0])) < 1;
}

}  // namespace

std::vector<physics::Fixture> scaledFixtures(const DisplayObject& object,
                                             const PhysicProperties& properties) {
    std::vector<physics::Fixture> fixtures = properties.body.fixtures;
    for (physics::Fixture& fixture : fixtures) scaleShape(fixture.shape, {object.xScale, object.yScale});
    return fixtures;
}

Ref<physics::Body> createPhysicObject(DisplayObject& object, const PhysicProperties& properties) {
    std::vector<physics::Fixture> fixtures = scaledFixtures(object, properties);
    for (physics::Fixture& fixture : fixtures)
        if (fixture.filter.mask == allCategories) fixture.filter.mask = spriteCategories;
    return createPhysicObject(object, properties, std::move(fixtures));
}

Ref<physics::Body> createPhysicObject(DisplayObject& object, const PhysicProperties& properties,
                                      std::vector<physics::Fixture> fixtures) {
    if (!properties.objectType) return {};
    // Tested after scaling, since a small scale can flatten a sound triangle.
    if (std::erase_if(fixtures, isFlatTriangle) > 0) Log.debug("shape is zero");
    physics::BodyOptions options = properties.body;
    options.type = *properties.objectType;
    options.fixtures = std::move(fixtures);
    return physics::addBody(object, options);
}

}  // namespace ruxi::levels
