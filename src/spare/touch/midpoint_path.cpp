/*
 * Cuts a finger's way into quadratic curves and samples them; each takes the finger's previous
 * place as its control point, so neighbours meet at a midpoint in the same direction.
 */
#include "spare/touch/midpoint_path.h"

namespace ruxi::spare {

namespace {

constexpr double leastMove = 4;  // on either axis
constexpr double mostStepsPerUnit = 0.4;
constexpr int stepsOnTheSpot = 10;

}  // namespace

std::vector<Vec2> quadraticSamples(Vec2 start, Vec2 control, Vec2 end, int steps) {
    std::vector<Vec2> samples;
    const double step = 1.0 / std::max(steps, 1);
    // The bound of 1 + step keeps rounding from losing the end: four steps give 0.25, 0.5, 0.75, 1
    // and also 1.25.
    for (double t = step; t <= 1 + step; t += step)
        samples.push_back(start * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + end * (t * t));
    return samples;
}

bool MidpointPath::hasMovedTo(Vec2 finger) const {
    return std::abs(finger.x - currP.x) > leastMove || std::abs(finger.y - currP.y) > leastMove;
}

std::vector<Vec2> MidpointPath::advance(Vec2 finger, double spacing) {
    const Vec2 middle = (finger + currP) * 0.5;
    const double length = distance(lastP, middle);
    // A length of 20 at spacing 10 gives min(8, 2), so three steps; at spacing 0 the first term
    // still bounds them.
    const double wanted = std::ceil(std::min(mostStepsPerUnit * length, length / spacing));
    const int steps = length > 0 ? static_cast<int>(wanted) + 1 : stepsOnTheSpot;
    std::vector<Vec2> samples = quadraticSamples(lastP, currP, middle, steps);
    lastP = middle;
    currP = finger;
    return samples;
}

}  // namespace ruxi::spare
