/*
 * Builds fixtures for an outline by cutting it into triangles, one fixture for each; an ellipse is
 * first turned into a ring of corners and then goes the same way.
 */
#include "lib/physics/shape_helper.h"

#include "engine/base/error.h"
#include "engine/geometry/polygon.h"

namespace ruxi::shape_helper {

std::vector<physics::Fixture> triangulate(std::span<const Vec2> points, const physics::Fixture& material) {
    const std::vector<std::uint32_t> corners = ruxi::triangulate(points);
    std::vector<physics::Fixture> fixtures(corners.size() / 3, material);
    // Three corner numbers make one triangle, so 12 of them give 4 fixtures. They are put in
    // backwards, which reverses the triangle's winding.
    for (std::size_t i = 0; i < fixtures.size(); ++i)
        fixtures[i].shape = physics::PolygonShape{
            {points[corners[3 * i + 2]], points[corners[3 * i + 1]], points[corners[3 * i]]}};
    return fixtures;
}

std::vector<physics::Fixture> newEllipse(Vec2 centre, double width, double height,
                                         const physics::Fixture& material, double intensity) {
    // A step of 0 or less would keep the loop below from reaching its end.
    if (!(intensity > 0)) throw ProgramError("an ellipse needs an angle above 0 between its corners");
    std::vector<Vec2> points;
    // At 0.5, i runs from 0 to 12, as 12 * 0.5 = 6 is still below 6.28: 13 corners.
    for (int i = 0; i * intensity <= 2 * pi; ++i)
        points.push_back(centre +
                         Vec2{width / 2 * std::cos(i * intensity), -height / 2 * std::sin(i * intensity)});
    return triangulate(points, material);
}

}  // namespace ruxi::shape_helper
