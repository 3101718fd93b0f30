/*
 * Turns the fixtures of a body's options into Box2D fixtures and adds up their mass itself.
 * addFixtures() hands them one by one to a FixtureMaker, whose make() overloads lead from object
 * to box to polygon to convex pieces, or from chain to single edges. Each piece ends in attach(),
 * which creates it and adds its share to the sums that massData() reads at the end. The library is
 * given a density of zero, so the body gets its real mass only when the caller sets the returned
 * data.
 */
#include "engine/physics/inner/shapes.h"

#include <algorithm>
#include <span>

#include "engine/geometry/polygon.h"

namespace ruxi::physics::detail {

namespace {

constexpr double mostFriction = 5, mostBounce = 1.5, mostDensity = 1e6;
constexpr double leastArea = 1e-5;  // m²
constexpr double leastMass = 1e-6;  // kg

b2Vec2 narrowed(Vec2 point) {
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

// Whether a convex figure has an area that single precision can still see.
bool hasArea(std::span<const Vec2> corners) {
    // Adds the triangles that corner 0 forms with each edge. The sum is signed, so corners in the
    // wrong winding count as no area. The limit grows with the size: a figure that reaches 10 m
    // needs more than 0.00011 m².
    double area = 0, reach = 0;
    for (std::size_t i = 1; i < corners.size(); ++i) {
        area += cross(corners[i - 1] - corners[0], corners[i] - corners[0]) / 2;
        reach = std::max(reach, distance(corners[0], corners[i]));
    }
    return area > leastArea + 1e-6 * reach * reach;
}

// Without the points that the library could not tell from the one before.
std::vector<Vec2> distinct(const std::vector<Vec2>& points, bool isClosed) {
    std::vector<Vec2> kept;
    for (const Vec2 point : points)
        if (kept.empty() || distance(kept.back(), point) > b2_linearSlop) kept.push_back(point);
    // In a closed outline the last point also has the first as its neighbour.
    while (isClosed && kept.size() > 1 && distance(kept.back(), kept.front()) <= b2_linearSlop)
        kept.pop_back();
    return kept;
}

// Turns the shapes of one body into the library's.
class FixtureMaker {
  public:
    FixtureMaker(BodyState& state, Scale scale) : state_(state), scale_(scale) {}

    void add(const Fixture& fixture, int number, bool isSensor) {
        // The pieces made from one fixture share its number, so a report about any of them leads
        // back to that fixture.
        definition_.userData.pointer = number;
        definition_.friction = bounded(fixture.friction, 0, mostFriction);
        definition_.restitution = bounded(fixture.bounce, 0, mostBounce);
        definition_.isSensor = isSensor;
        definition_.filter.categoryBits = fixture.filter.category;
        definition_.filter.maskBits = fixture.filter.mask;
        definition_.filter.groupIndex = fixture.filter.group;
        density_ = bounded(fixture.density, 0, mostDensity);
        // The count shows whether make() has attached anything, whatever the reason for which it
        // gave up.
        const int before = made_;
        std::visit([this](const auto& shape) { make(shape); }, fixture.shape);
        if (made_ == before)
            logLine("physics: fixture " + std::to_string(number) + " of " + state_.object->idText() +
                    " has no usable shape and is skipped");
    }

    b2MassData massData() const {
        // Chains have no mass, and neither has a density of 0. Such a body gets 1 kg, and with an
        // inertia of 0 the library lets no torque turn it.
        if (mass_ < leastMass) return {1, {0, 0}, 0};
        // The mean weighted by mass: 1 kg at x = 0 and 3 kg at x = 4 give 12 / 4 = 3.
        const Vec2 centre = moment_ * (1 / mass_);
        // The library subtracts this share again, and something must be left.
        const double ofOffset = mass_ * dot(centre, centre);
        // With 2 kg at 3 m from the origin the share is 18, so the inertia is at least 18.0018.
        const double inertia = std::max(inertia_, ofOffset * 1.0001);
        return {static_cast<float>(mass_), narrowed(centre), static_cast<float>(inertia)};
    }

  private:
    void make(ObjectShape) {
        const DisplayObject& object = *state_.object;
        // A negative scale gives negative halves, which only mirror the corners; the polygon code
        // puts the winding right.
        make(BoxShape{object.width() * object.xScale / 2, object.height() * object.yScale / 2});
    }

    void make(const BoxShape& box) {
        const Transform place = Transform::place(box.centre.x, box.centre.y, box.angle, 1, 1);
        const double x = box.halfWidth, y = box.halfHeight;
        make(PolygonShape{{place.apply(Vec2{-x, -y}), place.apply(Vec2{x, -y}), place.apply(Vec2{x, y}),
                           place.apply(Vec2{-x, y})}});
    }

    void make(const CircleShape& circle) {
        if (!isSane(circle.centre) || !isSane({circle.radius, 0})) return;
        b2CircleShape shape;
        shape.m_radius = scale_.metres(std::abs(circle.radius));
        shape.m_p = scale_.metres(circle.centre);
        // A radius of 1 mm covers about 0.000003 m² and is skipped, one of 2 mm covers about
        // 0.0000126 m² and is kept.
        if (pi * shape.m_radius * shape.m_radius > leastArea) attach(shape);
    }

    void make(const PolygonShape& polygon) {
        // Converted first, because the tests for distinct points and for area are in metres.
        const std::vector<Vec2> points = inMetres(polygon.points);
        if (points.size() < 3) return;
        const std::vector<Vec2> whole = convexHull(points);
        std::vector<Vec2> hull = distinct(whole, true);
        if (hull.size() < 3) return;
        // hasArea() and the normals in attachConvex() need a positive winding.
        if (cross(hull[1] - hull[0], hull[2] - hull[1]) < 0) std::ranges::reverse(hull);
        // A fan of pieces about the first corner, each with as many corners as the library takes.
        constexpr std::size_t onRim = b2_maxPolygonVertices - 1;
        // Neighbouring pieces share a corner, so no gap is left. With a limit of 8 corners, a hull
        // of 10 gives corners 1 to 7 with 0, then 7 to 9 with 0.
        for (std::size_t first = 1; first + 1 < hull.size(); first += onRim - 1) {
            std::vector<Vec2> piece(hull.begin() + first,
                                    hull.begin() + std::min(first + onRim, hull.size()));
            piece.push_back(hull[0]);
            if (hasArea(piece)) attachConvex(piece);
        }
    }

    void make(const ChainShape& chain) {
        const std::vector<Vec2> points = distinct(inMetres(chain.points), chain.isClosed);
        const int count = static_cast<int>(points.size());
        if (count < 2) return;
        // A closed chain with only two distinct points is a single edge, not a loop there and
        // back.
        const bool isLoop = chain.isClosed && count > 2;
        // An open chain goes straight on beyond its ends.
        const auto at = [&](int i) {
            // Adding the count keeps the index from going negative: of 4 points, -1 becomes 3, and
            // 5 becomes 1.
            if (isLoop) return narrowed(points[(i + count) % count]);
            // With points at x = 0 and x = 2 the one before the start lies at -2.
            if (i < 0) return narrowed(points[0] * 2 - points[1]);
            return narrowed(i < count ? points[i] : points[count - 1] * 2 - points[count - 2]);
        };
        for (int i = 0; i < (isLoop ? count : count - 1); ++i) {
            b2EdgeShape edge;
            // The outer two points let the library smooth the joints between edges. An edge faces
            // (y, -x) of its direction: one running right, (1, 0), faces (0, -1), which is up, as
            // y grows downwards.
            if (chain.isGround)
                edge.SetOneSided(at(i - 1), at(i), at(i + 1), at(i + 2));
            else
                edge.SetTwoSided(at(i), at(i + 1));
            attach(edge);
        }
    }

    // The points as the library will see them; none when one is out of bounds.
    std::vector<Vec2> inMetres(std::vector<Vec2> points) const {
        // One bad point empties the list, so the whole shape is skipped rather than built from the
        // rest.
        if (!std::ranges::all_of(points, isSane)) return {};
        for (Vec2& point : points) point = {scale_.metres(point.x), scale_.metres(point.y)};
        return points;
    }

    // Filled in by hand, since the library's own hull aborts on slivers.
    void attachConvex(const std::vector<Vec2>& corners) {
        b2PolygonShape shape;
        shape.m_count = static_cast<int>(corners.size());
        Vec2 sum;
        for (int i = 0; i < shape.m_count; ++i) {
            const Vec2 edge = corners[(i + 1) % shape.m_count] - corners[i];
            shape.m_vertices[i] = narrowed(corners[i]);
            // Points outwards for a positive winding: the edge (2, 0) gives (0, -1).
            shape.m_normals[i] = narrowed(Vec2{edge.y, -edge.x} * (1 / edge.length()));
            sum = sum + corners[i];
        }
        shape.m_centroid = narrowed(sum * (1.0 / shape.m_count));
        attach(shape);
    }

    void attach(const b2Shape& shape) {
        // The definition only borrows the shape, and CreateFixture makes its own copy, so the
        // caller's local may end afterwards.
        definition_.shape = &shape;
        state_.body->CreateFixture(&definition_);
        ++made_;
        b2MassData part;
        // The real density enters here. Sensors add mass like solid pieces.
        shape.ComputeMass(&part, density_);
        mass_ += part.mass;
        moment_ = moment_ + Vec2{part.center.x, part.center.y} * part.mass;
        inertia_ += part.I;
    }

    BodyState& state_;
    Scale scale_;
    b2FixtureDef definition_;  // its density stays 0
    float density_ = 0;
    int made_ = 0;
    // Sums over the pieces. The inertia is about the body's origin, not the centre of mass, which
    // is why the parts can simply be added.
    double mass_ = 0, inertia_ = 0;
    Vec2 moment_;
};

}  // namespace

// Numbers follow the order of the options from 0, and the sensor flag of the body overrules that
// of a solid fixture.
b2MassData addFixtures(BodyState& state, const BodyOptions& options, Scale scale) {
    FixtureMaker maker(state, scale);
    int number = 0;
    for (const Fixture& fixture : options.fixtures)
        maker.add(fixture, number++, options.isSensor || fixture.isSensor);
    return maker.massData();
}

}  // namespace ruxi::physics::detail
