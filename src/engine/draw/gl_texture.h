#pragma once

#include <cstddef>
#include <span>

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
    GlTexture(GlTexture&& other) noexcept { *this = static_cast<GlTexture&&>(other); }
    GlTexture& operator=(GlTexture&& other) noexcept;
    ~GlTexture();

    explicit operator bool() const { return name_ != 0; }
    unsigned name() const { return name_; }
    int width() const { return width_; }
    int height() const { return height_; }
    unsigned framebuffer();
    void clear();
    // Copies a part of another texture, of this one's size.
    void copyFrom(GlTexture& source, int x = 0, int y = 0);
    // Copies itself to a place in another texture, but only as much as lies in a part of that one, in
    // whole pixels.
    void copyInto(GlTexture& target, Vec2 place, const Bounds& part);
    // Of the picture as it is now. Without a graphics card the driver first compiles a program for it, which
    // takes 70 ms; so the first ones are made here, and only a picture that changes needs that.
    void makeMipmaps();
    bool hasMipmaps() const { return hasMipmaps_; }

    static std::size_t totalBytes();

  private:
    unsigned name_ = 0;
    unsigned framebuffer_ = 0;
    int width_ = 0, height_ = 0;
    int opening_ = 0;  // of the GL context it was made in
    bool hasMipmaps_ = false;

    void begin();
    RawPicture read();
    std::size_t bytes() const;
};

}  // namespace ruxi
