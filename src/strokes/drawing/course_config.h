#pragma once

#include <string_view>

#include "engine/base/colour.h"

// What the tools of the course screen are set to.

namespace ruxi::course {

// How far below and above its first scale a thing may be scaled.
struct ScaleRange {
    double below, above;
};
inline constexpr ScaleRange wheelScaleRange{0.75, 0.95}, pasterScaleRange{0.5, 0.6};
inline constexpr double wheelSliderScale = 1;

struct BrushButton {
    std::string_view filename;  // of its picture
    std::string_view preset;
};
inline constexpr BrushButton outlineBrush{"brush2.png", "brush_test04"},
    colorBrush{"brush0.png", "brush_test06"};

// How many a drawing may hold.
inline constexpr int mostStickers = 30, mostSpineStickers = 8, mostParticleStickers = 4;
inline constexpr int leastWheels = 2, mostWheels = 6;

inline constexpr double defaultWheelRadius = 380, defaultComponentWheelHeight = 300;
inline constexpr std::string_view defaultWheelPath = "assets/images/scene/draw/wheels/07.png";

inline constexpr Colour selectedStrokeColor{0x84 / 255.0, 0x84 / 255.0, 0x84 / 255.0, 0x84 / 255.0};
inline constexpr double selectedStrokeWidth = 5;

}  // namespace ruxi::course
