#pragma once

#include "engine/physics/liquid/cell_grid.h"
#include "engine/physics/liquid/solid.h"

namespace ruxi::physics::liquid {

// The defaults are water.
struct Material {
    double spacing = 12;      // between drops at rest
    double viscosity = 0.25;  // evens out the velocities of neighbours
    double damping = 1;       // brakes neighbours that approach each other
    double pressure = 0.05;   // resists being squeezed
};

// Moves drops of equal mass, in units and seconds. A drop that is crowded by its neighbours pushes them
// away, a lonely one pulls a little, which is surface tension; solids are hard. Neighbours are found once a
// step, the forces act in several substeps. The same input gives the same result.
class Solver {
  public:
    Material material;
    std::vector<Vec2> places, velocities;  // of one length; the order is kept

    void step(double seconds, Vec2 gravity, std::span<Solid> solids);
    // Only finds out which solids the drops touch, as a step does.
    void markWet(std::span<Solid> solids);
    // How far from a drop a solid can be and still meet it in such a step, the solid's own way aside.
    double reachIn(double seconds) const;

  private:
    // Two drops that act on each other in this substep.
    struct Bond {
        std::int32_t first, second;
        double nearness;  // from 0 at the edge of their range to 1
        Vec2 direction;   // from first to second
    };
    // A solid on its way through the step.
    struct Mover {
        Solid* solid;
        Vec2 centre;
        double angle = 0, cosine = 1, sine = 0;
    };
    struct Contact {
        std::int32_t drop, mover;
        const Convex* shape;
    };

    void findContacts(std::span<Solid> solids, double seconds);
    void findBonds();
    void applyFriction(double seconds);
    void applyPressure(double kick);
    void resolve(const Contact& contact, double seconds, double narrowPush);
    void moveAll(double seconds);

    CellGrid grid_;
    std::vector<CellGrid::Pair> pairs_;
    std::vector<Bond> bonds_;  // the first `bondCount_`
    std::size_t bondCount_ = 0;
    std::vector<double> crowding_;
    std::vector<Mover> movers_;
    std::vector<Contact> contacts_;
    std::vector<bool> isPassing_;  // for each drop: it is beside a narrow solid
};

}  // namespace ruxi::physics::liquid
