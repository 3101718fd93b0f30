#pragma once

#include "engine/draw/draw_list.h"
#include "engine/draw/gl_texture.h"

namespace ruxi {

// What the window shows. It is kept beside the window, so that of each new
// picture only the part that changed is painted: the line under a finger, not the
// whole screen.
class ScreenPicture {
  public:
    // The list of the next picture.
    DrawList& next() { return next_; }
    // Paints the next picture. False when it is the one that is shown.
    bool paint(int width, int height);
    // An effect in the picture moves by itself.
    bool isMoving() const { return shown_.readsTime; }
    // Hands the picture to the window.
    void copyToWindow();

  private:
    DrawList shown_, next_;
    GlTexture picture_;
};

}  // namespace ruxi
