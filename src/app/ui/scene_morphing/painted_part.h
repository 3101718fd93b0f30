#pragma once

#include <memory>
#include <string>

#include "app/courses/spine_role.h"
#include "app/ui/scene_morphing/morph_document.h"
#include "strokes/canvas/test_canvas.h"
#include "strokes/shapes/poly.h"

namespace ruxi::morphing {

// A part of a still character that can be filled with a texture and drawn on: its picture, the
// outline of that, and a canvas over it.
class PaintedPart {
  public:
    // The part must show a picture. The canvas takes no strokes at first.
    PaintedPart(const SpineRole& role, const RolePart& part, std::shared_ptr<BaseBrush> brush);

    Shape& picture() const { return *picture_; }
    TestCanvas& canvas() const { return *canvas_; }
    bool contains(Vec2 place) const { return shape_.contains(place); }

    // What a document keeps of it, beside its painting.
    const SavedPart& info() const { return info_; }
    // The picture keeps its shape and takes on the pattern. Returns false, and changes nothing, for an
    // unknown texture and for the one that it has.
    bool fill(const std::string& textureName);
    DocumentFile getPaint() const;
    // Takes name, fill and painting from the document in that folder.
    void restore(const SavedPart& saved, const std::string& dataDir);

  private:
    std::string imagePath_;
    Ref<Shape> picture_;
    Poly shape_;
    Ref<TestCanvas> canvas_;
    SavedPart info_;
};

}  // namespace ruxi::morphing
