#pragma once

#include "engine/display/shape.h"
#include "lib/system/callback.h"

namespace ruxi::spare {

// Four handles, "U", "D", "L" and "R", on the edges of a region. They scale it about its centre, from
// 0.5 to 1.25 on each axis.
class FingerTransform : public Group {
  public:
    FingerTransform(Ref<Rect> region, Callback<> onScaled)
        : region_(std::move(region)), onScaled_(std::move(onScaled)) {}

  protected:
    void build() override;

  private:
    void updateAnchorPosition();
    void drag(Vec2 outwards, Vec2& reference, Vec2 finger);

    Ref<Rect> region_;
    Callback<> onScaled_;
};

}  // namespace ruxi::spare
