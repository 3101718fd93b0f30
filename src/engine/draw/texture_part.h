#pragma once

#include "engine/draw/sheet.h"

namespace ruxi {

// Below half its size a picture needs mipmaps to look smooth.
// `shown` is its side on the screen in pixels, squared.
inline bool isShownSmall(double shown, double texels) {
    return shown < 0.45 * 0.45 * texels * texels;
}
// How often it is halved until it need not be shown small.
inline int halvingsFor(double shown, double texels) {
    int count = 0;
    for (; texels >= 2 && isShownSmall(shown, texels); texels /= 2) ++count;
    return count;
}

// A part of a file's picture as a picture of its own, shared by all who show it.
// Nothing for pictures that change.
Ref<Texture> textureOfPart(const Ref<Texture>& texture, const TextureArea& area);

}  // namespace ruxi
