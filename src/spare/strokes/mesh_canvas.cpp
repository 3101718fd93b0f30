/*
 * Hides the canvas's own view and fills a mesh with its texture, so that the painting is seen on
 * the mesh instead.
 */
#include "spare/strokes/mesh_canvas.h"

namespace ruxi::spare {

MeshCanvas::MeshCanvas(double width, double height, std::vector<MeshVertex> vertices,
                       std::vector<std::uint32_t> indices)
    : BaseCanvas({width, height}), mesh_(new Mesh(std::move(vertices), std::move(indices))) {}

void MeshCanvas::build() {
    BaseCanvas::build();
    view()->isVisible = false;
    mesh_->fill = Picture(texture());
    insert(mesh_);
}

}  // namespace ruxi::spare
