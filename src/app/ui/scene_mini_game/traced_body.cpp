/*
 * Cuts the traced outline of a picture into triangles and makes one physics fixture from each: a
 * copy of the given material in which the shape alone is replaced.
 */
#include "app/ui/scene_mini_game/traced_body.h"

#include "strokes/shapes/poly.h"

namespace ruxi::mini_game {

std::vector<physics::Fixture> traceFixtures(const std::string& picture, const Ref<DisplayObject>& object,
                                            const physics::Fixture& material) {
    constexpr double coarseness = 8;
    std::vector<physics::Fixture> fixtures;
    for (const auto& corners : Poly::createByImage(picture, coarseness, object).toTriangles(*object)) {
        fixtures.push_back(material);
        fixtures.back().shape = physics::PolygonShape{{corners.begin(), corners.end()}};
    }
    return fixtures;
}

}  // namespace ruxi::mini_game
