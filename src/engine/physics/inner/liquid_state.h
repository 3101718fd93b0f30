#pragma once

#include "engine/physics/inner/wet_bodies.h"
#include "engine/physics/liquid.h"
#include "engine/physics/liquid/solver.h"

namespace ruxi::physics::detail {

// The drops of one liquid: their birth and end, their share of the budget, and their sleep.
class LiquidState {
  public:
    LiquidState(const Liquid& owner, const LiquidOptions& options);
    ~LiquidState();

    void fill(const Bounds& box, const DropStyle& style);
    void drop(Vec2 place, Vec2 velocity, const DropStyle& style);
    void clear();
    void step(Simulation& simulation);

    const std::vector<Vec2>& places() const { return solver_.places; }
    const Colour& colourOf(std::size_t drop) const { return records_[drop].colour; }
    const Bounds& bounds() const { return bounds_; }  // of the drops' centres
    double imageRadius() const { return imageRadius_; }
    bool isAsleep() const { return isAsleep_; }
    long version() const { return version_; }

  private:
    // What the solver need not know of a drop.
    struct Record {
        Colour colour;
        double endTime;     // on `age_`
        double lowest;      // the y below which it is gone
        long singleNumber;  // counts those made one by one; 0 for one of a fill
    };

    static bool removeOldestSingle();
    void add(Vec2 place, Vec2 velocity, const DropStyle& style, long singleNumber);
    template <class Test>
    void removeIf(Test isGone);
    void noteChange();
    void move(Simulation& simulation);
    void removeEnded();
    void watchRest(Simulation& simulation);
    void wake();
    Bounds surroundings() const;

    const Liquid& owner_;
    double imageRadius_, gravityScale_, density_;
    liquid::Solver solver_;
    std::vector<Record> records_;  // one for each drop
    WetBodies bodies_;
    Bounds bounds_;
    long version_ = 0;
    double age_ = 0, nextEndTime_;  // seconds
    Vec2 gravity_;

    bool isAsleep_ = false, hasMetBodies_ = false;
    std::vector<Vec2> watchedPlaces_;
    int watchedTicks_ = 0, calmWatches_ = 0;
};

// Before the bodies' steps of a tick.
void stepLiquids(Simulation& simulation);

}  // namespace ruxi::physics::detail
