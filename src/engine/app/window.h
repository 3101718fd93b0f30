#pragma once

#include <chrono>
#include <optional>
#include <vector>

#include "engine/base/geometry.h"

struct SDL_Rect;
struct SDL_Window;
union SDL_Event;

namespace ruxi {

class ScreenPicture;
struct Options;
struct PixelBox;
struct Pixels;

// Holds the connection to the display. All holders share one connection, which closes with the last.
class DisplayConnection {
  public:
    DisplayConnection();
    ~DisplayConnection();
    DisplayConnection(const DisplayConnection&) = delete;

    // False when there is no display.
    bool isOpen() const;

  private:
    bool isInitialised_;
};

// Whether the open display is one of Wayland, where desktops keep more to themselves.
bool isWayland();

// The window on a person's screen, and the fingers, mouse and keys that come
// through it.
class Window {
  public:
    struct Place {
        int x = 0, y = 0, width = 0, height = 0;
        bool operator==(const Place&) const = default;
    };

    // Opens the window that the options ask for. Without a size it is maximised on a landscape display, and
    // as a big screen; else it takes as much of the work area as a screen can fill. One that another copy
    // opened takes the half that this leaves. Throws when there is no display.
    explicit Window(const Options& options);
    ~Window();

    // Waits for an event, for so many ms at most, and delivers all that came. Movements
    // that follow one another faster than a screen can show them are delivered in
    // bunches, all of them, so that one picture serves a bunch.
    void serve(double milliseconds);
    // Shows the picture, which differs from the last one in this part only.
    void present(ScreenPicture& picture, const PixelBox& changed);

    // Brings it to the front, also when it is minimised, and before it the windows of the companions, which
    // are processes. The system may take its time, or refuse.
    void raise(const std::vector<int>& companions = {});
    bool isInFront() const;

    Place place() const;
    bool hasFixedSize() const { return hasFixedSize_; }  // that somebody asked for
    void moveTo(const Place& place);
    void maximise();
    // Of the work area. Has the new size when it returns, unless the system refuses. True if it was
    // maximised.
    bool takeFirstHalf();

    void setIcon(Pixels& icon);

    int pixelWidth() const { return pixelWidth_; }
    int pixelHeight() const { return pixelHeight_; }
    bool isMinimised() const { return isMinimised_; }
    bool isClosed() const { return isClosed_; }
    // True once after the system asked for the picture to be drawn anew.
    bool takeDamage();

  private:
    bool deliverQueued(double since);
    void resume();
    void deliver(const SDL_Event& event, double time);
    bool presentPart(ScreenPicture& picture, const PixelBox& part);
    void showPaper();
    void maximiseShown();
    void measure();
    void takeSize();
    void settleIn(const SDL_Rect& place);
    Vec2 toContent(double xPixels, double yPixels) const;

    DisplayConnection display_;
    SDL_Window* window_ = nullptr;
    int pixelWidth_ = 0, pixelHeight_ = 0;
    double density_ = 1;  // pixels per unit of the mouse
    const bool hasFixedSize_;
    int heldButton_ = 0;  // of the mouse: the one that is the finger
    bool isMinimised_ = false, isClosed_ = false, isDamaged_ = true;
    bool presentsParts_ = false;
    std::optional<std::chrono::steady_clock::time_point> nextBunch_;  // events wait until then
    double lastDelivery_ = 0;                                         // on the engine's clock
};

}  // namespace ruxi
