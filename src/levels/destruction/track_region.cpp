/*
 * Turns the fixtures of a track, or its drawn ground, into one region. Points go from their own
 * object's frame to content coordinates, then into the track's frame, and are scaled last.
 */
#include "levels/destruction/track_region.h"

namespace ruxi::levels {

namespace {

FixtureData groundOf(const GodotBezierTrack& track) {
    FixtureData ground{track.ground, {}, track.ground->indices()};
    for (const MeshVertex& vertex : track.ground->vertices())
        ground.vertices.push_back(Vec2{vertex.x, vertex.y} - track.ground->vertexOffset());
    return ground;
}

}  // namespace

Region regionOf(const GodotBezierTrack& track, Vec2 scale) {
    // The ground also stands in for the fixtures of an open track, even when it has some.
    const bool takesGround = track.ground && (track.lhFixture.empty() || !track.godotData.isClosed);
    const Transform fromContent =
        Transform::place(0, 0, 0, scale.x, scale.y) * track.contentTransform().inverse();
    std::vector<Region::Ring> figures;
    for (const FixtureData& data : takesGround ? std::vector{groundOf(track)} : track.lhFixture) {
        const Transform frame = fromContent * data.coordinate->contentTransform();
        Region::Ring points;
        for (const Vec2 vertex : data.vertices) points.push_back(frame.apply(vertex));
        if (data.indices.empty()) figures.push_back(points);
        // Three indices make a triangle and leftovers are ignored: 7 indices give two triangles.
        // Without indices the points form one ring.
        for (std::size_t i = 0; i + 2 < data.indices.size(); i += 3)
            figures.push_back(
                {points[data.indices[i]], points[data.indices[i + 1]], points[data.indices[i + 2]]});
    }
    return Region::of(figures);
}

}  // namespace ruxi::levels
