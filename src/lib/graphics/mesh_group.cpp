#include "lib/graphics/mesh_group.h"

namespace ruxi {

MeshGroup::MeshGroup(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices, Fill fill)
    : mesh_(new Mesh(std::move(vertices), std::move(indices))), centre_(mesh_->vertexOffset()) {
    mesh_->fill = std::move(fill);
    insert(mesh_);
    x = centre_.x;
    y = centre_.y;
}

void MeshGroup::setVertices(std::span<const Vec2> points) {
    if (points.size() != mesh_->vertices().size())
        throw ProgramError(idText() + " has " + std::to_string(mesh_->vertices().size()) + " vertices, not " +
                           std::to_string(points.size()));
    if (points.empty()) return;
    Bounds box{points[0].x, points[0].y, points[0].x, points[0].y};
    for (int i = 0; i < static_cast<int>(points.size()); ++i) {
        const MeshVertex& old = mesh_->vertices()[i];
        mesh_->setVertex(i, {points[i].x, points[i].y, old.u, old.v});
        box = box.united(points[i]);
    }
    const Vec2 place = transform().apply(box.centre() - centre_);
    centre_ = box.centre();
    x = place.x;
    y = place.y;
    // A scaled mesh grows about its present middle.
    mesh_->x = (mesh_->vertexOffset().x - centre_.x) * mesh_->xScale;
    mesh_->y = (mesh_->vertexOffset().y - centre_.y) * mesh_->yScale;
}

Bounds MeshGroup::getMeshBounds() const {
    const Transform toContent = mesh_->contentTransform();
    std::optional<Bounds> box;
    for (const MeshVertex& vertex : mesh_->vertices()) {
        const Vec2 point = toContent.apply(Vec2{vertex.x, vertex.y} - mesh_->vertexOffset());
        box = box ? box->united(point) : Bounds{point.x, point.y, point.x, point.y};
    }
    return box.value_or(contentBounds());
}

Ref<Mesh> MeshGroup::cloneMesh() const {
    return new Mesh({mesh_->vertices().begin(), mesh_->vertices().end()}, mesh_->indices());
}

}  // namespace ruxi
