#pragma once

#include "engine/draw/sheet.h"

namespace ruxi {

// Below half its size a picture needs mipmaps to look smooth.
// `shown` is its side on the screen in pixels, squared.
inline bool isShownSmall(double shown, double texels) {
    return shown < 0.45 * 0.45 * texels * texels;
}

// A part of a file's picture as a picture of its own, shared by all who show it.
// Nothing for pictures that change.
Ref<Texture> textureOfPart(const Ref<Texture>& texture, const TextureArea& area);

}  // namespace ruxi
