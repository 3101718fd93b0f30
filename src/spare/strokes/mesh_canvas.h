#pragma once

#include "engine/display/mesh.h"
#include "strokes/canvas/base_canvas.h"

namespace ruxi::spare {

// A canvas whose painting is shown on a mesh, and bends when the mesh's vertices are moved. It
// takes no touches until it is given a brush; they paint as on the unbent mesh.
class MeshCanvas : public BaseCanvas {
  public:
    MeshCanvas(double width, double height, std::vector<MeshVertex> vertices,
               std::vector<std::uint32_t> indices = {});

    Mesh& mesh() { return *mesh_; }

  protected:
    void build() override;

  private:
    Ref<Mesh> mesh_;
};

}  // namespace ruxi::spare
