/*
 * Turns the rigid bodies near a liquid into solids for its solver and carries the solver's result
 * back. `lend` fills `solids_` and `loans_` side by side, so an index means the same body in both.
 * `takeBack` then reads the solids and records in the loans what the liquid did. The loans outlive
 * the tick: the next `lend` estimates accelerations from them, and `holdFloaters` and `release` go
 * by their wet flags. The pose functions are a separate path that compares a remembered snapshot
 * with the present one.
 */
#include "engine/physics/inner/wet_bodies.h"

#include <box2d/b2_distance.h>

namespace ruxi::physics::detail {

namespace {

// `convexOf` writes the corners of a polygon into an array of `mostCorners`, so a smaller limit
// there would let it write past the end.
static_assert(b2_maxPolygonVertices <= liquid::Convex::mostCorners);

// Less than this does not wake a liquid.
constexpr double leastMove = 1, leastTurn = 0.01;  // units, radians

// Calls `visit` for each fixture in the area that stops things.
template <class Visit>
void forEachSolidFixture(Simulation& simulation, const Bounds& area, Visit visit) {
    struct Query : b2QueryCallback {
        explicit Query(Visit& visit) : visit(visit) {}
        bool ReportFixture(b2Fixture* fixture) override {
            // The library's tree holds enlarged boxes, so a query also reports near misses. The
            // fixture's own box is tested again to drop them.
            if (!fixture->IsSensor() && b2TestOverlap(fixture->GetAABB(0), box)) visit(*fixture);
            // False would end the query at the first fixture.
            return true;
        }
        Visit& visit;
        b2AABB box;
    } query(visit);
    query.box = {simulation.scale.metres(Vec2{area.xMin, area.yMin}),
                 simulation.scale.metres(Vec2{area.xMax, area.yMax})};
    simulation.world.QueryAABB(&query, query.box);
}

liquid::Convex convexOf(const b2Fixture& fixture, Scale scale) {
    b2DistanceProxy shape;  // any shape as corners and a radius
    shape.Set(fixture.GetShape(), 0);
    Vec2 corners[liquid::Convex::mostCorners];
    for (int i = 0; i < shape.m_count; ++i)
        corners[i] = scale.units(b2Mul(fixture.GetBody()->GetTransform(), shape.m_vertices[i]));
    // Only a single corner, which is a circle, keeps its radius. The thin skin that the library
    // puts around polygons is left out.
    return {corners, shape.m_count, shape.m_count == 1 ? scale.units(shape.m_radius) : 0};
}

liquid::Solid solidOf(const b2Body& body, Scale scale, double dropMass) {
    liquid::Solid solid{.centre = scale.units(body.GetWorldCenter()),
                        .velocity = scale.units(body.GetLinearVelocity()),
                        .spin = body.GetAngularVelocity()};
    // A fixed or kinematic body hands over its motion only; the mass fields keep their defaults.
    if (body.GetType() != b2_dynamicBody) return solid;
    solid.isNarrow = body.GetJointList() != nullptr;
    // Masses are counted in drops: with drops of 0.01 kg, a body of 2 kg weighs 200 of them and
    // gets 0.005.
    solid.inverseMass = dropMass / body.GetMass();
    // The library gives the inertia about the body's origin, but the solid turns about its centre
    // of mass. For 2 kg with the centre 0.5 m away, 0.8 becomes 0.8 - 2 * 0.25 = 0.3.
    const double inertia = body.GetInertia() - body.GetMass() * body.GetLocalCenter().LengthSquared();
    if (inertia > 0 && !body.IsFixedRotation())
        solid.inverseInertia = dropMass / (inertia * scale.unitsPerMetre * scale.unitsPerMetre);
    return solid;
}

}  // namespace

std::span<liquid::Solid> WetBodies::lend(Simulation& simulation, const Bounds& area, double dropMass) {
    const Scale scale = simulation.scale;
    const std::vector<Loan> earlier = std::exchange(loans_, {});
    solids_.clear();
    const auto add = [&](const b2Body& body, Body* handle) {
        liquid::Solid& solid = solids_.emplace_back(solidOf(body, scale, dropMass));
        loans_.push_back({handle, solid.velocity});
        if (body.GetType() != b2_dynamicBody) return;
        // The world is expected to do to the body what it did in the last tick: pull it down if it floats,
        // undo the liquid's push if it stands on the ground. A knock is not repeated.
        const Vec2 gravity = scale.units(simulation.world.GetGravity()) * body.GetGravityScale();
        const auto last = std::ranges::find(earlier, loans_.back().body, &Loan::body);
        // A body that was not lent last time has no velocity to compare with, so gravity is the
        // guess.
        solid.acceleration =
            last == earlier.end() ? gravity : (solid.velocity - last->velocity) * (1 / tickSeconds);
        // Caps the guess at the strength of gravity and keeps its direction. Without gravity it
        // becomes zero, and a guess of zero never gets to the division.
        if (const double size = solid.acceleration.length(); size > gravity.length())
            solid.acceleration = solid.acceleration * (gravity.length() / size);
    };
    forEachSolidFixture(simulation, area, [&](b2Fixture& fixture) {
        Body* handle = stateOf(fixture).handle;
        const auto isIt = [handle](const Loan& loan) { return loan.body.get() == handle; };
        const std::size_t index = std::ranges::find_if(loans_, isIt) - loans_.begin();
        // A body with several fixtures comes by several times but gets one solid. When it is new,
        // the index is the old size, which is where `add` then puts it.
        if (index == loans_.size()) add(*fixture.GetBody(), handle);
        solids_[index].shapes.push_back(convexOf(fixture, scale));
    });
    return solids_;
}

void WetBodies::takeBack(Scale scale) {
    for (std::size_t i = 0; i < solids_.size(); ++i) {
        const liquid::Solid& solid = solids_[i];
        Loan& loan = loans_[i];
        loan.isWet = solid.isWet;
        // The world's own step is expected to bring this acceleration itself, so one tick of it is
        // taken out. With 400 units/s² and a tick of 0.01 s, a velocity of 7 goes back as 3.
        const Vec2 pushed = solid.velocity - solid.acceleration * tickSeconds;
        // Setting a velocity wakes a body, so one that the liquid has not pushed is left alone and
        // can stay asleep.
        if (solid.inverseMass == 0 || distance(pushed, loan.velocity) < 1e-6) continue;
        loan.velocity = pushed;
        b2Body& body = *loan.body->state()->body;
        body.SetLinearVelocity(scale.metres(pushed));
        body.SetAngularVelocity(bounded(solid.spin, farthest));
    }
}

void WetBodies::holdFloaters() {
    for (const Loan& loan : loans_) {
        const BodyState* state = loan.body->state();
        // Sleep also clears the velocity in the library. Bodies with joints are left as they are,
        // and a body that has gone since `takeBack` has no state.
        if (loan.isWet && state && state->type == BodyType::dynamic && state->joints.empty())
            state->body->SetAwake(false);
    }
}

void WetBodies::release() {
    // Emptying the loans first means that a second call wakes nothing, and that the next `lend`
    // starts again from plain gravity.
    for (const Loan& loan : std::exchange(loans_, {}))
        if (loan.isWet) loan.body->wake();
}

std::vector<WetBodies::BodyPose> WetBodies::posesIn(Simulation& simulation, const Bounds& area) {
    std::vector<BodyPose> poses;
    forEachSolidFixture(simulation, area, [&](const b2Fixture& fixture) {
        const b2Body* body = fixture.GetBody();
        if (poses.empty() || poses.back().body != body)
            poses.push_back({body, simulation.scale.units(body->GetPosition()), body->GetAngle()});
    });
    // Repeats that do not follow each other are still in the list. Sorting by address brings them
    // together for `unique`, and makes the order independent of the query, so that two lists can
    // be compared pair by pair.
    std::ranges::sort(poses, {}, &BodyPose::body);
    poses.erase(std::ranges::unique(poses, {}, &BodyPose::body).begin(), poses.end());
    return poses;
}

bool WetBodies::havePosesChanged(Simulation& simulation, const Bounds& area) const {
    // Lists of different length are unequal at once. Movement counts from the remembered poses and
    // not from the last call, so a slow drift adds up: at 0.3 units a tick, the fourth tick passes
    // 1. The remembered body pointers are compared but not followed, as such a body may be gone.
    return !std::ranges::equal(posesIn(simulation, area), poses_,
                               [](const BodyPose& now, const BodyPose& then) {
                                   const Vec2 way = now.place - then.place;
                                   return now.body == then.body && dot(way, way) < leastMove * leastMove &&
                                          std::abs(now.angle - then.angle) < leastTurn;
                               });
}

}  // namespace ruxi::physics::detail
