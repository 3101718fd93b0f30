/*
 * Builds the physics body of a role. The shapes come from the given boxes, else from traced parts,
 * else from the whole object, and each becomes a fixture of one shared material. takeOver() has to
 * come first: the material is read from the fields it copies, and the replaced object is
 * dereferenced for its gravity scale.
 */
#include "levels/runtime/role_body.h"

#include "strokes/shapes/poly.h"

namespace ruxi::levels {

namespace {

constexpr double tracingStep = 32;

physics::Fixture materialOf(const Role& role, bool isSolid) {
    const std::optional<PhysicProperties>& properties = role.physicProperties;
    if (!properties || !properties->objectType || properties->body.fixtures.empty())
        return {.isSensor = !isSolid};
    physics::Fixture material = properties->body.fixtures.front();
    // Only the material is wanted; addRoleBody() puts in the real shape.
    material.shape = physics::ObjectShape{};
    // The new body gets no flag of its own for this, so a sensor body passes it on to the fixture.
    material.isSensor |= properties->body.isSensor;
    return material;
}

// A body knows nothing of its object's scale, and a role may be mirrored.
Vec2 toBody(const Role& role, Vec2 point) {
    return {point.x * role.xScale, point.y * role.yScale};
}

std::vector<physics::FixtureShape> boxShapes(const Role& role, const std::vector<physics::BoxShape>& boxes) {
    const auto mapped = [&](Vec2 point) {
        return toBody(role, role.contentToLocal(role.spine->localToContent(point)));
    };
    std::vector<physics::FixtureShape> shapes;
    for (const physics::BoxShape& box : boxes) {
        // A mirrored role turns a half width of 20 into -20, and abs() below makes it a size
        // again.
        const Vec2 half = mapped({box.halfWidth, box.halfHeight});
        shapes.push_back(physics::BoxShape{std::abs(half.x), std::abs(half.y), mapped(box.centre)});
    }
    return shapes;
}

std::vector<physics::FixtureShape> tracedShapes(Role& role) {
    std::vector<physics::FixtureShape> shapes;
    for (const Ref<DisplayObject>& part : role.spine->getSpineGroup()->children()) {
        if (!part->name.starts_with("body") && !part->name.starts_with("head")) continue;
        const Poly outline =
            Poly::createByImage(role.spine->getSkinRootPath() + part->name + ".png", tracingStep, part);
        for (const auto& [a, b, c] : outline.toTriangles(role))
            shapes.push_back(physics::PolygonShape{{toBody(role, a), toBody(role, b), toBody(role, c)}});
        // This is a running total, not the part's own count: 4 triangles for a body and 3 for a
        // head are stored as 4 and 7, so the fifth fixture belongs to the head.
        role.fixturesMap.push_back({part, static_cast<int>(shapes.size())});
    }
    return shapes;
}

}  // namespace

void addRoleBody(Role& role, const RoleBodyOptions& options) {
    std::vector<physics::FixtureShape> shapes = boxShapes(role, options.boxes);
    if (shapes.empty() && options.isTraced) shapes = tracedShapes(role);
    // Also reached when tracing was asked for but found no matching part.
    if (shapes.empty()) shapes = {physics::ObjectShape{}};

    physics::BodyOptions body{
        .type = options.type,
        .fixtures = std::vector(shapes.size(), materialOf(role, !options.boxes.empty()))};
    // Each shape keeps its index, on which the totals in fixturesMap depend.
    for (std::size_t i = 0; i < shapes.size(); ++i) body.fixtures[i].shape = std::move(shapes[i]);
    if (const Ref<physics::Body> original = physics::bodyOf(*role.replacedObject()))
        body.gravityScale = original->gravityScale();
    physics::addBody(role, body);
}

}  // namespace ruxi::levels
