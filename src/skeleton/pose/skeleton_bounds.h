#pragma once

#include <optional>
#include <vector>

#include "engine/geometry/polygon.h"
#include "skeleton/pose/skeleton.h"

namespace ruxi {

// The bounding boxes that slots hold, where they are now. One whose edges cross, or that has no area, does
// not count. All places are in the skeleton's frame.
class SkeletonBounds {
  public:
    struct Box {
        const Slot* slot;
        SimplePolygon polygon;
    };

    explicit SkeletonBounds(const Skeleton& skeleton) { update(skeleton); }
    // After the skeleton has moved.
    void update(const Skeleton& skeleton);

    const std::vector<Box>& boxes() const { return boxes_; }
    // The upright box around all, or nothing.
    const std::optional<Bounds>& bounds() const { return bounds_; }
    // The first box that holds a point, or whose edges a segment meets; or nothing.
    const Box* containsPoint(Vec2 point) const;
    const Box* intersectsSegment(Vec2 from, Vec2 to) const;

  private:
    std::vector<Box> boxes_;
    std::optional<Bounds> bounds_;
};

}  // namespace ruxi
