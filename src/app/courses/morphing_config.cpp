/*
 * Turns a cutting allowance into a mode, sets up the contour pen and finds texture files by name.
 */
#include "app/courses/morphing_config.h"

#include <cmath>

#include "engine/display/image.h"

namespace ruxi::morphing {

CutMode getCutMode(std::optional<double> allowance) {
    constexpr double mostToFollow = 3;
    const double value = allowance.value_or(componentDefaults.allowance);
    // Up to and including 3 the cut follows the outline; 3.5 or 60 restricts it, and only infinity
    // frees it.
    if (value <= mostToFollow) return CutMode::Follow;
    return std::isinf(value) ? CutMode::Free : CutMode::Restrict;
}

BaseBrush getContourBrush() {
    BaseBrush brush;
    brush.loadPreset(findBrushPreset("brushContour"));
    brush.setColor("#66666666");
    brush.setSize(4);
    return brush;
}

std::string getTexturePath(std::string_view name) {
    return std::string(texturesBaseDir).append(name).append(".jpg");
}

std::optional<std::string> findTexture(std::string_view name) {
    // The ".jpg" is tried first and wins if both are recorded.
    for (const std::string& path : {getTexturePath(name), std::string(texturesBaseDir).append(name) + ".png"})
        if (recordedSize(path)) return path;
    return std::nullopt;
}

}  // namespace ruxi::morphing
