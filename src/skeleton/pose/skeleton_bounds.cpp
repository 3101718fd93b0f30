/*
 * Gathers the bounding boxes that a skeleton's slots hold as polygons, with one upright box around
 * them, and answers hit questions from these. The answers are as old as the last update(), and
 * each box points at its slot, so the skeleton must outlive them.
 */
#include "skeleton/pose/skeleton_bounds.h"

#include <algorithm>

namespace ruxi {

void SkeletonBounds::update(const Skeleton& skeleton) {
    boxes_.clear();
    bounds_.reset();
    for (const Slot& slot : skeleton.slots) {
        if (!slot.attachment || slot.attachment->type != AttachmentType::boundingBox) continue;
        std::optional<SimplePolygon> polygon = SimplePolygon::make(skeleton.worldVertices(slot));
        if (!polygon) continue;
        for (const Vec2 corner : polygon->vertices())
            bounds_ = bounds_.value_or(Bounds{corner.x, corner.y, corner.x, corner.y}).united(corner);
        boxes_.push_back({&slot, *std::move(polygon)});
    }
}

const SkeletonBounds::Box* SkeletonBounds::containsPoint(Vec2 point) const {
    // Goes by the order of the slots, not by the draw order.
    const auto found =
        std::ranges::find_if(boxes_, [point](const Box& box) { return box.polygon.contains(point); });
    return found == boxes_.end() ? nullptr : &*found;
}

const SkeletonBounds::Box* SkeletonBounds::intersectsSegment(Vec2 from, Vec2 to) const {
    const auto found = std::ranges::find_if(
        boxes_, [from, to](const Box& box) { return !box.polygon.meetings(from, to).empty(); });
    return found == boxes_.end() ? nullptr : &*found;
}

}  // namespace ruxi
