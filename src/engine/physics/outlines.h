#pragma once

#include "engine/display/object.h"

namespace ruxi::physics {

// Debug drawing: the fixtures and joints of all bodies, each where its object is
// shown. Put it on top of the picture, in any group. Fixed bodies are green,
// kinematic ones blue, dynamic ones red, sleeping ones grey and sensors orange.
class Outlines : public DisplayObject {
  public:
    const char* kind() const override { return "outlines"; }
    bool covers(Vec2) const override { return false; }

  protected:
    void draw(Painter& painter) override;
};

}  // namespace ruxi::physics
