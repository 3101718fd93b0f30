#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/display/shape.h"
#include "engine/draw/painter.h"

namespace ruxi {

struct MeshVertex {
    double x = 0, y = 0;
    double u = 0, v = 0;  // handed to the fill unchanged; may lie outside 0 to 1
};

// Triangles with a texture coordinate for every vertex. The origin is the
// centre of the box around the vertices it was made from.
class Mesh : public Shape {
  public:
    // Without indices every three vertices are a triangle. `absolute` places
    // the mesh so that every vertex shows at its given coordinates.
    Mesh(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices = {}, bool absolute = false);

    // Moving a new mesh by this shows its vertices at their given coordinates.
    Vec2 vertexOffset() const { return offset_; }

    // Vertices are read and changed in the frame they were first given in. The
    // triangles and the vertex offset stay, the bounds follow.
    std::span<const MeshVertex> vertices() const { return vertices_; }
    const std::vector<std::uint32_t>& indices() const { return indices_; }
    void setVertex(int index, const MeshVertex& vertex);
    void setVertices(std::span<const MeshVertex> vertices);

    double width() const override;
    double height() const override;
    void setSize(double, double) override {}
    std::optional<Bounds> localBounds() const override;
    const char* kind() const override { return "mesh"; }
    bool covers(Vec2 point) const override;

  protected:
    void draw(Painter& painter) override;

  private:
    void update(int index);

    std::vector<MeshVertex> vertices_;
    std::vector<PaintPoint> points_;  // the same, about the origin
    std::vector<std::uint32_t> indices_;
    Vec2 offset_;
    mutable std::optional<Bounds> box_;  // until a vertex changes
};

// A closed figure through the given points, filled or only outlined. Placed like
// a mesh.
class Polygon : public Shape {
  public:
    using Options = std::vector<Vec2>;
    explicit Polygon(std::vector<Vec2> points, bool absolute = false);

    Vec2 vertexOffset() const { return offset_; }
    const std::vector<Vec2>& points() const { return points_; }  // about the origin

    double width() const override;
    double height() const override;
    void setSize(double, double) override {}
    std::optional<Bounds> localBounds() const override;
    const char* kind() const override { return "polygon"; }
    bool covers(Vec2 point) const override;

  protected:
    void draw(Painter& painter) override;

  private:
    std::vector<Vec2> points_;
    std::vector<std::uint32_t> indices_;
    Vec2 offset_;
    Bounds box_;
};

}  // namespace ruxi
