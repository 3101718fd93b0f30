/*
 * Keeps the drops of each liquid and moves them once a tick, within a budget that all liquids
 * share through the list `liquids`. A drop is one index into three parallel arrays, the solver's
 * places and velocities and `records_`, which add() and removeIf() change together. After such a
 * change noteChange() must run, as it renews the version and the bounds from which the nearby
 * bodies are chosen. step() ages a liquid, leaves it alone while it sleeps undisturbed, and
 * otherwise moves it, removes ended drops and checks whether it has come to rest.
 */
#include "engine/physics/inner/liquid_state.h"

#include <limits>

namespace ruxi::physics::detail {

namespace {

constexpr double never = std::numeric_limits<double>::infinity();
constexpr double leastRadius = 2, mostOption = 1e4, spacingPerRadius = 1.5;
constexpr double longestFall = 4000;
// Rows of a fill are shifted to and fro by this many spacings: exact columns would stand for a long time.
constexpr double rowShift = 0.02;
// A solid that is this far from the drops can reach them within a tick.
constexpr double longestStride = 64;

// A liquid sleeps when in some watches in a row its drops have moved less than this many spacings.
constexpr int ticksPerWatch = 30, calmWatchesToSleep = 2;
constexpr double calmMeanMove = 0.03, calmLongestMove = 0.4;

std::vector<LiquidState*> liquids;  // the oldest first
// Counts across all liquids, so the smallest number among the living singles is the oldest drop.
long singlesMade = 0;

int cellsAlong(double length, double spacing) {
    // Rounds down but gives at least one cell: a length of 10 with a spacing of 3 makes 3, a
    // length of 2 makes 1.
    return std::max(1, static_cast<int>(length / spacing));
}

double cellsIn(const Bounds& box, double spacing) {
    // Multiplied as doubles, since two large counts could overflow an int.
    return static_cast<double>(cellsAlong(box.width(), spacing)) * cellsAlong(box.height(), spacing);
}

bool isClearOf(std::span<const liquid::Solid> solids, Vec2 place, double clearance) {
    for (const liquid::Solid& solid : solids)
        for (const liquid::Convex& shape : solid.shapes)
            if (liquid::widened(shape.bounds(), clearance).contains(place) &&
                shape.gapTo(place).distance < clearance)
                return false;
    return true;
}

}  // namespace

LiquidState::LiquidState(const Liquid& owner, const LiquidOptions& options)
    : owner_(owner),
      imageRadius_(bounded(options.imageRadius, 0, mostOption)),
      gravityScale_(bounded(options.gravityScale, mostOption)),
      density_(bounded(options.density, 0, mostOption)),
      nextEndTime_(never) {
    solver_.material = {.spacing = spacingPerRadius * bounded(options.radius, leastRadius, mostOption),
                        .viscosity = bounded(options.viscousStrength, 0, mostOption),
                        .damping = bounded(options.dampingStrength, 0, mostOption),
                        .pressure = bounded(options.pressureStrength, 0, mostOption)};
    // Registered by address, so the object must stay where it is until its destructor takes it
    // out.
    liquids.push_back(this);
}

LiquidState::~LiquidState() {
    std::erase(liquids, this);
}

// --- Birth and end

void LiquidState::fill(const Bounds& box, const DropStyle& style) {
    if (!isSane({box.xMin, box.yMin}) || !isSane({box.xMax, box.yMax})) return;
    // Only drops of fills take up room, because singles give way afterwards. With a budget of
    // 1000, 600 filled drops and 300 singles, the room is 400; filling it makes 1300, and the loop
    // at the end removes the 300 singles.
    long room = dropBudget;
    for (const LiquidState* other : liquids)
        room -= std::ranges::count(other->records_, 0, &Record::singleNumber);
    if (room <= 0 || box.width() <= 0 || box.height() <= 0) return;

    // Too many cells for the room widen the spacing by 1% at a time until they fit.
    double spacing = solver_.material.spacing;
    while (cellsIn(box, spacing) > room) spacing *= 1.01;
    // An empty liquid takes over the widened spacing, and its image grows in proportion: from 10
    // to 12 is a factor of 1.2. One that has drops keeps its spacing, as those drops were laid out
    // by it.
    if (records_.empty()) imageRadius_ *= spacing / std::exchange(solver_.material.spacing, spacing);

    const int columns = cellsAlong(box.width(), spacing), rows = cellsAlong(box.height(), spacing);
    // The columns are centred: three with a spacing of 3 start 3 left of the centre. As y grows
    // downwards, the first row is the bottom one and the others go up from it.
    const Vec2 first{box.centre().x - (columns - 1) * spacing / 2,
                     box.yMax - std::min(spacing, box.height()) / 2};
    WetBodies obstacles;
    std::span<const liquid::Solid> solids;
    if (simulation()) solids = obstacles.lend(*simulation(), box, 0);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const Vec2 place = first + Vec2{column + (row % 2 ? rowShift : -rowShift), -1.0 * row} * spacing;
            if (isClearOf(solids, place, 0.4 * solver_.material.spacing)) add(place, {}, style, 0);
        }
    while (dropCount() > dropBudget && removeOldestSingle()) continue;
    noteChange();
}

void LiquidState::drop(Vec2 place, Vec2 velocity, const DropStyle& style) {
    // At the budget the oldest single of any liquid makes way. If there are only filled drops, the
    // new one is refused.
    if (!isSane(place) || (dropCount() >= dropBudget && !removeOldestSingle())) return;
    add(place, {bounded(velocity.x, farthest), bounded(velocity.y, farthest)}, style, ++singlesMade);
    noteChange();
}

void LiquidState::add(Vec2 place, Vec2 velocity, const DropStyle& style, long singleNumber) {
    // A lifetime of zero or less means no end. Others are measured on `age_`, which stands still
    // while the liquid is paused.
    const double endTime = style.lifetime > 0 ? age_ + style.lifetime : never;
    solver_.places.push_back(place);
    solver_.velocities.push_back(velocity);
    records_.push_back({style.colour, endTime, place.y + longestFall, singleNumber});
    nextEndTime_ = std::min(nextEndTime_, endTime);
    // Makes a paused liquid look once more at the bodies around it.
    hasMetBodies_ = false;
    wake();
}

bool LiquidState::removeOldestSingle() {
    LiquidState* holder = nullptr;
    long oldest = singlesMade + 1;
    for (LiquidState* liquid : liquids) {
        // The first single found is the oldest of its liquid, since drops are appended with rising
        // numbers and removeIf() keeps their order.
        const auto single = std::ranges::find_if(liquid->records_, &Record::singleNumber);
        if (single != liquid->records_.end() && single->singleNumber < oldest)
            holder = liquid, oldest = single->singleNumber;
    }
    if (!holder) return false;
    holder->removeIf([oldest](const Record& record, Vec2) { return record.singleNumber == oldest; });
    holder->noteChange();
    return true;
}

// Closes the gaps in all three arrays in one pass, so that an index still means the same drop in
// each.
template <class Test>
void LiquidState::removeIf(Test isGone) {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < records_.size(); ++i) {
        if (isGone(records_[i], solver_.places[i])) continue;
        if (kept != i) {
            records_[kept] = records_[i];
            solver_.places[kept] = solver_.places[i];
            solver_.velocities[kept] = solver_.velocities[i];
        }
        ++kept;
    }
    // Without a removal the liquid must not be woken: removeEnded() comes here in each moving
    // tick, and waking would restart the watch so that no liquid ever fell asleep.
    if (kept == records_.size()) return;
    records_.resize(kept);
    solver_.places.resize(kept);
    solver_.velocities.resize(kept);
    wake();
}

void LiquidState::removeEnded() {
    // Found anew from the drops that stay, as a side effect of the test below.
    nextEndTime_ = never;
    removeIf([this](const Record& record, Vec2 place) {
        if (record.endTime <= age_ || place.y > record.lowest || !isSane(place)) return true;
        nextEndTime_ = std::min(nextEndTime_, record.endTime);
        return false;
    });
}

void LiquidState::clear() {
    removeIf([](const Record&, Vec2) { return true; });
    noteChange();
}

void LiquidState::noteChange() {
    ++version_;
    // An empty liquid has no first place to start from, so its bounds stay as they were.
    if (records_.empty()) return bodies_.release();
    const Vec2 first = places().front();
    bounds_ = {first.x, first.y, first.x, first.y};
    for (const Vec2 place : places()) bounds_ = bounds_.united(place);
}

// --- Moving and sleeping

void LiquidState::step(Simulation& simulation) {
    if (records_.empty()) return;
    if (owner_.isPaused) {
        // One that is paused from its birth has yet to learn what floats in it.
        if (!std::exchange(hasMetBodies_, true)) {
            solver_.markWet(bodies_.lend(simulation, surroundings(), 0));
            bodies_.takeBack(simulation.scale);
        }
        return bodies_.holdFloaters();
    }
    age_ += tickSeconds;
    const Vec2 gravity = simulation.scale.units(simulation.world.GetGravity()) * gravityScale_;
    const bool hasNewGravity = std::exchange(gravity_, gravity) != gravity;
    if (isAsleep_) {
        // A sleeper wakes for new gravity, for a drop whose time is up, or for a body nearby that
        // has changed its pose.
        if (!hasNewGravity && age_ < nextEndTime_ && !bodies_.havePosesChanged(simulation, surroundings()))
            return;
        wake();
    }
    move(simulation);
    removeEnded();
    noteChange();
    watchRest(simulation);
}

void LiquidState::move(Simulation& simulation) {
    // Each drop stands for a square with a side of one spacing. 15 units at 30 units per metre are
    // 0.5 m, so a density of 1 gives 0.25 for each drop.
    const double side = solver_.material.spacing / simulation.scale.unitsPerMetre;
    const Bounds area = liquid::widened(bounds_, solver_.reachIn(tickSeconds) + longestStride);
    solver_.step(tickSeconds, gravity_, bodies_.lend(simulation, area, density_ * side * side));
    bodies_.takeBack(simulation.scale);
    hasMetBodies_ = true;
}

void LiquidState::watchRest(Simulation& simulation) {
    // wake() empties the list whenever drops come or go, so both lists have the same length in the
    // comparison below.
    if (watchedPlaces_.empty()) watchedPlaces_ = places();
    if (++watchedTicks_ < ticksPerWatch || records_.empty()) return;
    double sum = 0, longest = 0;
    for (std::size_t i = 0; i < records_.size(); ++i) {
        const double move = distance(watchedPlaces_[i], places()[i]) / solver_.material.spacing;
        sum += move;
        longest = std::max(longest, move);
    }
    // Both limits are needed: in a large pool one drop that still runs hardly changes the mean.
    // With a spacing of 15 the mean must stay below 0.45 units and the longest move below 6.
    const bool isCalm = sum < calmMeanMove * records_.size() && longest < calmLongestMove;
    calmWatches_ = isCalm ? calmWatches_ + 1 : 0;
    watchedTicks_ = 0;
    watchedPlaces_ = places();
    // Two calm watches of 30 ticks must follow each other, so sleep comes 60 ticks after waking at
    // the earliest.
    if (calmWatches_ < calmWatchesToSleep) return;
    isAsleep_ = true;
    bodies_.holdFloaters();
    // step() compares with these poses. The bounds do not change during sleep, so it looks at the
    // same area.
    bodies_.rememberPoses(simulation, surroundings());
}

void LiquidState::wake() {
    isAsleep_ = false;
    watchedPlaces_.clear();
    watchedTicks_ = calmWatches_ = 0;
}

Bounds LiquidState::surroundings() const {
    return liquid::widened(bounds_, 2 * solver_.material.spacing);
}

void stepLiquids(Simulation& simulation) {
    for (LiquidState* liquid : liquids) liquid->step(simulation);
}

}  // namespace ruxi::physics::detail

int ruxi::physics::dropCount() {
    std::size_t count = 0;
    for (const detail::LiquidState* liquid : detail::liquids) count += liquid->places().size();
    return static_cast<int>(count);
}
