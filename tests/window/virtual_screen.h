#pragma once

// A screen without a monitor, with a pointer to move and pixels to read: for
// tests and measurements of real windows.

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <ctime>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace ruxi {

// A process that ends with its owner.
class Process {
  public:
    explicit Process(const std::vector<std::string>& command) {
        std::vector<char*> arguments;
        for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
        arguments.push_back(nullptr);
        id_ = fork();
        if (id_ < 0) throw std::runtime_error("cannot start " + command[0]);
        if (id_ > 0) return;
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // also when the owner crashes
        const int nothing = open("/dev/null", O_RDWR);
        for (const int stream : {0, 1, 2}) dup2(nothing, stream);
        execvp(arguments[0], arguments.data());
        _exit(127);
    }
    Process(const Process&) = delete;
    ~Process() {
        if (hasEnded_) return;
        kill(id_, SIGTERM);
        waitpid(id_, nullptr, 0);
    }

    // The exit status, once it has ended.
    std::optional<int> status() {
        int status = 0;
        if (!hasEnded_ && waitpid(id_, &status, WNOHANG) == id_) {
            hasEnded_ = true;
            status_ = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
        }
        return status_;
    }

    pid_t id() const { return id_; }
    // Counts for all its threads.
    clockid_t processorClock() const {
        clockid_t clock{};
        clock_getcpuclockid(id_, &clock);
        return clock;
    }

  private:
    pid_t id_;
    bool hasEnded_ = false;
    std::optional<int> status_;
};

// Windows that are opened from now on, by this process or its children, appear on it.
class VirtualScreen {
  public:
    VirtualScreen(int width, int height) {
        // The server picks a free display and writes its number into the pipe once it is ready.
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        server_.emplace(std::vector<std::string>{
            "Xvfb", "-displayfd", std::to_string(ends[1]), "-screen", "0",
            std::to_string(width) + "x" + std::to_string(height) + "x24", "-nolisten", "tcp"});
        close(ends[1]);
        std::string name = ":";
        for (char digit = 0; read(ends[0], &digit, 1) == 1 && digit != '\n';) name += digit;
        close(ends[0]);
        display_ = XOpenDisplay(name.c_str());
        if (!display_) throw std::runtime_error("Xvfb does not start");
        setenv("DISPLAY", name.c_str(), 1);
        unsetenv("WAYLAND_DISPLAY");
    }
    ~VirtualScreen() { XCloseDisplay(display_); }

    Display* display() const { return display_; }

    // What a desktop's panels leave free, from the top left corner.
    void setWorkArea(long width, long height) const {
        const long area[] = {0, 0, width, height};
        XChangeProperty(display_, DefaultRootWindow(display_), XInternAtom(display_, "_NET_WORKAREA", False),
                        XInternAtom(display_, "CARDINAL", False), 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(area), 4);
        XSync(display_, False);
    }

    void movePointer(int x, int y) {
        XTestFakeMotionEvent(display_, 0, x, y, 0);
        XFlush(display_);
    }
    void setButton(bool isDown, unsigned button = 1) {
        XTestFakeButtonEvent(display_, button, isDown, 0);
        XSync(display_, False);
    }

    // Row by row, as 0xRRGGBB.
    std::vector<std::uint32_t> pixels(int left, int top, int width, int height) const {
        XImage* image =
            XGetImage(display_, DefaultRootWindow(display_), left, top, width, height, AllPlanes, ZPixmap);
        std::vector<std::uint32_t> colours;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) colours.push_back(XGetPixel(image, x, y) & 0xffffff);
        XDestroyImage(image);
        return colours;
    }

  private:
    std::optional<Process> server_;
    Display* display_ = nullptr;
};

}  // namespace ruxi
