#include "engine/draw/gl_texture.h"

#include <epoxy/gl.h>

#include <utility>

#include "engine/draw/graphics.h"
#include "engine/draw/smaller_copies.h"

namespace ruxi {

namespace {
std::size_t allBytes = 0;
}

GlTexture::GlTexture(int width, int height, const void* rgba) : width_(width), height_(height) {
    begin();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    allBytes += bytes();
}

// The driver is told at once how much memory it takes: fresh memory costs more than the copying.
GlTexture::GlTexture(const RawPicture& picture, std::span<const RawPicture> smallerCopies)
    : width_(picture.width), height_(picture.height), hasMipmaps_(true) {
    begin();
    glTexStorage2D(GL_TEXTURE_2D, static_cast<int>(smallerCopies.size()) + 1, GL_RGBA8, width_, height_);
    const auto fill = [](int level, const RawPicture& copy) {
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, copy.width, copy.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        copy.rgba.data());
    };
    fill(0, picture);
    for (int level = 1; const RawPicture& copy : smallerCopies) fill(level++, copy);
    allBytes += bytes();
}

void GlTexture::begin() {
    needGraphics();
    opening_ = graphicsOpening();
    glGenTextures(1, &name_);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

GlTexture& GlTexture::operator=(GlTexture&& other) noexcept {
    std::swap(name_, other.name_);
    std::swap(framebuffer_, other.framebuffer_);
    std::swap(width_, other.width_);
    std::swap(height_, other.height_);
    std::swap(opening_, other.opening_);
    std::swap(hasMipmaps_, other.hasMipmaps_);
    return *this;
}

GlTexture::~GlTexture() {
    if (!name_) return;
    allBytes -= bytes();
    if (opening_ != graphicsOpening()) return;  // it went with the window
    if (framebuffer_) glDeleteFramebuffers(1, &framebuffer_);
    glDeleteTextures(1, &name_);
}

unsigned GlTexture::framebuffer() {
    if (framebuffer_) return framebuffer_;
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_, 0);
    return framebuffer_;
}

void GlTexture::clear() {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GlTexture::copyFrom(GlTexture& source, int x, int y) {
    glBindFramebuffer(GL_FRAMEBUFFER, source.framebuffer());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x, y, width_, height_);
}

void GlTexture::copyInto(GlTexture& target, Vec2 place, const Bounds& part) {
    const int x = static_cast<int>(part.xMin), y = static_cast<int>(part.yMin);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, target.name_);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x, y, x - static_cast<int>(place.x), y - static_cast<int>(place.y),
                        static_cast<int>(part.width()), static_cast<int>(part.height()));
}

RawPicture GlTexture::read() {
    RawPicture whole{width_, height_, {}};
    whole.rgba.resize(std::size_t{4} * width_ * height_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, whole.rgba.data());
    return whole;
}

void GlTexture::makeMipmaps() {
    if (!hasMipmaps_ && isDrawnInSoftware()) {
        const RawPicture whole = read();
        *this = GlTexture(whole, smallerCopies(whole));
        return;
    }
    allBytes -= bytes();
    hasMipmaps_ = true;
    allBytes += bytes();
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glGenerateMipmap(GL_TEXTURE_2D);
}

std::size_t GlTexture::bytes() const {
    const std::size_t plain = std::size_t{4} * width_ * height_;
    return hasMipmaps_ ? plain + plain / 3 : plain;
}

std::size_t GlTexture::totalBytes() {
    return allBytes;
}

}  // namespace ruxi
