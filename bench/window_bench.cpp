// The program in a real window of a virtual screen: how soon a movement shows,
// what a still screen costs, and how long the start takes.

#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include "measure.h"

using namespace ruxi;

namespace {

void sleepFor(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

// A process that ends with its owner.
class Process {
  public:
    Process(const std::vector<std::string>& command, int kept = -1) {
        id_ = fork();
        if (id_ != 0) return;
        const int nothing = open("/dev/null", O_RDWR);
        for (int stream : {0, 1, 2})
            if (stream != kept) dup2(nothing, stream);
        std::vector<char*> arguments;
        for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
        arguments.push_back(nullptr);
        execvp(arguments[0], arguments.data());
        _exit(127);
    }
    ~Process() {
        kill(id_, SIGTERM);
        waitpid(id_, nullptr, 0);
    }
    // Counts for all its threads.
    clockid_t processorClock() const {
        clockid_t clock{};
        clock_getcpuclockid(id_, &clock);
        return clock;
    }

  private:
    pid_t id_;
};

unsigned long pixel(Display* display, int x, int y) {
    XImage* image = XGetImage(display, DefaultRootWindow(display), x, y, 1, 1, AllPlanes, ZPixmap);
    const unsigned long colour = XGetPixel(image, 0, 0) & 0xffffff;
    XDestroyImage(image);
    return colour;
}

bool waitForChange(Display* display, int x, int y, unsigned long before, int most) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(most);
    while (pixel(display, x, y) == before)
        if (std::chrono::steady_clock::now() > end) return false;
    return true;
}

// Draws on the canvas of the tour, and looks where the finger is.
bool measureLatency(Display* display) {
    std::vector<double> times;
    int x = 100;
    const int y = 860;
    XTestFakeMotionEvent(display, 0, x, y, 0);
    XTestFakeButtonEvent(display, 1, True, 0);
    XSync(display, False);
    for (int i = 0; i < 20; ++i) {
        sleepFor(37 + i);  // at every moment between two ticks
        x += 24;
        const unsigned long before = pixel(display, x - 12, y);
        bool isSeen = false;
        const double time = milliseconds([&] {
            XTestFakeMotionEvent(display, 0, x, y, 0);
            XFlush(display);
            isSeen = waitForChange(display, x - 12, y, before, 500);
        });
        if (isSeen) times.push_back(time);
    }
    XTestFakeButtonEvent(display, 1, False, 0);
    XSync(display, False);
    if (times.size() < 15) {
        std::printf("the line does not follow the pointer\n");
        return false;
    }
    report("movement to changed pixel", median(times), 12, "ms", "at most 1.00");
    return true;
}

// As a child starts it, when files and shaders are warm.
void measureStart(const std::string& program, const std::string& home) {
    const std::string script = home + "/start.play";
    std::ofstream(script) << "shot " << home << "/start.png\nquit\n";
    const std::string command = program + " --headless --size 768x1024 --home " + home + " --play " + script;
    double best = 1e9;
    for (int i = 0; i < 6; ++i) {
        rusage before, after;
        getrusage(RUSAGE_CHILDREN, &before);
        if (std::system(command.c_str()) != 0) std::exit(1);
        getrusage(RUSAGE_CHILDREN, &after);
        const auto sum = [](const rusage& usage) {
            return (usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) * 1000.0 +
                   (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1000.0;
        };
        if (i > 0) best = std::min(best, sum(after) - sum(before));
    }
    report("start to first picture, processor time", best, 250, "ms", "at most 1.00");
}

}  // namespace

int main() {
    const std::string home =
        std::filesystem::temp_directory_path() / ("ruxi-window-bench-" + std::to_string(getpid()));
    std::filesystem::create_directories(home);
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "ruxi-pintamo";
    measureStart(program, home);

    const std::string screen = ":" + std::to_string(90 + getpid() % 900);
    setenv("DISPLAY", screen.c_str(), 1);
    const Process server({"Xvfb", screen, "-screen", "0", "768x1024x24", "-nolisten", "tcp"});
    Display* display = nullptr;
    for (int i = 0; i < 100 && !display; ++i) {
        sleepFor(50);
        display = XOpenDisplay(screen.c_str());
    }
    if (!display) {
        std::printf("no virtual screen\n");
        return 1;
    }
    {
        const Process app({program, "--size", "768x1024", "--scene", "tour", "--home", home});
        if (!waitForChange(display, 384, 512, pixel(display, 384, 512), 10000)) {
            std::printf("no picture in the window\n");
            return 1;
        }
        sleepFor(1000);
        if (!measureLatency(display)) return 1;  // the window goes with its process
        sleepFor(500);
        const double before = processorTime(app.processorClock());
        sleepFor(5000);
        const double used = processorTime(app.processorClock()) - before;
        report("still screen, of one core", used / 50, 2, "%", "at most 1.00");
    }
    XCloseDisplay(display);
    std::filesystem::remove_all(home);
}
