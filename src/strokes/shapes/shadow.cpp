#include "strokes/shapes/shadow.h"

namespace ruxi {

namespace {

constexpr double margin = 8;  // for the soft edge
constexpr double shift = 2;

}  // namespace

Shadow::Shadow(const Picture& picture, double width, double height)
    : Shadow(new Image(picture, width, height)) {}

Shadow::Shadow(const Ref<DisplayObject>& object, double pixelScale)
    : texture_(new CanvasTexture(object->contentWidth() + 2 * margin, object->contentHeight() + 2 * margin,
                                 pixelScale)) {
    const Vec2 centre = object->contentBounds().centre();
    object->x -= centre.x;
    object->y -= centre.y;
    texture_->draw(object);
    texture_->invalidate();
}

void Shadow::build() {
    for (const double side : {-shift, shift}) {
        const auto copy = createIn<Rect>(*this, side, side, texture_->width(), texture_->height());
        copy->fill = Picture(texture_);
        copy->fill.effect = "filter.custom.fast_blur";
    }
}

}  // namespace ruxi
