#pragma once

#include "strokes/drawing/wheel.h"

namespace ruxi::car {

struct MadeWheel {
    Ref<DisplayObject> object;
    double diameter;  // of its tyre, in the vehicle's frame
};

// Makes what a record describes on top of `vehicle`, at `scale`: one wheel, or those of a component, whose
// other parts go into `body`. A component that the program does not have makes nothing. `painting` is the
// wheel's picture in the car's folder; without it the stock wheel stands in.
std::vector<MadeWheel> makeWheels(const WheelRecord& record, const Ref<Texture>& painting, double scale,
                                  Group& vehicle, Group& body);

// The wheels in the layout of a course, about the middle of its body. `courseDir` ends in "/".
std::vector<WheelRecord> courseWheels(const std::string& courseDir);

}  // namespace ruxi::car
