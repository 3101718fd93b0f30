#pragma once

#include <string>

#include "app/courses/cutout.h"
#include "app/drawings/document_writer.h"
#include "strokes/canvas/test_canvas.h"
#include "strokes/shapes/poly.h"

namespace ruxi::spare {

// A piece of paper in the shape of a part's picture, with a shadow, and a canvas that shows only on the
// paper.
class CutPart : public Group {
  public:
    // The picture must have a recorded size. `paintingFile` names its painting in a document.
    CutPart(std::string imagePath, std::string paintingFile);

    // By a texture's name. An unknown one changes nothing.
    void fill(const std::string& textureName);
    const Poly& outline() const { return outline_; }
    // Takes no touches by itself, since it is larger than the paper.
    TestCanvas& canvas() const { return *canvas_; }

    const Cutout& record() const { return record_; }
    DocumentFile getPaint() const { return {record_.paintPath, capturePixels(*canvas_->texture())}; }
    void restorePainting(const std::string& path);

  protected:
    void build() override;

  private:
    std::string imagePath_;
    Cutout record_;
    Ref<Rect> paper_;
    Poly outline_;
    Ref<TestCanvas> canvas_;
};

}  // namespace ruxi::spare
