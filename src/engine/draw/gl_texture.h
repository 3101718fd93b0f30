#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/picture_codec.h"

namespace ruxi {

// Owns a GL texture, premultiplied RGBA, the top row first,
// and the framebuffer to draw into it.
class GlTexture {
  public:
    GlTexture() = default;
    // Without pixels the contents are undefined.
    GlTexture(int width, int height, const void* rgba = nullptr);
    // With its mipmaps.
    GlTexture(const RawPicture& picture, std::span<const RawPicture> smallerCopies);
    // With room for mipmaps, but none are made yet. Its contents are undefined.
    static GlTexture withRoom(int width, int height);
    GlTexture(GlTexture&& other) noexcept { *this = static_cast<GlTexture&&>(other); }
    GlTexture& operator=(GlTexture&& other) noexcept;
    ~GlTexture();

    explicit operator bool() const { return name_ != 0; }
    unsigned name() const { return name_; }
    int width() const { return width_; }
    int height() const { return height_; }
    // To draw into the picture, or into one of its smaller copies: 1 is half as large, 2 a quarter …
    unsigned framebuffer(int copy = 0);
    void clear();
    // Copies a part of another texture, of this one's size.
    void copyFrom(GlTexture& source, int x = 0, int y = 0);
    // Copies itself to a place in another texture, but only as much as lies in a part of that one, in
    // whole pixels.
    void copyInto(GlTexture& target, Vec2 place, const Bounds& part);

    // --- Smaller copies of the picture: mipmaps
    // How many there are, from half the size down.
    int mipmaps() const { return mipmaps_; }
    // Makes those that are missing among the first so many, of the picture as it is now.
    void makeMipmaps(int count);
    // Makes a part of one anew from the next larger copy, where the picture changed. The part is given as
    // shares of width and height.
    void renewMipmap(int copy, const Bounds& part);

    static std::size_t totalBytes();

  private:
    unsigned name_ = 0;
    std::vector<unsigned> framebuffers_;  // by copy, each made at its first use
    int width_ = 0, height_ = 0;
    int opening_ = 0;       // of the GL context it was made in
    bool hasRoom_ = false;  // for mipmaps
    int mipmaps_ = 0;

    void begin();
    std::size_t bytes() const;
};

}  // namespace ruxi
