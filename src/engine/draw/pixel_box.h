#pragma once

#include <algorithm>
#include <cmath>

#include "engine/base/geometry.h"

namespace ruxi {

// A box of whole pixels; `right` and `bottom` lie just outside it.
struct PixelBox {
    int left = 0, top = 0, right = 0, bottom = 0;

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool isEmpty() const { return width() <= 0 || height() <= 0; }

    // As much of a box as lies in this one, on whole pixels.
    PixelBox part(const Bounds& box) const {
        const auto pixel = [](double place, int least, int most) {
            return static_cast<int>(std::clamp<double>(place, least, most));
        };
        return {pixel(std::floor(box.xMin), left, right), pixel(std::floor(box.yMin), top, bottom),
                pixel(std::ceil(box.xMax), left, right), pixel(std::ceil(box.yMax), top, bottom)};
    }
};

}  // namespace ruxi
