/*
 * Builds a cut-out part in layers: shadow, paper, overlay, and a canvas masked by the picture's
 * silhouette. The constructor fixes size and outline from the picture, while build() makes the
 * canvas, so painting and saving have to wait for it. Filling swaps only the paper's fill, so a
 * painting outlives a change of paper.
 */
#include "spare/free_morphing/cut_part.h"

#include "app/courses/morphing_config.h"
#include "spare/skeletons/dotted_contour.h"
#include "strokes/shapes/shadow.h"

namespace ruxi::spare {

namespace {

// Needs a recorded size; CutoffManager's constructor drops the parts that have none.
Vec2 sizeOf(const std::string& imagePath) {
    const PictureSize size = *recordedSize(imagePath);
    return {size.width, size.height};
}

Mask silhouetteOf(const std::string& imagePath, Vec2 size) {
    const Ref<CanvasTexture> texture = new CanvasTexture(size.x, size.y);
    const Ref<Rect> white(new Rect(0, 0, size.x, size.y));
    // With srcAtop the white lands only where the picture has pixels, so the picture must be drawn
    // first.
    white->fill.blendMode = BlendMode::srcAtop;
    texture->draw(new Image(Picture(imagePath), size.x, size.y));
    texture->draw(white);
    texture->invalidate();
    return {.texture = texture, .width = size.x, .height = size.y};
}

}  // namespace

// Members are initialised in the order of their declaration: the record needs the path, the paper
// needs the record's size, and the outline needs path and paper.
CutPart::CutPart(std::string imagePath, std::string paintingFile)
    : imagePath_(std::move(imagePath)),
      record_{.isAcurrateCut = true, .wh = sizeOf(imagePath_), .paintPath = std::move(paintingFile)},
      paper_(new Rect(0, 0, record_.wh.x, record_.wh.y)),
      outline_(outlineOf(imagePath_, paper_)) {}

void CutPart::build() {
    const Vec2 size = record_.wh;
    createIn<Shadow>(*this, Picture(imagePath_), size.x, size.y);
    insert(paper_);
    addOverlay(*this, imagePath_);
    canvas_ = createIn<TestCanvas>(*this, {.width = size.x, .height = size.y});
    canvas_->view()->setMask(silhouetteOf(imagePath_, size));
}

void CutPart::fill(const std::string& textureName) {
    const std::optional<std::string> texture = morphing::findTexture(textureName);
    if (!texture) return;
    paper_->fill = exactCutFill(*texture, imagePath_);
    // The name is kept rather than the path, since a reopened document looks it up again.
    record_.textureFile = textureName;
}

void CutPart::restorePainting(const std::string& path) {
    const Ref<Image> painting =
        createImageFromFile(path, Folder::documents, PictureSize{record_.wh.x, record_.wh.y});
    if (!painting) return;
    canvas_->insert(painting);  // its size is in the canvas's units
    canvas_->paint(painting, canvas_->localToContent({}));
}

}  // namespace ruxi::spare
