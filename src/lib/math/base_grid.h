#pragma once

#include <cmath>

#include "engine/base/geometry.h"

namespace ruxi {

// A grid of cells. Its centre is the corner at which four cells meet.
class BaseGrid {
  public:
    BaseGrid(Vec2 centre, double gridW, double gridH) : centre_(centre), gridW_(gridW), gridH_(gridH) {}

    // The middle of the cell that a point lies in. On a line between two it is the
    // cell nearer to the centre; on the centre's own lines the point stays on them.
    Vec2 getGridPosition(Vec2 point) const {
        return {snapped(point.x, centre_.x, gridW_), snapped(point.y, centre_.y, gridH_)};
    }

  private:
    static double snapped(double value, double centre, double cell) {
        const double way = value - centre;
        if (way == 0) return centre;
        return centre + std::copysign((std::ceil(std::abs(way) / cell) - 0.5) * cell, way);
    }

    Vec2 centre_;
    double gridW_, gridH_;
};

}  // namespace ruxi
