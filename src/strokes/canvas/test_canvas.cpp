#include "strokes/canvas/test_canvas.h"

#include "engine/display/image.h"

namespace ruxi {

void TestCanvas::pushTexture() {
    texture()->removeAll();  // its list holds a picture of the stand-in, which is about to change
    standInTexture->removeAll();
    standInTexture->redraw();
    standInView->alpha = brush().totalAlpha;
    standInView->isVisible = true;
}

void TestCanvas::popTexture() {
    if (brush().isEraserMode()) return;
    standInView->isVisible = false;
    const Ref<Image> stroke = new Image(standInTexture, standInTexture->width(), standInTexture->height());
    stroke->alpha = brush().totalAlpha;
    texture()->draw(stroke);
    texture()->invalidate();
}

}  // namespace ruxi
