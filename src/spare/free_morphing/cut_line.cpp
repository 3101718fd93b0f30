/*
 * Takes the outline points near a straight finger move out of the uncut list, so each is handed
 * back once.
 */
#include "spare/free_morphing/cut_line.h"

#include <algorithm>

namespace ruxi::spare {

namespace {

double distanceToSegment(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    // A resting finger gives from == to, where the division would be 0 / 0.
    const double share = from == to ? 0 : std::clamp(dot(point - from, way) / dot(way, way), 0.0, 1.0);
    return distance(point, from + way * share);
}

}  // namespace

std::vector<Vec2> CutLine::pass(Vec2 from, Vec2 to) {
    // The points out of reach move to the front; the returned range is the tail to copy and erase.
    const auto near = std::ranges::partition(
        uncut_, [from, to](Vec2 point) { return distanceToSegment(point, from, to) > reach; });
    std::vector<Vec2> cut(near.begin(), near.end());
    uncut_.erase(near.begin(), near.end());
    return cut;
}

}  // namespace ruxi::spare
