#pragma once

namespace ruxi {

// Easing curves from 0 to 1.
enum class Easing {
    // clang-format off
    linear,
    inQuad, outQuad, inOutQuad,
    inCubic, outCubic, inOutCubic,
    inQuart, outQuart, inOutQuart,
    inQuint, outQuint, inOutQuint,
    inSine, outSine, inOutSine,
    inExpo, outExpo, inOutExpo,
    inCirc, outCirc, inOutCirc,
    inBack, outBack, inOutBack,
    inElastic, outElastic, inOutElastic,
    inBounce, outBounce, inOutBounce,
    // clang-format on
};

// The progress after a share t of the time. Exactly 0 and 1 at the
// ends; back and elastic overshoot between.
double ease(Easing easing, double t);

}  // namespace ruxi
