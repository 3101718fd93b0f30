/*
 * Draws the fixtures and joints of the running simulation as coloured lines. draw() walks the
 * bodies and then the joints, lineOf() turns each shape or joint into a chain of points in metres,
 * and stroke() carries these through a frame and paints them as thin boxes. The frame does all the
 * conversion, from metres to this object's own units.
 */
#include "engine/physics/outlines.h"

#include "engine/display/group.h"
#include "engine/draw/painter.h"
#include "engine/physics/inner/simulation.h"

namespace ruxi::physics {

namespace {

using detail::BodyState;

constexpr double lineWidth = 4;
constexpr int circleSegments = 24;
constexpr Colour green{0.1, 0.6, 0.2}, blue{0.2, 0.3, 0.9}, red{0.9, 0.1, 0.3}, grey{0.45, 0.45, 0.45},
    orange{1, 0.55, 0}, teal{0, 0.6, 0.7};

Colour colourOf(const BodyState& state, const b2Fixture& fixture) {
    // Comes first, so that a sensor is orange whatever the type of its body. Only bodies that are
    // neither fixed nor kinematic show whether they sleep.
    if (fixture.IsSensor()) return orange;
    if (state.type == BodyType::fixed) return green;
    if (state.type == BodyType::kinematic) return blue;
    return state.body->IsAwake() ? red : grey;
}

// One line through the shape, in the body's own frame. A circle shows a spoke.
std::vector<b2Vec2> lineOf(const b2Shape& shape) {
    if (shape.GetType() == b2Shape::e_edge) {
        const auto& edge = static_cast<const b2EdgeShape&>(shape);
        return {edge.m_vertex1, edge.m_vertex2};
    }
    if (shape.GetType() == b2Shape::e_polygon) {
        const auto& polygon = static_cast<const b2PolygonShape&>(shape);
        std::vector<b2Vec2> line(polygon.m_vertices, polygon.m_vertices + polygon.m_count);
        // Repeats the first corner to close the outline.
        line.push_back(polygon.m_vertices[0]);
        return line;
    }
    // The cast is unchecked: only circles may get this far.
    const auto& circle = static_cast<const b2CircleShape&>(shape);
    std::vector<b2Vec2> line{circle.m_p};
    // The line starts at the centre, so its first piece is the spoke. Then come 25 points, 15
    // degrees apart, the last on top of the first to close the circle.
    for (int i = 0; i <= circleSegments; ++i)
        line.push_back(circle.m_p + circle.m_radius * b2Rot(2 * b2_pi * i / circleSegments).GetXAxis());
    return line;
}

// Unlike the line of a shape, this one is in world metres, so its frame must not include the place
// of a body.
std::vector<b2Vec2> lineOf(b2Joint& joint) {
    if (joint.GetType() == e_mouseJoint) return {joint.GetAnchorA(), joint.GetAnchorB()};
    if (joint.GetType() == e_pulleyJoint) {
        const auto& pulley = static_cast<const b2PulleyJoint&>(joint);
        return {joint.GetAnchorA(), pulley.GetGroundAnchorA(), pulley.GetGroundAnchorB(), joint.GetAnchorB()};
    }
    return {joint.GetBodyA()->GetPosition(), joint.GetAnchorA(), joint.GetAnchorB(),
            joint.GetBodyB()->GetPosition()};
}

void stroke(Painter& painter, const std::vector<b2Vec2>& line, const Transform& frame, const Colour& colour) {
    std::vector<PaintPoint> corners;
    std::vector<std::uint32_t> indices;
    for (std::size_t i = 1; i < line.size(); ++i) {
        // Points are transformed before the line gets its width, so the scale of the frame doesn't
        // make it thicker.
        const Vec2 from = frame.apply(Vec2{line[i - 1].x, line[i - 1].y}),
                   to = frame.apply(Vec2{line[i].x, line[i].y});
        // A piece without length has no direction, and the next line would divide by zero.
        if (from == to) continue;
        // Half the width, at right angles to the piece: from {0, 0} to {10, 0} it is {0, 10} * 0.2
        // = {0, 2}, which makes a box 4 wide.
        const Vec2 side = Vec2{from.y - to.y, to.x - from.x} * (lineWidth / 2 / distance(from, to));
        // Must run before the corners are added, while their count is still the index of the first
        // new one. The second box gets 4, 5, 6 and 4, 6, 7.
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(corners.size() + corner);
        for (const Vec2 corner : {from + side, to + side, to - side, from - side})
            corners.push_back({static_cast<float>(corner.x), static_cast<float>(corner.y)});
    }
    if (!indices.empty()) painter.triangles(Fill(), colour, corners, indices);
}

}  // namespace

void Outlines::draw(Painter& painter) {
    detail::Simulation* simulation = detail::simulation();
    if (!simulation) return;
    const double units = simulation->scale.unitsPerMetre;
    // Undoes this object's own transform, so the outlines stay on the bodies wherever it is
    // placed.
    const Transform fromContent = contentTransform().inverse();
    // From metres in the frame of a body to the own frame.
    const auto frameOf = [&](const BodyState& state) {
        // Bodies are placed in the frame of their object's parent; without a parent that is taken
        // to be the content's frame.
        const Group* group = state.object->parent();
        return fromContent * (group ? group->contentTransform() : Transform{}) *
               Transform{units, 0, 0, units};
    };
    simulation->forEachBody([&](const BodyState& state) {
        const b2Vec2 position = state.body->GetPosition();
        // Read from right to left: a point of the shape is turned and moved to the body's place,
        // still in metres, and only then scaled to units.
        const Transform frame =
            frameOf(state) * Transform::place(position.x, position.y, degrees(state.body->GetAngle()), 1, 1);
        for (const b2Fixture* fixture = state.body->GetFixtureList(); fixture; fixture = fixture->GetNext())
            stroke(painter, lineOf(*fixture->GetShape()), frame, colourOf(state, *fixture));
    });
    for (const Ref<Joint>& joint : simulation->joints)
        if (const detail::JointState& state = *joint->state(); state.joint)
            stroke(painter, lineOf(*state.joint), frameOf(*state.b), teal);
}

}  // namespace ruxi::physics
