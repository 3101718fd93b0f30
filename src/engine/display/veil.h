#pragma once

#include "engine/display/shape.h"

namespace ruxi {

// A rectangle over the screen that dims what lies behind it. It also covers what a wide window shows beside
// the screen; touches reach it on the screen only.
class Veil : public Rect {
  public:
    Veil(const Bounds& screen, const Colour& colour);

  protected:
    void draw(Painter& painter) override;
};

}  // namespace ruxi
