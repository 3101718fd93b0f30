#pragma once

#include "app/car/document/car_document.h"
#include "lib/ui/axis.h"

namespace ruxi::car {

// Around the paint, wheels and stickers of a saved car, from the middle of its canvas. What is painted is
// told by the cells of its shape, so this reads no picture; the rim of a broad brush lies a little beyond.
Bounds paintedBounds(const CarDocument& car);

// The wheels wait in the middle of the page, unseen. What a child has painted far beside them is put over
// them, as it would be on an upright page; a car that has its wheels stays as it is.
void putOnWheels(CarDocument& car);

// A sun that is painted beside the car, with a gap between them, is no part of it. It loses its cells, so
// that it neither shrinks the car nor drives along. Returns what of the picture's width the car has, from its
// middle.
Span leaveSceneryBehind(CarDocument& car);

// Where the middle of a car lies, across: in that of its page, unless the axles lie plainly to one side. They
// do when a reopened car has made room for a sun beside it.
double middleOf(const CarDocument& car);

// Scales, then shifts: from a saved car's frame to a page's.
struct Fit {
    double scale = 1;
    Vec2 shift;

    Vec2 operator()(Vec2 point) const { return point * scale + shift; }
    Placement operator()(const Placement& old) const {
        return {(*this)(old.position), old.scale * scale, old.rotation};
    }
};

// Puts the middle of a saved car on that of a canvas of any size, standing on its bottom line.
// Empty paper is cut off, and the car moves sideways before it shrinks. So it shrinks only as far as
// the smallest screen needs, however often it is reopened.
Fit fitPicture(const OpenedCar& car, Vec2 area);

}  // namespace ruxi::car
