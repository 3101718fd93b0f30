#include "engine/draw/screen_picture.h"

#include <epoxy/gl.h>

#include <optional>
#include <utility>

#include "engine/base/heap.h"
#include "engine/draw/changed_area.h"
#include "engine/draw/renderer.h"

namespace ruxi {

std::optional<PixelBox> ScreenPicture::paint(int width, int height) {
    const bool isOther = picture_.width() != width || picture_.height() != height;
    if (isOther) picture_ = GlTexture(width, height);
    const Bounds all{0, 0, static_cast<double>(width), static_cast<double>(height)};
    const bool isGivingBack = takeGivingBack();
    const std::optional<Bounds> changed = isOther || isGivingBack ? all : changedArea(shown_, next_);
    if (!changed) return std::nullopt;
    render(next_, {.framebuffer = picture_.framebuffer(), .width = width, .height = height, .part = changed});
    if (isGivingBack) {  // the graphics are busy with a whole picture, which releaseFinishedPictures() needs
        releaseFinishedPictures();
        giveBackFreedMemory();
    }
    std::swap(shown_, next_);
    const PixelBox part = whole().part(*changed);
    return part.isEmpty() ? std::nullopt : std::optional(part);
}

void ScreenPicture::copyToWindow() {
    const int width = picture_.width(), height = picture_.height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, picture_.framebuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The window's first row of pixels is its lowest.
    glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

std::span<const std::uint8_t> ScreenPicture::read(const PixelBox& part) {
    const std::size_t bytes = std::size_t{4} * part.width() * part.height();
    if (rgba_.size() < bytes) rgba_.resize(bytes);
    glBindFramebuffer(GL_FRAMEBUFFER, picture_.framebuffer());
    glReadPixels(part.left, part.top, part.width(), part.height(), GL_RGBA, GL_UNSIGNED_BYTE, rgba_.data());
    return {rgba_.data(), bytes};
}

}  // namespace ruxi
