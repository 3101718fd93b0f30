#include "engine/app/window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/app/options.h"
#include "engine/app/x_windows.h"
#include "engine/base/error.h"
#include "engine/base/lower_case.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/capture.h"
#include "engine/display/touches.h"
#include "engine/draw/graphics.h"
#include "engine/draw/screen_picture.h"
#include "engine/input/keys.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr long mouseFinger = -1;
// Just under the period of an ordinary mouse or touch screen (125 reports a
// second), so that those never wait.
constexpr std::chrono::microseconds bunchTime{7500};

// What the desktop's panels leave free.
SDL_Rect workArea(int display = 0) {
    SDL_Rect area{0, 0, 1024, 1366};
    SDL_GetDisplayUsableBounds(display, &area);
    // Wayland tells neither of panels nor of a window's frame.
    if (isWayland()) area.h -= 80;
    return area;
}

// Two windows share the work area: side by side, or one above the other on an upright display.
enum class Half { first, second };

SDL_Rect halfOf(SDL_Rect area, Half half) {
    int& start = area.w > area.h ? area.x : area.y;
    int& length = area.w > area.h ? area.w : area.h;
    const int ofFirst = length / 2;
    if (half == Half::second) start += ofFirst;
    length = half == Half::second ? length - ofFirst : ofFirst;
    return area;
}

// Where somebody has just pressed "New window".
int displayOfPointer() {
    SDL_Point pointer;
    SDL_GetGlobalMouseState(&pointer.x, &pointer.y);
    return std::max(0, SDL_GetPointDisplayIndex(&pointer));
}

// Beside a window there would be a desktop to press: a child's program goes to the back, and seems gone.
bool fillsDisplay(const Options& options, const SDL_Rect& area) {
    return !options.width && (options.monitor || (options.openerId.empty() && area.w > area.h));
}

SDL_Rect placeFor(const Options& options, SDL_Rect area) {
    if (!options.width && !options.openerId.empty()) return halfOf(area, Half::second);
    area.h -= 48;  // the window's frame
    SDL_Rect place = area;
    if (options.width) {
        place.w = options.width;
        place.h = options.height;
    } else if (!fillsDisplay(options, area)) {
        const Viewport design;
        place.w = std::min<int>(area.w, area.h * Viewport::widestVisible / design.contentHeight);
        place.h = std::min<int>(area.h, place.w * design.contentHeight / design.contentWidth);
    }
    // In the middle; one that another opened, in the corner.
    const int share = options.openerId.empty() ? 2 : 1;
    place.x += std::max(0, area.w - place.w) / share;
    place.y += std::max(0, area.h - place.h) / share;
    return place;
}

// The window manager does what it is asked to in its own time.
template <class Condition>
void awaitManager(std::chrono::milliseconds longest, Condition isDone) {
    constexpr std::chrono::milliseconds pause{10};
    for (const auto end = SteadyClock::now() + longest; !isDone() && SteadyClock::now() < end;) {
        std::this_thread::sleep_for(pause);
        SDL_PumpEvents();
    }
}

bool isMovement(const SDL_Event& event) {
    return event.type == SDL_MOUSEMOTION || event.type == SDL_FINGERMOTION;
}

std::string keyName(const SDL_Keysym& key) {
    if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK) return "back";
    return lowerCase(SDL_GetKeyName(key.sym));
}

bool isAskedFirst() {
    return closeListeners().any([](const CloseListener& listener) {
        bool isAsked = false;
        guarded([&] { isAsked = listener(); });
        return isAsked;
    });
}

// Whoever started the program may go first. Then it ends as when it is asked to, with all that a
// finger is drawing; and a line for a log that nobody reads ends nothing.
void outliveTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    std::signal(SIGPIPE, [](int) {});  // not ignored: programs that this one starts would inherit that
}

}  // namespace

DisplayConnection::DisplayConnection() {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is a finger only
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // The first stroke counts, also when it gives the window the focus.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // The close button may be answered by a question; the system's wish that the program ends, never.
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
    // Asking for a Wayland that isn't there would print an error of its own.
    if (!std::getenv("WAYLAND_DISPLAY")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,KMSDRM");
    isInitialised_ = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    outliveTerminal();
}

DisplayConnection::~DisplayConnection() {
    if (isInitialised_) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    if (!SDL_WasInit(SDL_INIT_VIDEO)) SDL_Quit();
}

bool DisplayConnection::isOpen() const {
    // Without a display SDL may fall back on a driver that shows nothing.
    const std::string driver = isInitialised_ ? SDL_GetCurrentVideoDriver() : "";
    return !driver.empty() && driver != "offscreen" && driver != "dummy";
}

bool isWayland() {
    return SDL_GetCurrentVideoDriver() == std::string("wayland");
}

Window::Window(const Options& options) : hasFixedSize_(options.width > 0) {
    if (!display_.isOpen())
        throw ProgramError("there is no display; to play without one: --headless --play FILE");
    prepareGraphics();
    const bool isSecond = !options.openerId.empty();
    const SDL_Rect area = workArea(isSecond ? displayOfPointer() : 0), place = placeFor(options, area);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
    const bool fills = fillsDisplay(options, area);
    if (fills && !isWayland()) flags |= SDL_WINDOW_MAXIMIZED;
    window_ = SDL_CreateWindow("Ruxi Pintamo", place.x, place.y, place.w, place.h, flags);
    if (!window_ || !openGraphics(window_))
        throw ProgramError(std::string("no window can be opened: ") + SDL_GetError());
    // Drawing comes right after the touch that asked for it and never waits for
    // the screen: tearing is rarer than a child that feels a lag.
    SDL_GL_SetSwapInterval(0);
    // Without a graphics card a swap copies every pixel twice. The window's surface takes
    // single parts, as long as the library doesn't build it on OpenGL in turn.
    SDL_SetHintWithPriority(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0", SDL_HINT_OVERRIDE);
    presentsParts_ = isDrawnInSoftware();
    SDL_ShowWindow(window_);
    if (isSecond && !hasFixedSize_) settleIn(place);
    showPaper();
    if (fills && isWayland()) maximiseShown();
    SDL_PumpEvents();  // a maximised window has its size from the window manager
    measure();
}

Window::~Window() {
    closeGraphics();
    SDL_DestroyWindow(window_);
}

// The first picture takes a moment, and the system would show black until then.
void Window::showPaper() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearColor(house::paper.r, house::paper.g, house::paper.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    SDL_GL_SwapWindow(window_);
}

// Under Wayland one that is born maximised has its old size for a moment, for which strict desktops end the
// program; and others take the size back when the first picture comes.
void Window::maximiseShown() {
    const Place before = place();
    maximise();
    awaitManager(std::chrono::milliseconds(500), [&] { return place() != before; });
    showPaper();
}

void Window::measure() {
    int width = 1;
    SDL_GetWindowSize(window_, &width, nullptr);
    SDL_GL_GetDrawableSize(window_, &pixelWidth_, &pixelHeight_);
    density_ = static_cast<double>(pixelWidth_) / width;
    isDamaged_ = true;
}

void Window::takeSize() {
    measure();
    detail::setWindowViewport(Viewport::forWindow(pixelWidth_, pixelHeight_));
    resized().emit();
}

void Window::present(ScreenPicture& picture, const PixelBox& changed) {
    presentsParts_ = presentsParts_ && presentPart(picture, changed);
    if (presentsParts_) return;
    picture.copyToWindow();
    SDL_GL_SwapWindow(window_);
}

// Returns false where the window has no surface that fits the picture, as under Wayland.
bool Window::presentPart(ScreenPicture& picture, const PixelBox& part) {
    SDL_Surface* surface = SDL_GetWindowSurface(window_);
    if (!surface || surface->w != picture.whole().width() || surface->h != picture.whole().height())
        return false;
    const SDL_Rect rect{part.left, part.top, part.width(), part.height()};
    const int offset = rect.y * surface->pitch + rect.x * surface->format->BytesPerPixel;
    return SDL_ConvertPixels(rect.w, rect.h, SDL_PIXELFORMAT_RGBA32, picture.read(part).data(), 4 * rect.w,
                             surface->format->format, static_cast<char*>(surface->pixels) + offset,
                             surface->pitch) == 0 &&
           SDL_UpdateWindowSurfaceRects(window_, &rect, 1) == 0;
}

// SDL waits without end for a window that the manager doesn't show, and asks for the front with the time of
// the last press in it, which some managers refuse.
void Window::raise(const std::vector<int>& companions) {
    if (askForFront(window_, companions)) return;
    SDL_ShowWindow(window_);  // restoring it would give up the maximised size too
    SDL_RaiseWindow(window_);
    resume();  // SDL may swallow the event that tells of it
}

bool Window::isInFront() const {
    return !isMinimised_ && (SDL_GetWindowFlags(window_) & SDL_WINDOW_INPUT_FOCUS) != 0;
}

Window::Place Window::place() const {
    Place now;
    SDL_GetWindowPosition(window_, &now.x, &now.y);
    SDL_GetWindowSize(window_, &now.width, &now.height);
    return now;
}

void Window::moveTo(const Place& place) {
    SDL_SetWindowSize(window_, place.width, place.height);
    SDL_SetWindowPosition(window_, place.x, place.y);
}

void Window::maximise() {
    SDL_MaximizeWindow(window_);
}

bool Window::takeFirstHalf() {
    const bool wasMaximised =
        endMaximised(window_) || (SDL_GetWindowFlags(window_) & SDL_WINDOW_MAXIMIZED) != 0;
    SDL_RestoreWindow(window_);
    settleIn(halfOf(workArea(std::max(0, SDL_GetWindowDisplayIndex(window_))), Half::first));
    takeSize();
    return wasMaximised;
}

// With its frame, which may change when the window is no longer maximised.
void Window::settleIn(const SDL_Rect& area) {
    constexpr std::chrono::milliseconds longest{1000}, calm{100};
    auto changedAt = SteadyClock::now();
    Place asked;
    awaitManager(longest, [&] {
        int top = 0, left = 0, bottom = 0, right = 0;
        SDL_GetWindowBordersSize(window_, &top, &left, &bottom, &right);
        const Place wanted{area.x + left, area.y + top, area.w - left - right, area.h - top - bottom};
        if (endMaximised(window_)) {
            changedAt = SteadyClock::now();  // the frame's new size comes with that of the window
        } else if (wanted != asked || place() != wanted) {
            moveTo(wanted);
            asked = wanted;
            changedAt = SteadyClock::now();
        }
        return SteadyClock::now() >= changedAt + calm;
    });
}

void Window::setIcon(Pixels& icon) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32,
                                                              4 * icon.width, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window_, surface);
    SDL_FreeSurface(surface);
}

void Window::resume() {
    isDamaged_ = true;
    if (std::exchange(isMinimised_, false)) systemEvents().emit(SystemEvent::applicationResume);
}

bool Window::takeDamage() {
    return std::exchange(isDamaged_, false);
}

void Window::serve(double milliseconds) {
    const auto end = SteadyClock::now() + std::chrono::microseconds(std::lround(milliseconds * 1000));
    if (nextBunch_) {
        // Asleep, not listening: waking up for each of 1000 reports a second costs by itself.
        std::this_thread::sleep_until(std::min(*nextBunch_, end));
        if (SteadyClock::now() < *nextBunch_ || deliverQueued(lastDelivery_)) return;
    }
    const auto rest = std::chrono::ceil<std::chrono::milliseconds>(end - SteadyClock::now());
    if (SDL_WaitEventTimeout(nullptr, std::max(0, static_cast<int>(rest.count()))))
        deliverQueued(momentTime());
}

// Returns whether there were any. The library doesn't know when an event happened: they are
// spread evenly over the time that they waited, so that speeds worked out from them stay right.
bool Window::deliverQueued(double since) {
    std::vector<SDL_Event> events;
    for (SDL_Event event; SDL_PollEvent(&event);) events.push_back(event);
    lastDelivery_ = momentTime();
    nextBunch_.reset();
    if (std::ranges::any_of(events, isMovement)) nextBunch_ = SteadyClock::now() + bunchTime;
    const auto count = static_cast<double>(events.size());
    double delivered = 0;
    for (const SDL_Event& event : events)
        deliver(event, std::lerp(since, lastDelivery_, ++delivered / count));
    return !events.empty();
}

// The middle of that pixel: its corner may be rounded to a place beside the screen, where no touch begins.
Vec2 Window::toContent(double xPixels, double yPixels) const {
    return viewport().toWindow(pixelWidth_, pixelHeight_).inverse().apply(Vec2{xPixels + 0.5, yPixels + 0.5});
}

void Window::deliver(const SDL_Event& event, double time) {
    const auto finger = [&] { return static_cast<long>(event.tfinger.fingerId); };
    const auto fingerPlace = [&] {
        // 1 is the last pixel, not the edge behind it.
        return toContent(event.tfinger.x * (pixelWidth_ - 1), event.tfinger.y * (pixelHeight_ - 1));
    };
    const auto mousePlace = [&] { return toContent(event.button.x * density_, event.button.y * density_); };
    switch (event.type) {
        case SDL_FINGERDOWN:
            touches().press(finger(), fingerPlace(), time);
            break;
        case SDL_FINGERMOTION:
            touches().move(finger(), fingerPlace(), time);
            break;
        case SDL_FINGERUP:
            touches().release(finger(), fingerPlace(), time);
            break;
        case SDL_MOUSEBUTTONDOWN:
            // A small hand presses whichever button it lies on, and may press another meanwhile.
            if (!touches().isPressed(mouseFinger)) {
                touches().cancelAll();  // an X server no longer tells when they are lifted
                heldButton_ = event.button.button;
            }
            if (event.button.button == heldButton_) touches().press(mouseFinger, mousePlace(), time);
            break;
        case SDL_MOUSEMOTION:
            touches().move(mouseFinger, toContent(event.motion.x * density_, event.motion.y * density_),
                           time);
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == heldButton_) touches().release(mouseFinger, mousePlace(), time);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            sendKey({keyName(event.key.keysym), event.type == SDL_KEYDOWN,
                     (event.key.keysym.mod & KMOD_CTRL) != 0, (event.key.keysym.mod & KMOD_GUI) != 0,
                     (event.key.keysym.mod & KMOD_SHIFT) != 0, event.key.repeat != 0});
            break;
        case SDL_TEXTINPUT:
            sendText(event.text.text);
            break;
        case SDL_TEXTEDITING:
            sendComposition(event.edit.text);
            break;
        case SDL_MOUSEWHEEL:
            sendWheel(toContent(event.wheel.mouseX * density_, event.wheel.mouseY * density_),
                      -event.wheel.preciseY);
            break;
        case SDL_QUIT:
            isClosed_ = true;
            break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
                case SDL_WINDOWEVENT_SIZE_CHANGED:
                    takeSize();
                    break;
                case SDL_WINDOWEVENT_CLOSE:
                    if (isAskedFirst())
                        raise();  // it may be minimised, and the question must be seen
                    else
                        isClosed_ = true;
                    break;
                case SDL_WINDOWEVENT_FOCUS_LOST:
                    // Another window came over a stroke. Nobody will tell when the button is lifted there.
                    if (touches().isPressed(mouseFinger)) liftButtons(window_);
                    break;
                case SDL_WINDOWEVENT_EXPOSED:
                    isDamaged_ = true;
                    break;
                case SDL_WINDOWEVENT_MINIMIZED:
                    isMinimised_ = true;
                    touches().cancelAll();
                    liftButtons(window_);
                    systemEvents().emit(SystemEvent::applicationSuspend);
                    break;
                case SDL_WINDOWEVENT_RESTORED:
                case SDL_WINDOWEVENT_SHOWN:
                    resume();
                    break;
            }
            break;
    }
}

}  // namespace ruxi
