#pragma once

#include "engine/base/geometry.h"

struct SDL_Window;
union SDL_Event;

namespace ruxi {

// The window on a person's screen, and the fingers, mouse and keys that come
// through it.
class Window {
  public:
    // Opens a window of so many pixels; 0: in the shape of the design area, as
    // large as the work area allows. Throws when there is no display.
    Window(int width, int height);
    ~Window();

    // Waits for an event, for so many ms at most, and delivers all that came.
    void serve(double milliseconds);
    // Shows what was drawn.
    void present();

    int pixelWidth() const { return pixelWidth_; }
    int pixelHeight() const { return pixelHeight_; }
    bool isMinimised() const { return isMinimised_; }
    bool isClosed() const { return isClosed_; }
    // True once after the system asked for the picture to be drawn anew.
    bool takeDamage();

  private:
    void deliver(const SDL_Event& event);
    void measure();
    Vec2 toContent(double xPixels, double yPixels) const;

    SDL_Window* window_ = nullptr;
    int pixelWidth_ = 0, pixelHeight_ = 0;
    double density_ = 1;  // pixels per unit of the mouse
    bool isMinimised_ = false, isClosed_ = false, isDamaged_ = true;
};

}  // namespace ruxi
