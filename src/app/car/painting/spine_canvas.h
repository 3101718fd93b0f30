#pragma once

#include <map>
#include <memory>

#include "engine/display/canvas_texture.h"
#include "skeleton/view/spine_animation.h"
#include "strokes/shapes/poly.h"

namespace ruxi::car {

// A part of a figure with a canvas over its picture. Paint shows only on the picture, and under its lines.
class PaintablePart : public Group {
  public:
    PaintablePart(std::string picturePath, Ref<CanvasTexture> canvas);

    const Ref<CanvasTexture> canvas;
    bool isDirty = false;  // a brush has been on it

    // The dabs are in the frame of `from`.
    void paint(StampBatch dabs, const DisplayObject& from);
    Poly polygon();

  private:
    void build() override;

    std::string picturePath_;
};

// A figure whose slots with the setting "canvas=1" are paintable parts.
class SpineCanvas : public SpineAnimation {
  public:
    using Canvases = std::map<std::string, Ref<CanvasTexture>>;  // by picture

    explicit SpineCanvas(const std::string& figure,
                         std::shared_ptr<Canvases> canvases = std::make_shared<Canvases>());

    std::vector<Ref<PaintablePart>> paintableParts() const;  // back to front
    // Plays the animation "layout", if there is one, and keeps its last pose.
    void layOut();
    // Another one in the setup pose that shows the same canvases, and so all that is painted later.
    Ref<SpineCanvas> cloneIn(Group& parent) const;

  private:
    std::shared_ptr<Canvases> canvases_;
};

}  // namespace ruxi::car
