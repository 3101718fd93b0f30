#pragma once

#include "engine/base/geometry.h"

namespace ruxi {

struct Viewport;

// The numbers that layouts are made with, in content units. Fixed as long as a screen is shown. The
// content is 1536 wide on every device, so a length of the design is used as it stands.
struct Screen {
    // The content area and its centre, which need not be the middle of the usable area.
    double W = 1536, H = 2048;
    double CX = 768, CY = 1024;
    // Edges and size of the usable area: all that is seen, less the safe insets.
    double L = 0, R = 1536, T = 0, B = 2048;
    double RW = 1536, RH = 2048;

    Bounds bounds() const { return {L, T, R, B}; }
    Vec2 size() const { return {RW, RH}; }
};

Screen screen();
Screen screenFor(const Viewport& view);
// As large as the screen of any window, around the centre: for what stays in sight while the next screen
// comes, which may have another shape.
inline constexpr double largestScreen = 8192;

}  // namespace ruxi
