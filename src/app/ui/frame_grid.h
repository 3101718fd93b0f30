#pragma once

#include <algorithm>

#include "engine/display/image.h"
#include "lib/system/screen.h"

namespace ruxi {

// Frames around drawings or templates, as many as the screen has room for.
struct FrameGrid {
    static constexpr double gap = 100;
    int rows = 2, columns = 2;

    static FrameGrid forFrames(const PictureSize& frame) {
        constexpr double tallScreen = 4.4;  // in widths of a frame
        constexpr double lyingGap = 170;    // a drawing that is wider than high needs more of a column
        return {.rows = screen().RH / frame.width > tallScreen ? 3 : 2,
                .columns = std::max(2, static_cast<int>(screen().RW / (frame.width + lyingGap)))};
    }
};

}  // namespace ruxi
