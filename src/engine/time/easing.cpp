/*
 * Computes the progress of an animation from ten base curves that start slowly. ease() derives the
 * "out" and "inOut" forms by turning a base curve round, so these need no code of their own.
 * Elastic and bounce are written as they arrive and mirrored to fit the table.
 */
#include "engine/time/easing.h"

#include <cmath>

#include "engine/base/geometry.h"

namespace ruxi {

namespace {

using Curve = double (*)(double);

// Mirrors a curve: what arrived at the end now leaves at the start.
template <Curve out>
double mirrored(double t) {
    return 1 - out(1 - t);
}

double quad(double t) {
    return t * t;
}
double cubic(double t) {
    return t * t * t;
}
double quart(double t) {
    return t * t * t * t;
}
double quint(double t) {
    return t * t * t * t * t;
}
double sine(double t) {
    return 1 - std::cos(t * pi / 2);
}
double expo(double t) {
    // The formula alone would start at 2^-10, not at 0.
    return t == 0 ? 0 : std::exp2(10 * (t - 1));
}
double circ(double t) {
    return 1 - std::sqrt(1 - t * t);
}
double back(double t) {
    // Dips below 0 until t is about 0.63.
    return t * t * (2.70158 * t - 1.70158);
}

double outElastic(double t) {
    // At 1 the formula would still be about 0.0005 off.
    if (t == 0 || t == 1) return t;
    return 1 + std::exp2(-10 * t) * std::sin((t - 0.075) * 2 * pi / 0.3);
}

double outBounce(double t) {
    // Four parabolas that meet at height 1, as 7.5625 / 2.75² is 1 and each lift fills up what its
    // shorter hop lacks: 0.5² + 0.75 = 1.
    constexpr double strength = 7.5625, width = 2.75;
    const auto hop = [&](double centre, double height) {
        const double way = t - centre / width;
        return strength * way * way + height;
    };
    if (t < 1 / width) return hop(0, 0);
    if (t < 2 / width) return hop(1.5, 0.75);
    if (t < 2.5 / width) return hop(2.25, 0.9375);
    return hop(2.625, 0.984375);
}

// In the order of Easing, three entries each.
constexpr Curve inCurves[] = {
    quad, cubic, quart, quint, sine, expo, circ, back, mirrored<outElastic>, mirrored<outBounce>};

}  // namespace

double ease(Easing easing, double t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (easing == Easing::linear) return t;
    // outSine is 14, so 13 here: 13 / 3 = 4 picks sine and 13 % 3 = 1 the "out" form.
    const int number = static_cast<int>(easing) - 1;
    const Curve in = inCurves[number / 3];
    switch (number % 3) {
        case 0:
            return in(t);
        case 1:
            return 1 - in(1 - t);
        default:
            // Both halves are the base curve at half size and meet at 0.5: quad gives 0.125 at t =
            // 0.25 and 0.875 at 0.75.
            return t < 0.5 ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}

}  // namespace ruxi
