/*
 * Makes, copies and frees GL textures and keeps a running total of the memory they take. A new
 * texture goes through begin(), which opens a context if there is none and notes the number of
 * that opening; the destructor compares this number before it touches GL. Storage is either one
 * plain size or, from withRoom(), fixed space for the smaller copies too, and makeMipmaps() moves
 * a plain texture over to the second kind. Smaller copies are painted with the ordinary Painter
 * and render().
 */
#include "engine/draw/gl_texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <iterator>
#include <utility>

#include "engine/draw/graphics.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"

namespace ruxi {

namespace {

// Counted by bytes(), so a texture's size and hasRoom_ must be the same when it is freed as when
// it was made.
std::size_t allBytes = 0;

// One of the sizes of a picture, as a picture of its own.
class OneSize final : public Texture {
  public:
    // Borrows the GL name and frees nothing, so it must not be used after its GlTexture is gone.
    OneSize(unsigned name, int width, int height) : name_(name), width_(width), height_(height) {}
    int pixelWidth() override { return width_; }
    int pixelHeight() override { return height_; }
    unsigned glName() override { return name_; }

  private:
    unsigned name_;
    int width_, height_;
};

// Mesa 22.3 without a graphics card may copy a picture while its last triangles are still being painted.
void finishBeforeCopy() {
    if (isDrawnInSoftware()) finishRendering();
}

}  // namespace

GlTexture::GlTexture(int width, int height, const void* rgba) : width_(width), height_(height) {
    begin();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    allBytes += bytes();
}

GlTexture::GlTexture(const RawPicture& picture, std::span<const RawPicture> smallerCopies)
    : GlTexture(withRoom(picture.width, picture.height)) {
    // Uploads to whatever is bound, which is still the texture that begin() made.
    const auto fill = [](int level, const RawPicture& copy) {
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, copy.width, copy.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        copy.rgba.data());
    };
    fill(0, picture);
    // The copies must come in order, half the size first, as their position gives the level.
    for (const RawPicture& copy : smallerCopies) fill(++mipmaps_, copy);
}

// The driver is told at once how much memory it takes: fresh memory costs more than the copying.
GlTexture GlTexture::withRoom(int width, int height) {
    GlTexture texture;
    texture.width_ = width;
    texture.height_ = height;
    texture.hasRoom_ = true;
    texture.begin();
    // One level for each halving down to 1: 256 by 100 has a bit width of 9, for 256, 128 … 1.
    glTexStorage2D(GL_TEXTURE_2D, std::bit_width(static_cast<unsigned>(std::max(width, height))), GL_RGBA8,
                   width, height);
    allBytes += texture.bytes();
    return texture;
}

void GlTexture::begin() {
    needGraphics();
    // Comes after needGraphics(), which may open the context and so change the number.
    opening_ = graphicsOpening();
    glGenTextures(1, &name_);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    // GL's default filter reads mipmaps, and a texture without them would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

// Swaps, so the old texture passes to `other` and is freed with it. The move constructor relies on
// this one starting out empty.
GlTexture& GlTexture::operator=(GlTexture&& other) noexcept {
    std::swap(name_, other.name_);
    std::swap(framebuffers_, other.framebuffers_);
    std::swap(width_, other.width_);
    std::swap(height_, other.height_);
    std::swap(opening_, other.opening_);
    std::swap(hasRoom_, other.hasRoom_);
    std::swap(mipmaps_, other.mipmaps_);
    return *this;
}

GlTexture::~GlTexture() {
    if (!name_) return;
    // Comes before the check below, as the memory is gone in either case.
    allBytes -= bytes();
    if (opening_ != graphicsOpening()) return;  // it went with the window
    glDeleteFramebuffers(static_cast<int>(framebuffers_.size()), framebuffers_.data());
    glDeleteTextures(1, &name_);
}

// The framebuffer is bound on return only when it was just made, so callers bind it themselves.
unsigned GlTexture::framebuffer(int copy) {
    if (std::ssize(framebuffers_) <= copy) framebuffers_.resize(copy + 1);
    unsigned& framebuffer = framebuffers_[copy];
    if (framebuffer) return framebuffer;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_, copy);
    return framebuffer;
}

void GlTexture::clear() {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GlTexture::copyFrom(GlTexture& source, int x, int y) {
    finishBeforeCopy();
    glBindFramebuffer(GL_FRAMEBUFFER, source.framebuffer());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, name_);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x, y, width_, height_);
}

void GlTexture::copyInto(GlTexture& target, Vec2 place, const Bounds& part) {
    finishBeforeCopy();
    const int x = static_cast<int>(part.xMin), y = static_cast<int>(part.yMin);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, target.name_);
    // The source is counted from this picture's place: at place (10, 20) the part's corner (15,
    // 20) reads pixel (5, 0).
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x, y, x - static_cast<int>(place.x), y - static_cast<int>(place.y),
                        static_cast<int>(part.width()), static_cast<int>(part.height()));
}

void GlTexture::makeMipmaps(int count) {
    if (mipmaps_ >= count) return;
    if (!hasRoom_) {
        // The assignment below resets mipmaps_ to 0, and `next` then frees the old texture at the
        // end of the block.
        GlTexture next = withRoom(width_, height_);
        next.copyFrom(*this);
        *this = std::move(next);
    }
    while (mipmaps_ < count) renewMipmap(++mipmaps_, {0, 0, 1, 1});
}

// Painted like any other picture: for its own way the driver would first compile a program, which takes a
// processor 70 ms.
void GlTexture::renewMipmap(int copy, const Bounds& part) {
    // At copy 2 a width of 100 gives 25, painted from copy 1 at 50, so the larger copies must be
    // renewed first. A thin picture keeps at least one pixel.
    const int larger = copy - 1, width = std::max(1, width_ >> copy), height = std::max(1, height_ >> copy);
    const Ref<Texture> source(
        new OneSize(name_, std::max(1, width_ >> larger), std::max(1, height_ >> larger)));
    DrawList list;
    Painter(list, {}).box(Picture(source), {},
                          {0, 0, static_cast<double>(width), static_cast<double>(height)});
    // Only one size of a texture can be read while another is painted.
    const auto setSizes = [this](int first, int last) {
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, name_);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, first);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, last);
    };
    setSizes(larger, larger);
    // A pixel reaches a little beyond its own share of the larger copy.
    const Bounds changed{part.xMin * width - 1, part.yMin * height - 1, part.xMax * width + 1,
                         part.yMax * height + 1};
    render(list, {framebuffer(copy), width, height, Colour{0, 0, 0, 0}, changed});
    // These are GL's own defaults, so all sizes can be read again.
    setSizes(0, 1000);
}

std::size_t GlTexture::bytes() const {
    const std::size_t plain = std::size_t{4} * width_ * height_;
    // Each copy has a quarter of the pixels of the one before, and 1/4 + 1/16 + … comes to 1/3.
    return hasRoom_ ? plain + plain / 3 : plain;
}

std::size_t GlTexture::totalBytes() {
    return allBytes;
}

}  // namespace ruxi
