#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/draw_list.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/picture_codec.h"
#include "engine/draw/pixel_box.h"

namespace ruxi {

// What the window shows. It is kept beside the window, so that of each new
// picture only the part that changed is painted: the line under a finger, not the
// whole screen.
class ScreenPicture {
  public:
    // The list of the next picture.
    DrawList& next() { return next_; }
    // Paints the next picture. Returns the pixels that changed; nothing when it is
    // the one that is shown.
    std::optional<PixelBox> paint(int width, int height);
    // An effect in the picture moves by itself.
    bool isMoving() const { return shown_.readsTime; }
    PixelBox whole() const { return {0, 0, picture_.width(), picture_.height()}; }

    // Copies all of the picture into the window's back buffer.
    void copyToWindow();
    // Returns a part as RGBA, the top row first, valid until the next call.
    std::span<const std::uint8_t> read(const PixelBox& part);

  private:
    DrawList shown_, next_;
    GlTexture picture_;
    std::vector<std::uint8_t, Unfilled<std::uint8_t>> rgba_;
};

}  // namespace ruxi
