/*
 * Works out when the light moves, how fast and where to, and how many steps a run lasts. LightRun
 * counts ticks between steps, speeds up to its least interval and slows down near the end;
 * RunLengths supplies the lengths, at random or from the test list.
 */
#include "app/ui/scene_mini_game/light_run.h"

#include <array>
#include <cmath>

#include "engine/time/clock.h"

namespace ruxi::mini_game {

namespace {

constexpr double intervalChange = 100;  // ms a field

// Steps beyond the minimum that end a run from rest on an item.
constexpr std::array stepsToItems{4, 7, 11, 17, 19, 1};
constexpr std::array testSteps{4, 7, 11, 17, 19, 1, 17};

}  // namespace

bool LightRun::tick(Random& random) {
    if (isOver() || --ticksToWait_ > 0) return false;
    ++steps_;
    changeSpeed(random);
    // The small deduction keeps rounding errors from costing a tick: 6.0000000001 ticks become 6
    // and not 7.
    ticksToWait_ = static_cast<int>(std::ceil(interval_ / tickTime - 1e-6));
    return true;
}

void LightRun::changeSpeed(Random& random) {
    if (state_ == State::slowingDown) {
        interval_ += intervalChange;
        if (steps_ >= length) state_ = State::over;
        return;
    }
    interval_ = std::max(interval_ - intervalChange, start_.leastInterval);
    // The comparison is exact because max returns the least interval itself. If slowing starts
    // with 6 steps left and an interval of 100, the next ones are 200, 300 and so on up to 700.
    if (interval_ == start_.leastInterval && length - steps_ <= random.whole(5, 7))
        state_ = State::slowingDown;
}

int LightRun::place() const {
    // The first step lights the starting field itself, hence the 1 less. Backwards the remainder
    // is negative: from place 3, 6 steps give -5, and 3 - 5 + 20 = 18.
    const int way = start_.direction * std::max(steps_ - 1, 0) % ringSize;
    return (start_.place + way + ringSize) % ringSize;
}

int RunLengths::draw(Random& random) {
    // Lots 0 to 19 give 1 to 20 steps past the minimum, and the 6 further lots repeat those that
    // lead to items, which doubles the chance of each item.
    const int lot = random.whole(0, ringSize + static_cast<int>(stepsToItems.size()) - 1);
    return stepPastMin + (lot < ringSize ? lot + 1 : stepsToItems[lot - ringSize]);
}

int RunLengths::next(Random& random) {
    if (testsLeft_ == 0) return draw(random);
    return stepPastMin + testSteps[testSteps.size() - testsLeft_--];
}

void RunLengths::startTest() {
    // Each start skips one more entry: the first leaves all 7 tests, the second the last 6, and
    // the eighth begins with all 7 again.
    testsLeft_ = testSteps.size() - testStarts_++ % testSteps.size();
}

}  // namespace ruxi::mini_game
