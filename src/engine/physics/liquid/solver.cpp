#include "engine/physics/liquid/solver.h"

namespace ruxi::physics::liquid {

namespace {

// Lengths in spacings.
constexpr double range = 1.7;        // of the forces between drops
constexpr double searchRange = 2.1;  // wider, for those that come into range during a step
constexpr double skin = 0.5;         // between a drop's centre and a solid
constexpr double contactMargin = 2;  // for drops that gain speed during a step
constexpr double wetRange = 1.5;
constexpr double longestMove = 0.8;  // in a substep

constexpr double longestSolidMove = 1000;  // units in a step

// Crowding is the sum of the squared nearnesses of a drop's neighbours.
constexpr double restCrowding = 0.77;  // of drops one spacing apart
constexpr double tension = 0.004;      // the most crowding that a drop can miss
// Nearer than this two drops repel each other, whatever their pressure: no clumps form at the surface.
constexpr double coreNearness = 0.55, coreStiffness = 0.3;

// Water is as stiff as it takes to keep a pool of this depth from being squeezed by more than this share.
constexpr double plannedDepth = 250, plannedSqueeze = 0.04, leastPlannedGravity = 400;
constexpr double waterPressure = Material{}.pressure;
// The stiffness that a substep can bear, in ranges / substep².
constexpr double stableStiffness = 0.2;
constexpr int leastSubsteps = 3, mostSubsteps = 8;

// Rates per second, at a strength of 1. Pairs are treated one after another, so the share has a limit.
constexpr double viscosityRate = 60, dampingRate = 120, mostShare = 0.5;
constexpr double wallDragRate = 4;
// A drop that is caught under a wheel must give way, and not carry the car.
constexpr double escapeShare = 0.2, fastestEscape = 100;
// The head of water that a narrow solid holds back.
constexpr double narrowHead = 80;

Vec2 turned(Vec2 point, double cosine, double sine) {
    return {cosine * point.x - sine * point.y, sine * point.x + cosine * point.y};
}

Vec2 velocityAt(const Solid& solid, Vec2 arm) {
    return solid.velocity + Vec2{-arm.y, arm.x} * solid.spin;
}

double lengthOf(Vec2 vector) {
    return std::sqrt(dot(vector, vector));  // hypot is several times slower
}

}  // namespace

void Solver::step(double seconds, Vec2 gravity, std::span<Solid> solids) {
    const double reach = range * material.spacing;
    const double weight = std::max(gravity.length(), leastPlannedGravity);
    const double wanted = weight * plannedDepth / plannedSqueeze / reach * material.pressure / waterPressure;
    const int substeps = static_cast<int>(std::clamp<double>(
        std::ceil(seconds * std::sqrt(wanted / (stableStiffness * reach))), leastSubsteps, mostSubsteps));
    const double substep = seconds / substeps;
    const double stiffness = std::min(wanted, stableStiffness * reach / (substep * substep));
    const double topSpeed = longestMove * material.spacing / substep;
    const double narrowPush = weight * narrowHead / material.spacing * substep;

    grid_.sort(places, searchRange * material.spacing);
    grid_.findPairs(pairs_);
    findContacts(solids, seconds);
    for (int i = 0; i < substeps; ++i) {
        findBonds();
        applyFriction(substep);
        applyPressure(stiffness * substep);
        for (Vec2& velocity : velocities) {
            velocity = velocity + gravity * substep;
            if (dot(velocity, velocity) > topSpeed * topSpeed)
                velocity = velocity * (topSpeed / lengthOf(velocity));
        }
        for (Solid& solid : solids) solid.velocity = solid.velocity + solid.acceleration * substep;
        for (const Contact& contact : contacts_) resolve(contact, substep, narrowPush);
        moveAll(substep);
    }
}

void Solver::markWet(std::span<Solid> solids) {
    grid_.sort(places, searchRange * material.spacing);
    findContacts(solids, 0);
}

double Solver::reachIn(double seconds) const {
    double fastest = 0;
    for (const Vec2 velocity : velocities) fastest = std::max(fastest, dot(velocity, velocity));
    return contactMargin * material.spacing + std::sqrt(fastest) * seconds;
}

void Solver::findContacts(std::span<Solid> solids, double seconds) {
    movers_.clear();
    contacts_.clear();
    isPassing_.assign(places.size(), false);
    for (Solid& solid : solids) movers_.push_back({&solid, solid.centre});
    // Walls come last and have the last word: a drop may be pressed into a wheel, never into the ground.
    std::ranges::stable_partition(movers_, [](const Mover& mover) { return mover.solid->inverseMass > 0; });
    const double dropReach = reachIn(seconds), margin = contactMargin * material.spacing;
    for (int mover = 0; mover < static_cast<int>(movers_.size()); ++mover) {
        Solid& solid = *movers_[mover].solid;
        const double ownWay = std::min(lengthOf(solid.velocity) * seconds, longestSolidMove),
                     reach = dropReach + ownWay;
        for (const Convex& shape : solid.shapes) {
            grid_.forEachIn(widened(shape.bounds(), reach), [&](std::int32_t drop) {
                const double distance = shape.gapTo(places[drop]).distance;
                if (distance > margin + ownWay + lengthOf(velocities[drop]) * seconds) return;
                contacts_.push_back({drop, mover, &shape});
                solid.isWet |= distance < wetRange * material.spacing;
                if (solid.isNarrow && distance < 0) isPassing_[drop] = true;
            });
        }
    }
    // Or the inner edges of a car of many pieces would comb the water along.
    std::erase_if(contacts_, [this](const Contact& contact) {
        return isPassing_[contact.drop] && movers_[contact.mover].solid->isNarrow;
    });
}

void Solver::findBonds() {
    const double reach = range * material.spacing;
    if (bonds_.size() < pairs_.size()) bonds_.resize(pairs_.size());
    // Two passes, so that the first needs no branch and the second takes only the roots it needs.
    std::size_t count = 0;
    for (const auto [first, second] : pairs_) {
        const Vec2 way = places[second] - places[first];
        bonds_[count] = {first, second, 0, way};
        count += dot(way, way) < reach * reach;
    }
    bondCount_ = count;
    crowding_.assign(places.size(), 0);
    const double perReach = 1 / reach;
    for (Bond& bond : std::span(bonds_).first(count)) {
        const double distance = lengthOf(bond.direction);
        bond.nearness = 1 - distance * perReach;
        bond.direction = distance > 1e-6 ? bond.direction * (1 / distance) : Vec2{0.8, 0.6};
        crowding_[bond.first] += bond.nearness * bond.nearness;
        crowding_[bond.second] += bond.nearness * bond.nearness;
    }
}

// Before the pressure and apart from it: mixed into one pass, it would act on half-summed kicks and stir
// water at rest.
void Solver::applyFriction(double seconds) {
    const double viscosity = std::min(material.viscosity * viscosityRate * seconds, mostShare);
    const double damping = std::min(material.damping * dampingRate * seconds, mostShare);
    for (const auto& [first, second, nearness, direction] : std::span(bonds_).first(bondCount_)) {
        const Vec2 relative = velocities[first] - velocities[second];
        const double approach = std::max(dot(relative, direction), 0.0);
        const Vec2 change = (direction * (approach * damping) + relative * viscosity) * nearness;
        velocities[first] = velocities[first] - change;
        velocities[second] = velocities[second] + change;
    }
}

void Solver::applyPressure(double kick) {
    for (double& crowding : crowding_) crowding = std::clamp(crowding - restCrowding, -tension, 1.0);
    for (const auto& [first, second, nearness, direction] : std::span(bonds_).first(bondCount_)) {
        const double pressure = (crowding_[first] + crowding_[second]) * nearness +
                                coreStiffness * std::max(nearness - coreNearness, 0.0);
        const Vec2 change = direction * (pressure * kick);
        velocities[first] = velocities[first] - change;
        velocities[second] = velocities[second] + change;
    }
}

// Takes from the approach of drop and solid what would bring them too close within the substep, so that no
// speed carries a drop through a thin wall.
void Solver::resolve(const Contact& contact, double seconds, double narrowPush) {
    const Mover& mover = movers_[contact.mover];
    Solid& solid = *mover.solid;
    Vec2& velocity = velocities[contact.drop];
    const Vec2 arm = places[contact.drop] - mover.centre;
    const Gap gap = contact.shape->gapTo(solid.centre + turned(arm, mover.cosine, -mover.sine));
    const Vec2 normal = turned(gap.normal, mover.cosine, mover.sine);
    const double room = gap.distance - skin * material.spacing;
    const double allowed = room > 0 ? room / seconds : std::max(escapeShare * room / seconds, -fastestEscape);
    const Vec2 relative = velocity - velocityAt(solid, arm);
    const double excess = -dot(relative, normal) - allowed;
    if (excess <= 0) return;

    const auto push = [&](Vec2 direction, double speed) {
        const double lever = cross(arm, direction);
        const double impulse = speed / (1 + solid.inverseMass + solid.inverseInertia * lever * lever);
        velocity = velocity + direction * impulse;
        solid.velocity = solid.velocity - direction * (impulse * solid.inverseMass);
        solid.spin -= impulse * lever * solid.inverseInertia;
    };
    const Vec2 along{-normal.y, normal.x};
    push(normal, solid.isNarrow ? std::min(excess, narrowPush) : excess);
    push(along, -dot(relative, along) * wallDragRate * seconds);
}

void Solver::moveAll(double seconds) {
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = places[i] + velocities[i] * seconds;
    for (Mover& mover : movers_) {
        mover.centre = mover.centre + mover.solid->velocity * seconds;
        mover.angle += mover.solid->spin * seconds;
        mover.cosine = std::cos(mover.angle);
        mover.sine = std::sin(mover.angle);
    }
}

}  // namespace ruxi::physics::liquid
