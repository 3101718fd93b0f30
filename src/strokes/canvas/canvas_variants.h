#pragma once

#include <span>

#include "engine/display/mesh.h"
#include "strokes/canvas/base_canvas.h"

namespace ruxi {

// Every canvas paints into a texture.
using RenderTextureCanvas = BaseCanvas;

// Shows a list of points as one stroke: samples of brushes are made with it. It
// takes no touches; its owner sets up brush().
class ShapeCanvas : public BaseCanvas {
  public:
    ShapeCanvas(double width, double height);

    // Goes on from the points of the last call, until they are cleared.
    void drawShape(std::span<const Vec2> points);
    void clearPoints() { stroke_ = nullptr; }
    // One dab.
    void drawMeshElement(double x, double y);

  private:
    Ref<CanvasStroke> stroke_;
};

// Shows its picture on a mesh, whose vertices its owner may move.
class MeshCanvas : public BaseCanvas {
  public:
    MeshCanvas(double width, double height, std::vector<MeshVertex> vertices,
               std::vector<std::uint32_t> indices = {});

    const Ref<Mesh>& mesh() const { return mesh_; }

  protected:
    void build() override;

  private:
    Ref<Mesh> mesh_;
};

// Lays a whole stroke down at the brush's total opacity, however its dabs
// overlap: between pushTexture() and popTexture() strokes go onto a layer above
// the picture.
class TestCanvas : public BaseCanvas {
  public:
    explicit TestCanvas(CanvasOptions options);

    void pushTexture();
    void popTexture();
};

}  // namespace ruxi
