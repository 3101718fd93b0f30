/*
 * Builds a band of separate segments, each with a solid core and two soft edges that fade out
 * through the fill picture. The last edge is kept between calls, so the next piece joins on
 * without a gap until the line is ended.
 */
#include "strokes/line/line_strip.h"

namespace ruxi {

namespace {

// Opaque at (1, 1), transparent at (0, 0).
constexpr const char* defaultFill = "assets/images/brushes/color.png";
constexpr double solid = 1, zero = 0, samePlace = 0.0001;
// Of the eight vertices of a segment: two for the core, then two for each soft edge.
constexpr std::uint32_t triangles[] = {0, 1, 2, 1, 2, 3, 4, 0, 5, 0, 5, 2, 1, 6, 3, 6, 3, 7};

}  // namespace

Ref<Mesh> LineStrip::extend(std::span<const Vec2> points, double halfWidth, const Colour& colour) {
    if (points.empty()) return nullptr;
    // With a half width of 10 and a soft edge of 3 the rim lies at 13; with a half width of 2 it
    // lies at 4.
    const double outer = halfWidth + std::min(overDraw, halfWidth);
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    Vec2 from = points.front();
    for (const Vec2 to : points) {
        const Vec2 way = to - from;
        // The starting point stays where it is, so tiny moves add up until they count. This also
        // keeps the division by the length below away from zero.
        if (std::abs(way.x) < samePlace && std::abs(way.y) < samePlace) continue;
        const Vec2 normal = Vec2{-way.y, way.x} * (1 / way.length());
        const auto edgeAt = [&](Vec2 point) {
            return Edge{point + normal * halfWidth, point - normal * halfWidth, point + normal * outer,
                        point - normal * outer};
        };
        // A kept edge replaces the computed one, even if the line has turned since.
        const Edge start = lastEdge_.value_or(edgeAt(from)), end = edgeAt(to);
        const auto first = static_cast<std::uint32_t>(vertices.size());
        for (const std::uint32_t index : triangles) indices.push_back(first + index);
        // The order of these eight vertices must match the triangle table: core 0 to 3, left rim 4
        // and 5, right rim 6 and 7.
        for (const Vec2 core : {start.left, start.right, end.left, end.right})
            vertices.push_back({core.x, core.y, solid, solid});
        for (const Vec2 rim : {start.outerLeft, end.outerLeft, start.outerRight, end.outerRight})
            vertices.push_back({rim.x, rim.y, zero, zero});
        lastEdge_ = end;
        from = to;
    }
    if (vertices.empty()) return nullptr;
    const Ref<Mesh> mesh(new Mesh(std::move(vertices), std::move(indices), true));
    mesh->fill = Picture(defaultFill);
    mesh->setFillColor(colour);
    return mesh;
}

}  // namespace ruxi
