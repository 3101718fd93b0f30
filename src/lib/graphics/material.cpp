#include "lib/graphics/material.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/display/canvas_texture.h"
#include "engine/display/image.h"

namespace ruxi {

Material::Material(const std::string& texturePath, double width, double height, MaterialOptions options)
    : Rect(0, 0, width, height) {
    fill = createRepeatedMaterial(texturePath, width, height);
    const double covering = std::max(1 / fill.scaleX, 1 / fill.scaleY);
    if (options.scaleType == TextureScale::zoomEven) zoomValue_ = covering;
    if (options.scaleType == TextureScale::clamp) zoomValue_ = std::max(covering, 1.0);
    fill.scaleX *= zoomValue_;
    fill.scaleY *= zoomValue_;
    fill.x = options.offset.x / zoomValue_;
    fill.y = options.offset.y / zoomValue_;
}

Fill Material::createRepeatedMaterial(const std::string& texturePath, double width, double height) {
    const std::optional<PictureSize> size = recordedSize(texturePath);
    if (!size) throw ProgramError("cannot find [" + texturePath + "] in image info data");
    Fill fill = Picture(loadTexture(texturePath, Folder::resource, {.repeat = true}));
    fill.scaleX = size->width / width;
    fill.scaleY = size->height / height;
    return fill;
}

Ref<Rect> Material::createSpriteByMat() const {
    const Ref<Rect> sprite = new Rect(0, 0, width(), height());
    sprite->fill = fill;
    return sprite;
}

CompositeMaterial::CompositeMaterial(const std::string& texturePath, const std::string& imagePath,
                                     double width, double height, MaterialOptions options)
    : Rect(0, 0, width, height) {
    fill = createRepeatedMaterial(texturePath, imagePath, width, height, options);
}

// Both pictures of a composite fill share one scale and offset, so the material is drawn first.
Fill CompositeMaterial::createRepeatedMaterial(const std::string& texturePath, const std::string& imagePath,
                                               double width, double height, MaterialOptions options) {
    const Ref<CanvasTexture> pattern = new CanvasTexture(width, height);
    pattern->draw(new Material(texturePath, width, height, options));
    pattern->invalidate();
    return Fill::composite(imagePath, pattern);
}

}  // namespace ruxi
