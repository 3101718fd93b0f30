#pragma once

#include "engine/display/group.h"
#include "engine/display/shape.h"

namespace ruxi {

// A line across the screen with a pale area below it: the ground under a wheel or a sticker.
class CalibrateLine : public Rect {
  public:
    CalibrateLine();

    // `parent` lies at the screen's origin.
    void placeUnder(const DisplayObject& picture, Group& parent);
};

}  // namespace ruxi
