// The program in a real window that fills a laptop's display: how long the start takes, what resting and
// scribbling cost, and how soon a movement shows. An upright sheet stands beside it, whose canvases are shown
// larger. With another build of the program, named in RUXI_BENCH_AGAINST, the two take turns and are
// compared.

#include <sys/resource.h>

#include <filesystem>
#include <fstream>
#include <numbers>
#include <thread>

#include "engine/device/viewport.h"
#include "measure.h"
#include "window/virtual_screen.h"

namespace ruxi::window_bench {

namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

// text() gives the form that the program's --size option takes, such as 1366x768.
struct Size {
    int width, height;
    std::string text() const { return std::to_string(width) + "x" + std::to_string(height); }
};
constexpr Size laptop{1366, 768}, upright{768, 1024};
constexpr int rounds = 3;
constexpr int usualRate = 120, fastRate = 1000;  // reports of the mouse a second

void sleepFor(int milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

// Set from the options before anything is measured. Each Session deletes this folder with all that
// is in it, so it must hold nothing worth keeping.
std::string homeFolder;

struct Start {
    // The huge first value lets any real run replace it.
    double time = 1e9, memory = 0;  // ms of processor time; MB at the peak

    // Keeps the best: as a child starts it, when files and shaders are warm.
    void add(const std::string& program, const std::string& lines) {
        const std::string script = homeFolder + "/start.play", size = laptop.text();
        // The temporary stream closes at the end of this statement, so the script is complete on
        // the disk before the child reads it.
        std::ofstream(script) << lines << "shot " << homeFolder << "/start.png\nquit\n";
        const pid_t child = fork();
        if (child == 0) {
            execl(program.c_str(), program.c_str(), "--headless", "--size", size.c_str(), "--home",
                  homeFolder.c_str(), "--play", script.c_str(), nullptr);
            // Reached only if execl fails. _exit leaves out the exit handlers and buffered output
            // copied from the parent, and 127 makes the parent throw below.
            _exit(127);
        }
        // Starts as a failure, so a wait4 that fails is also reported as a program that does not
        // start.
        int status = 1;
        rusage usage{};
        // wait4 gives the usage of this one child, where getrusage would mix all children that
        // have ended.
        wait4(child, &status, 0, &usage);
        if (status != 0) throw std::runtime_error("the program does not start");
        const auto milliseconds = [](const timeval& part) { return part.tv_sec * 1e3 + part.tv_usec / 1e3; };
        // User and system time are added over all threads; time spent waiting does not count.
        time = std::min(time, milliseconds(usage.ru_utime) + milliseconds(usage.ru_stime));
        // Linux gives the peak in kilobytes: 204800 become 200 MB. Unlike the time, this is the
        // value of the last run.
        memory = usage.ru_maxrss / 1024.0;
    }
};

void measureStart(const std::string& program, const std::string& other) {
    Start own, others;
    // The two programs take turns, so that a machine that grows slower or faster meanwhile affects
    // both.
    for (int i = 0; i < 10; ++i) {
        own.add(program, "");
        if (!other.empty()) others.add(other, "");
    }
    report("start to first picture, all threads, best of ten", own.time, "ms", atMost(350));
    if (other.empty()) return;
    report("  the same / the other program", {own.time, others.time}, "ms", atMost(1.15));
    // These runs are for the memory alone: they replace the peaks of the short starts with those
    // after two seconds at home. The times have been reported already.
    own.add(program, "wait 2000ms\n");
    others.add(other, "wait 2000ms\n");
    report("memory at home / the other program", {own.memory, others.memory}, "MB", atMost(1.15));
}

// The program with a fresh home, on one of its screens.
class Session {
  public:
    Session(const std::string& program, const std::string& scene, Size size = laptop)
        : size_(size), screen_(size.width, size.height) {
        fs::remove_all(homeFolder);
        std::vector<std::string> command{program, "--size", size.text(), "--home", homeFolder, "--seed", "1"};
        if (!scene.empty()) command.insert(command.end(), {"--scene", scene});
        process_.emplace(command);
        // Waits for the first picture: the middle pixel stays 0 until something is drawn there.
        // With 400 tries 50 ms apart, it gives up after about 20 seconds.
        for (int tries = 0; screen_.pixels(size.width / 2, size.height / 2, 1, 1)[0] == 0; ++tries) {
            if (tries == 400) throw std::runtime_error("no picture in the window of " + program);
            sleepFor(50);
        }
        sleepFor(2500);  // until everything has popped in
    }

    // Per cent of one core, while nobody touches it.
    double loadAtRest() {
        return loadDuring([] { sleepFor(4000); });
    }

    // The same while the mouse scribbles loops over the paper, as quickly at any rate.
    double loadScribbling(int rate) {
        // The place depends on the seconds, not on the number of reports, so both rates draw the
        // same path. Two quick turns a second ride on a slow drift, within 248 to 1288 across and
        // 440 to 1480 down.
        const auto moveTo = [this](double seconds) {
            const double turn = 2 * std::numbers::pi * seconds;
            point({768 + 300 * std::sin(turn * 0.3) + 220 * std::sin(turn * 2),
                   960 + 300 * std::sin(turn * 0.2) + 220 * std::cos(turn * 2)});
        };
        // The pointer goes to the start before the button is pressed, or the stroke would begin
        // wherever it was left.
        moveTo(0);
        screen_.setButton(true);
        const double load = loadDuring([&] {
            const Clock::time_point start = Clock::now();
            for (int i = 1; i <= 3 * rate; ++i) {
                // Each report is due at a time counted from the start, so late wake-ups don't add
                // up and the scribble keeps to three seconds. The L matters: 1,000,000 * 3000 does
                // not fit into an int of 32 bits.
                std::this_thread::sleep_until(start + std::chrono::microseconds(1'000'000L * i / rate));
                moveTo(static_cast<double>(i) / rate);
            }
        });
        screen_.setButton(false);
        return load;
    }

    // Milliseconds from a jump of the pointer to the changed pixel. Before and
    // after each jump the mouse trembles, at its rate.
    double latency(int rate, double y) {
        std::vector<double> times;
        Vec2 place{160, y};
        point(place);
        screen_.setButton(true);
        for (int i = 0; i < 20; ++i) {
            tremble(rate, place, 37 + i, [] { return false; });  // to every moment between two ticks
            // The watched place lies 20 units ahead and the jump goes 60, so the new piece of line
            // must cross it. A column of nine pixels is compared, from four above to four below.
            const Vec2 watched = pixelAt(place + Vec2{20, 0});
            const auto look = [&] {
                return screen_.pixels(static_cast<int>(watched.x), static_cast<int>(watched.y) - 4, 1, 9);
            };
            const std::vector<std::uint32_t> before = look();
            place.x += 60;
            // The first report of this trembling is the jump itself, so the clock starts with it.
            // It ends at the first change in the column, or after about half a second without one.
            const double time =
                duration([&] { tremble(rate, place, 500, [&] { return look() != before; }); });
            if (time < 500) times.push_back(time);
        }
        screen_.setButton(false);
        // Up to five of the twenty jumps may go without a time; with fewer than 15 left, the
        // median would tell little.
        if (times.size() < 15) throw std::runtime_error("the line does not follow the pointer");
        return median(times);
    }

    double memory() const { return residentMegabytes(std::to_string(process_->id())); }

  private:
    double loadDuring(const Work& work) {
        // Processor time over passed time: 1200 ms of work within 4000 ms are 30 per cent. Several
        // busy threads together can exceed 100.
        const double before = processorTime(process_->processorClock());
        const double passed = duration(work);
        return 100 * (processorTime(process_->processorClock()) - before) / passed;
    }

    // Reports two neighbouring places in turn, for whole periods, until it is done.
    void tremble(int rate, Vec2 place, int mostMilliseconds, const std::function<bool()>& isDone) {
        const Vec2 pixel = pixelAt(place);
        Clock::time_point next = Clock::now();
        // Whole periods only, by integer division: at 120 reports a second 37 ms give 4 reports,
        // and 500 ms give 60.
        for (int i = 0; i < mostMilliseconds * rate / 1000; ++i) {
            // Every second report is one pixel lower, so that neighbouring reports differ and each
            // is a movement.
            screen_.movePointer(static_cast<int>(pixel.x), static_cast<int>(pixel.y) + i % 2);
            next += std::chrono::microseconds(1'000'000 / rate);
            // Between two reports isDone is asked about every 0.1 ms, which bounds how finely a
            // latency can be told.
            for (; Clock::now() < next; std::this_thread::sleep_for(std::chrono::microseconds(100)))
                if (isDone()) return;
        }
    }

    // Of a place in content units.
    Vec2 pixelAt(Vec2 place) const {
        // Uses the engine's own mapping for a window of this size, so a place in content units
        // lands on the pixel where the program shows it.
        return Viewport::forWindow(size_.width, size_.height)
            .toWindow(size_.width, size_.height)
            .apply(place);
    }
    void point(Vec2 place) {
        const Vec2 pixel = pixelAt(place);
        screen_.movePointer(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    Size size_;
    VirtualScreen screen_;
    // Declared last, so that it is destroyed before the screen on which its window stands. It is
    // optional because the command is put together in the constructor's body.
    std::optional<Process> process_;
};

// One value for each round.
struct Figures {
    std::vector<double> home, usualLoad, fastLoad, usualLatency, fastLatency, memory;
    std::vector<double> carLoad, carLatency, uprightLoad, uprightLatency;

    // Only one Session may live at a time, since each new one deletes the home that all share.
    // Hence the temporaries and the inner blocks, which end one before the next begins.
    void addRound(const std::string& program) {
        home.push_back(Session(program, "").loadAtRest());
        fastLoad.push_back(Session(program, "tutorial_draw").loadScribbling(fastRate));
        {
            Session sheet(program, "tutorial_draw");
            usualLoad.push_back(sheet.loadScribbling(usualRate));
            memory.push_back(sheet.memory());
            // The scribbled loops reach from 440 to 1480, so the lines at 1540 and 350 run outside
            // them and apart from each other. On used paper a new line might change no pixel.
            usualLatency.push_back(sheet.latency(usualRate, 1540));
            fastLatency.push_back(sheet.latency(fastRate, 350));
        }
        {
            Session car(program, "draw");
            carLoad.push_back(car.loadScribbling(usualRate));
            carLatency.push_back(car.latency(usualRate, 1400));
        }
        Session sheet(program, "tutorial_draw", upright);
        uprightLoad.push_back(sheet.loadScribbling(usualRate));
        uprightLatency.push_back(sheet.latency(usualRate, 1540));
    }
};

void measure(const std::string& program, const std::string& other) {
    measureStart(program, other);
    report("a still screen, of one core", Session(program, "tour").loadAtRest(), "%", atMost(2));
    Figures own, others;
    // In each round the other program follows at once, so both meet much the same state of the
    // machine.
    for (int i = 0; i < rounds; ++i) {
        own.addRound(program);
        if (!other.empty()) others.addRound(other);
    }
    report("scribbling on the free sheet, of one core", median(own.usualLoad), "%", atMost(35));
    report("  the same at 1000 reports a second / at 120", {median(own.fastLoad), median(own.usualLoad)}, "%",
           atMost(1.3));
    report("  on an upright sheet", median(own.uprightLoad), "%", atMost(35));
    report("  on the car page", median(own.carLoad), "%", atMost(35));
    report("from a movement to its changed pixel, by the clock", median(own.usualLatency), "ms", atMost(5));
    report("  on an upright sheet", median(own.uprightLatency), "ms", atMost(5));
    report("  on the car page", median(own.carLatency), "ms", atMost(5));
    report("memory after drawing", median(own.memory), "MB", atMost(195));
    report("home at rest, of one core", median(own.home), "%", atMost(100));
    if (other.empty()) return;
    // The pointers to members pick the same column from both sets of figures. The first row spells
    // out std::tuple to fix the type for the rows in bare braces. At a limit of 1.15, 23 against
    // 20 just passes.
    for (const auto& [name, figures, unit] :
         {std::tuple("home at rest", &Figures::home, "%"),
          {"scribbling at 120 reports a second", &Figures::usualLoad, "%"},
          {"scribbling at 1000", &Figures::fastLoad, "%"},
          {"scribbling on the car page", &Figures::carLoad, "%"},
          {"from a movement to its pixel at 120", &Figures::usualLatency, "ms"},
          {"from a movement to its pixel at 1000", &Figures::fastLatency, "ms"},
          {"memory after drawing", &Figures::memory, "MB"}})
        report(std::string(name) + " / the other program", {median(own.*figures), median(others.*figures)},
               unit, atMost(1.15));
}

const Bench bench("window", [](const Options& options) {
    homeFolder = options.home;
    const char* other = std::getenv("RUXI_BENCH_AGAINST");
    // The program is sought one folder above that of this executable: /a/bench/b leads to
    // /a/ruxi-pintamo. An unset variable becomes an empty text, which means no comparison.
    measure(fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "ruxi-pintamo",
            other ? other : "");
});

}  // namespace

}  // namespace ruxi::window_bench
