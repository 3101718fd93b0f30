#include "engine/draw/screen_picture.h"

#include <epoxy/gl.h>

#include <optional>
#include <utility>

#include "engine/draw/changed_area.h"
#include "engine/draw/renderer.h"

namespace ruxi {

bool ScreenPicture::paint(int width, int height) {
    const bool isOther = picture_.width() != width || picture_.height() != height;
    if (isOther) picture_ = GlTexture(width, height);
    const Bounds all{0, 0, static_cast<double>(width), static_cast<double>(height)};
    const std::optional<Bounds> changed = isOther ? all : changedArea(shown_, next_);
    if (!changed) return false;
    render(next_, {.framebuffer = picture_.framebuffer(), .width = width, .height = height, .part = changed});
    std::swap(shown_, next_);
    return true;
}

void ScreenPicture::copyToWindow() {
    const int width = picture_.width(), height = picture_.height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture_.framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The window's first row of pixels is its lowest.
    glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace ruxi
