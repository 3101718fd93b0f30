#pragma once

#include <span>

#include "engine/physics/inner/simulation.h"
#include "engine/physics/liquid/solid.h"
#include "engine/time/clock.h"

namespace ruxi::physics::detail {

inline constexpr double tickSeconds = tickTime / 1000;

// The bodies in and around one liquid: lends them to the solver as solids, and hands back what it did to
// them.
class WetBodies {
  public:
    // Those with a solid fixture in the area. Valid until the next call.
    std::span<liquid::Solid> lend(Simulation& simulation, const Bounds& area, double dropMass);
    // After the solver's step, and before any body can have gone.
    void takeBack(Scale scale);

    // Stops what floats freely: while the drops stand still, nothing carries it.
    void holdFloaters();
    // For a liquid that has no drops any more: what floated falls.
    void release();

    void rememberPoses(Simulation& simulation, const Bounds& area) { poses_ = posesIn(simulation, area); }
    // Whether a body has come, gone or moved since then.
    bool havePosesChanged(Simulation& simulation, const Bounds& area) const;

  private:
    struct Loan {
        Ref<Body> body;
        Vec2 velocity;  // as the liquid left it
        bool isWet = false;
    };
    struct BodyPose {
        const b2Body* body;
        Vec2 place;
        double angle;
    };
    static std::vector<BodyPose> posesIn(Simulation& simulation, const Bounds& area);

    std::vector<liquid::Solid> solids_;
    std::vector<Loan> loans_;  // one for each solid
    std::vector<BodyPose> poses_;
};

}  // namespace ruxi::physics::detail
