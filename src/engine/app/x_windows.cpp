#include "engine/app/x_windows.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xatom.h>
#include <X11/Xlib.h>

#include <algorithm>
#include <initializer_list>
#include <optional>

// Compiled by itself: the macros of X have common names.

namespace ruxi {

namespace {

constexpr long byPanel = 2;  // who asks

// The windows of one X server. Another program's may close at any time, which is no error here.
class Desktop {
  public:
    explicit Desktop(Display* display)
        : display_(display),
          root_(DefaultRootWindow(display)),
          oldHandler_(XSetErrorHandler([](Display*, XErrorEvent*) { return 0; })) {}
    ~Desktop() {
        XSync(display_, False);
        XSetErrorHandler(oldHandler_);
    }
    Desktop(const Desktop&) = delete;

    bool hasManager() const { return !numbers(root_, "_NET_SUPPORTING_WM_CHECK", XA_WINDOW).empty(); }
    std::vector<unsigned long> windows() const { return numbers(root_, "_NET_CLIENT_LIST", XA_WINDOW); }

    bool belongsToOneOf(const std::vector<int>& processes, XID window) const {
        const std::vector<unsigned long> owner = numbers(window, "_NET_WM_PID", XA_CARDINAL);
        return !owner.empty() && std::ranges::count(processes, static_cast<int>(owner[0])) > 0;
    }

    bool endMaximised(XID window) const {
        const Atom vertical = XInternAtom(display_, "_NET_WM_STATE_MAXIMIZED_VERT", False),
                   horizontal = XInternAtom(display_, "_NET_WM_STATE_MAXIMIZED_HORZ", False);
        if (!hasManager() || std::ranges::count(numbers(window, "_NET_WM_STATE", XA_ATOM), vertical) == 0)
            return false;
        constexpr long remove = 0;
        ask(window, "_NET_WM_STATE",
            {remove, static_cast<long>(vertical), static_cast<long>(horizontal), byPanel});
        return true;
    }

    void bringToFront(XID window) const {
        constexpr unsigned long onAll = 0xffffffff;
        const std::vector<unsigned long> own = numbers(window, "_NET_WM_DESKTOP", XA_CARDINAL),
                                         current = numbers(root_, "_NET_CURRENT_DESKTOP", XA_CARDINAL);
        if (!current.empty() && own != current && own != std::vector{onAll})
            ask(window, "_NET_WM_DESKTOP", {static_cast<long>(current[0]), byPanel});
        ask(window, "_NET_ACTIVE_WINDOW", {byPanel, CurrentTime});
    }

  private:
    std::vector<unsigned long> numbers(XID window, const char* name, Atom type) const {
        constexpr long most = 4096;
        Atom actualType = 0;
        int bits = 0;
        unsigned long count = 0, rest = 0;
        unsigned char* data = nullptr;
        XGetWindowProperty(display_, window, XInternAtom(display_, name, False), 0, most, False, type,
                           &actualType, &bits, &count, &rest, &data);
        std::vector<unsigned long> found;
        // The library hands out numbers of 32 bits as long ones.
        const auto* const values = reinterpret_cast<const unsigned long*>(data);
        if (data && actualType == type && bits == 32) found.assign(values, values + count);
        if (data) XFree(data);
        return found;
    }

    void ask(XID window, const char* what, std::initializer_list<long> words) const {
        XEvent event{};
        event.xclient.type = ClientMessage;
        event.xclient.window = window;
        event.xclient.message_type = XInternAtom(display_, what, False);
        event.xclient.format = 32;
        std::ranges::copy(words, event.xclient.data.l);
        XSendEvent(display_, root_, False, SubstructureNotifyMask | SubstructureRedirectMask, &event);
    }

    Display* display_;
    XID root_;
    XErrorHandler oldHandler_;
};

struct XWindow {
    Display* display;
    XID id;
};

std::optional<XWindow> xWindow(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return std::nullopt;
    return XWindow{info.info.x11.display, info.info.x11.window};
}

}  // namespace

bool askForFront(SDL_Window* window, const std::vector<int>& companions) {
    const std::optional<XWindow> own = xWindow(window);
    if (!own) return false;
    const Desktop desktop(own->display);
    if (!desktop.hasManager()) return false;
    if (!companions.empty())
        for (const XID other : desktop.windows())
            if (desktop.belongsToOneOf(companions, other)) {
                desktop.endMaximised(other);  // it would lie under this one
                desktop.bringToFront(other);
            }
    desktop.bringToFront(own->id);
    return true;
}

bool endMaximised(SDL_Window* window) {
    const std::optional<XWindow> own = xWindow(window);
    return own && Desktop(own->display).endMaximised(own->id);
}

void liftButtons(SDL_Window* window) {
    const std::optional<XWindow> own = xWindow(window);
    if (!own) return;
    const Uint32 held = SDL_GetMouseState(nullptr, nullptr);
    for (int button = SDL_BUTTON_LEFT; button <= SDL_BUTTON_X2; ++button) {
        if (!(held & SDL_BUTTON(button))) continue;
        XEvent event{};
        event.xbutton.type = ButtonRelease;
        event.xbutton.window = own->id;
        event.xbutton.button = button < SDL_BUTTON_X1 ? button : button + 4;  // X counts the wheel in between
        XSendEvent(own->display, own->id, False, NoEventMask, &event);
    }
}

}  // namespace ruxi
