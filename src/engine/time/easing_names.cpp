/*
 * Finds an easing curve by its name, comparing the text with a fixed table from top to bottom.
 */
#include "engine/time/easing_names.h"

#include <utility>

namespace ruxi {

std::optional<Easing> easingNamed(std::string_view name) {
    using enum Easing;
    // The names are spelled like the enumerators. A curve added to Easing needs an entry here as
    // well, or its name stays unknown.
    static constexpr std::pair<std::string_view, Easing> curves[] = {
        // clang-format off
        {"linear", linear},
        {"inQuad", inQuad}, {"outQuad", outQuad}, {"inOutQuad", inOutQuad},
        {"inCubic", inCubic}, {"outCubic", outCubic}, {"inOutCubic", inOutCubic},
        {"inQuart", inQuart}, {"outQuart", outQuart}, {"inOutQuart", inOutQuart},
        {"inQuint", inQuint}, {"outQuint", outQuint}, {"inOutQuint", inOutQuint},
        {"inSine", inSine}, {"outSine", outSine}, {"inOutSine", inOutSine},
        {"inExpo", inExpo}, {"outExpo", outExpo}, {"inOutExpo", inOutExpo},
        {"inCirc", inCirc}, {"outCirc", outCirc}, {"inOutCirc", inOutCirc},
        {"inBack", inBack}, {"outBack", outBack}, {"inOutBack", inOutBack},
        {"inElastic", inElastic}, {"outElastic", outElastic}, {"inOutElastic", inOutElastic},
        {"inBounce", inBounce}, {"outBounce", outBounce}, {"inOutBounce", inOutBounce},
        // clang-format on
    };
    for (const auto& [known, easing] : curves)
        if (known == name) return easing;
    // Upper and lower case count and blanks are not trimmed: "InQuad" ends up here, and the caller
    // must handle the empty result.
    return {};
}

}  // namespace ruxi
