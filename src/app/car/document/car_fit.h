#pragma once

#include "app/car/document/car_document.h"

namespace ruxi::car {

// Scales, then shifts: from a saved car's frame to a page's.
struct Fit {
    double scale = 1;
    Vec2 shift;

    Vec2 operator()(Vec2 point) const { return point * scale + shift; }
    Placement operator()(const Placement& old) const {
        return {(*this)(old.position), old.scale * scale, old.rotation};
    }
};

// Puts the middle of a saved car's picture on a canvas of another size, standing on its bottom line.
// Empty paper is cut off, and the car moves sideways before it shrinks. So it shrinks only as far as
// the smallest screen needs, however often it is reopened.
Fit fitPicture(const OpenedCar& car, Vec2 area);

}  // namespace ruxi::car
