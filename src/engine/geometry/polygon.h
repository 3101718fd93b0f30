#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi {

// Where a segment meets an edge.
struct Meeting {
    Vec2 point;
    double share = 0;                // of the way along the segment
    int vertex = 0, nextVertex = 0;  // the edge's ends
};

// The first point of the segment from-to that lies on the segment a-b. A touch counts.
std::optional<Vec2> findIntersection(Vec2 from, Vec2 to, Vec2 a, Vec2 b);

// A closed figure whose edges do not cross each other, though they may touch.
// Points in line with their neighbours are left out, and all such polygons run
// the same way round; vertex numbers refer to vertices().
class SimplePolygon {
  public:
    // Nothing when fewer than 3 corners are left, or when edges cross.
    static std::optional<SimplePolygon> make(std::vector<Vec2> points);

    const std::vector<Vec2>& vertices() const { return vertices_; }
    Vec2 centroid() const;  // of the area
    // A point on the border between two neighbours belongs to one of them only: the left and lower edges of a
    // box are inside, the right and upper ones outside.
    bool contains(Vec2 point) const;
    // Where a segment meets the edges, in the order of the edges; the one that leads
    // back to the first vertex begins. A touch counts. Along an edge it is the first
    // point that both share.
    std::vector<Meeting> meetings(Vec2 from, Vec2 to) const;
    // Three vertex numbers for each of the n - 2 triangles.
    std::vector<std::uint32_t> triangles() const;

  private:
    std::vector<Vec2> vertices_;
};

// Cuts a closed figure of n points, given in either direction, into n - 2
// triangles of three point numbers each.
std::vector<std::uint32_t> triangulate(std::span<const Vec2> points);

// Whether a closed figure bulges outwards at every corner.
bool isConvex(std::span<const Vec2> points);
// The tightest convex figure around all points, running as SimplePolygon does.
std::vector<Vec2> convexHull(std::vector<Vec2> points);

// The same line with fewer of its points. It strays from the old one by the tolerance at most.
std::vector<Vec2> simplifyLine(std::span<const Vec2> points, double tolerance);

}  // namespace ruxi
