#pragma once

#include <span>

#include "engine/display/group.h"
#include "engine/display/mesh.h"

namespace ruxi {

// A group around a mesh that changes its shape. The group's origin stays in the
// middle of the mesh, whatever its vertices do, so that it turns and scales about
// its centre. A new one shows its vertices where they are given.
class MeshGroup : public Group {
  public:
    MeshGroup(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices, Fill fill = {});

    // For its fill and tint.
    Mesh& mesh() { return *mesh_; }

    // New places of all vertices, in the frame in which the first were given. The
    // group goes along, so that no vertex shows anywhere else than it should.
    void setVertices(std::span<const Vec2> points);

    // The box around its vertices on the screen; tight also when the group is turned.
    Bounds getMeshBounds() const;
    // A plain mesh of the present shape, in no group.
    Ref<Mesh> cloneMesh() const;

  private:
    Ref<Mesh> mesh_;
    Vec2 centre_;  // of the vertices, in the frame in which they are given
};

}  // namespace ruxi
