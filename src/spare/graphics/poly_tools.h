#pragma once

#include <vector>

#include "engine/display/mesh.h"
#include "strokes/shapes/poly.h"

namespace ruxi::spare {

// A figure together with a strip along each of its edges.
struct ExtraTouchArea {
    std::vector<Poly> arrays;  // the figure first

    bool contains(Vec2 point) const;
};
// The strips are `offset` wide. A negative one lays them outside, which makes the figure easier to hit.
ExtraTouchArea createExtraTouchArea(const Poly& poly, const Ref<DisplayObject>& target, double offset);

// The figure's triangles, in its target's frame. Texture coordinates run over the usable screen.
struct PolyMesh {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
};
PolyMesh convertToMesh(const Poly& poly);

// For developers: a figure as it lies on the screen now, in a new group on the stage.
// Dots on its corners, which appear one after the other and so show their order.
Ref<Group> debugDraw(const Poly& poly, const Colour& colour = {1, 0, 0, 0.2}, double radius = 5);
// Its area, for five seconds.
Ref<Group> debugDrawMesh(const Poly& poly, const Colour& colour = {1, 0, 0, 0.3});

}  // namespace ruxi::spare
