// For how long the picture stands still while a child goes from screen to screen: from home to a template, to
// the replay of its drawing, to a machine and the first steps of a lesson; and how many pictures a second
// show a drive. In a real window, with a real mouse; and again as an old laptop does it, which has two cores.

#include <sched.h>

#include <array>
#include <chrono>
#include <deque>
#include <numeric>

#include "app/car/race/game.h"
#include "app/car/race/helper.h"
#include "app/saved_cars.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/device/viewport.h"
#include "engine/display/layer.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "measure.h"
// Last: the X headers define macros with common names.
#include "window/virtual_screen.h"

namespace ruxi::pauses_bench {

namespace {

// The size of the virtual screen and of the window on it, in pixels. Places in a Gesture are in
// stage units instead, and Hand::point() converts them.
struct Size {
    int width, height;
    std::string text() const { return std::to_string(width) + "x" + std::to_string(height); }
};
constexpr Size laptop{1366, 768}, largeLaptop{1920, 1080}, upright{768, 1024};

// A press on an object, or on the first of some places, and on along the others.
struct Gesture {
    // Counted in engine time from the release of the button after the gesture before, or from 0
    // for the first.
    double wait;  // ms before it
    // Without a target, way must hold at least one place, because begin() presses on the first
    // corner.
    const char* target = nullptr;
    std::vector<Vec2> way = {};
};

// The order matters: each target must appear on the screen that the gestures before it lead to. A
// target that never comes ends the run with an error.
const std::vector<Gesture> visit = {
    {1500, "play"},
    {2000, "add_new"},
    {400, "template 1"},
    {3000, nullptr, {{1000, 420}, {1080, 340}, {1020, 260}, {1120, 180}}},
    {1200, "drop"},
    {800, "back"},
    {2000, "back"},
    {2000, "gallery"},
    {1500, "drawing 1/video"},
    {4000, "ui7-icon-x"},
    {800, "back"},
    {2000, "play"},
    {2000, "animal"},
    {400, "game1"},
    {2500, "character 1"},
    {400, "pig"},
    {1000, "coin", {{1254, 680}}},
    {3500, "card"},
    {400, "btn_next"},
    {2500, "next_step"},
    {3000,
     nullptr,
     {{654, 307}, {1086, 253}, {1198, 843}, {962, 1058}, {318, 1017}, {162, 747}, {390, 248}, {654, 291}}},
    {400, "next_step"},
};

// Draws nothing, and notes when it was asked to: once for each picture.
class Watch : public DisplayObject {
  public:
    const char* kind() const override { return "watch"; }
    std::vector<double> pauses;  // in ms

  protected:
    void draw(Painter&) override {
        const Clock::time_point now = Clock::now();
        // The first picture only sets last_, so n pictures give n - 1 pauses.
        if (last_) pauses.push_back(std::chrono::duration<double, std::milli>(now - *last_).count());
        last_ = now;
    }

  private:
    using Clock = std::chrono::steady_clock;
    std::optional<Clock::time_point> last_;
};

// Moves the pointer once a tick.
class Hand {
  public:
    Hand(VirtualScreen& screen, Size size) : screen_(screen), size_(size) {}

    // Returns false once all is done.
    bool tick() {
        // A gesture under way goes first: one place a tick. With the last place the button is
        // released, and the wait for the next gesture starts.
        if (!way_.empty()) {
            point(way_.front());
            way_.pop_front();
            if (way_.empty()) {
                screen_.setButton(false);
                restsFrom_ = engineTime();
            }
            return true;
        }
        // Goes on for 2.5 s after the last release, so that the pauses which the last press causes
        // are noted too.
        if (next_ == visit.size()) return engineTime() < restsFrom_ + 2500;
        const Gesture& gesture = visit[next_];
        if (engineTime() >= restsFrom_ + gesture.wait) begin(gesture);
        return true;
    }

  private:
    void begin(const Gesture& gesture) {
        std::vector<Vec2> corners = gesture.way;
        if (gesture.target) {
            const Ref<DisplayObject> object = findTouchable(gesture.target);
            // A target that isn't there yet is looked for again at each tick, for up to 5 s beyond
            // the wait: the first "play" may come until 6500 ms. next_ has not moved yet, so the
            // same gesture is tried again.
            if (!object && engineTime() < restsFrom_ + gesture.wait + 5000) return;
            if (!object) throw ProgramError(std::string("there is no ") + gesture.target);
            corners.insert(corners.begin(), object->contentBounds().centre());
        }
        ++next_;
        constexpr int ticksOfPart = 5;
        point(corners.front());
        screen_.setButton(true);
        // The pointer stays on the first corner for five ticks, which is all there is to a tap. A
        // drag moves on only after that.
        way_.assign(ticksOfPart, corners.front());
        for (std::size_t i = 1; i < corners.size(); ++i)
            for (int tick = 1; tick <= ticksOfPart; ++tick)
                way_.push_back(corners[i - 1] + (corners[i] - corners[i - 1]) * (1.0 * tick / ticksOfPart));
    }

    void point(Vec2 place) {
        const Vec2 pixel = viewport().toWindow(size_.width, size_.height).apply(place);
        screen_.movePointer(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    VirtualScreen& screen_;
    Size size_;
    std::size_t next_ = 0;
    std::deque<Vec2> way_;  // while the button is down
    double restsFrom_ = 0;
};

Options inWindow(const Options& given, Size size) {
    // Changes a copy, so the home folder and the seed stay those of the given options.
    Options options = given;
    options.headless = false;
    options.width = size.width;
    options.height = size.height;
    return options;
}

void visitAll(const Options& given, Size size) {
    // Made before the engine, which opens its window on it, and destroyed after it.
    VirtualScreen screen(size.width, size.height);
    Engine engine(inWindow(given, size));
    enterScenes();
    if (!startProgram({}, "home")) throw ProgramError("the program does not start");
    const Ref<Watch> watch = createIn<Watch>(dialogLayer());
    Hand hand(screen, size);
    // The handler holds hand and engine by reference. Both live until run() has returned, which
    // happens once the hand is done.
    enterFrame().add([&](const FrameEvent&) {
        if (!hand.tick()) engine.exit();
    });
    engine.run();
    std::vector<double>& pauses = watch->pauses;
    // Longest first, so that front() is the longest pause. At least two pictures must have been
    // drawn.
    std::ranges::sort(pauses, std::greater());
    const auto above = [&](double limit) {
        return static_cast<double>(std::ranges::count_if(pauses, [=](double time) { return time > limit; }));
    };
    report("from home to template, replay, machine and lesson, " + size.text() + ": the longest pause",
           pauses.front(), "ms", atMost(100));
    report("  pauses above 50 ms", above(50), "", atMost(8));
}

// Through the first section.
void driveAlong(const Options& given, Size size, double leastPictures) {
    // The watch is only created after the run-up, so loading and the start of the drive leave no
    // pauses in the figure.
    constexpr double runUp = 3000, watched = 8000;  // ms
    VirtualScreen screen(size.width, size.height);
    Engine engine(inWindow(given, size));
    setUpApp(given);
    const Ref<car::RaceGame> game = new car::RaceGame(create<Group>(), car::whollyPaintedCar(), {"1"});
    game->create();
    game->start();
    game->startTracking();
    game->touch({.x = 1500});  // the right pedal
    Ref<Watch> watch;
    enterFrame().add([&](const FrameEvent& event) {
        if (!watch && event.time > runUp) watch = createIn<Watch>(dialogLayer());
        if (event.time > runUp + watched) engine.exit();
    });
    engine.run();
    game->exit();
    // The sum of the pauses is the time between the first and the last picture seen. 400 pauses in
    // 8000 ms make 50 pictures a second.
    const double time = std::accumulate(watch->pauses.begin(), watch->pauses.end(), 0.0);
    report("pictures of a drive a second, " + size.text(),
           1000 * static_cast<double>(watch->pauses.size()) / time, "", atLeast(leastPictures));
}

// When the popup comes at the end of the first section.
void reachGoal(const Options& given, Size size) {
    {
        Engine engine(given);
        setUpApp(given);
        car::saveCar(car::whollyPaintedCar());
    }
    VirtualScreen screen(size.width, size.height);
    Options options = inWindow(given, size);
    options.scene = "game";
    Engine engine(options);
    enterScenes();
    if (!startProgram(options, "home")) throw ProgramError("the program does not start");
    const Ref<Watch> watch = createIn<Watch>(dialogLayer());
    constexpr double start = 4000, patience = 90'000;
    std::size_t pausesBefore = 0;
    double goalTime = 0;
    bool isDriving = false;
    enterFrame().add([&](const FrameEvent& event) {
        // goalTime is 0 until the popup is seen, so the search stops after the first find.
        if (goalTime == 0 && findShown("play_finish")) {
            goalTime = event.time;
            // One back, so that the last pause noted before the popup was found counts as well.
            pausesBefore = watch->pauses.size() - 1;
        }
        // Ends two seconds after the popup, or after 90 s if it never comes, which is reported as
        // an error below.
        if (event.time > (goalTime > 0 ? goalTime + 2000 : patience)) engine.exit();
        const Ref<DisplayObject> pedal = findTouchable("right");
        // Tries at each tick from 4 s on until the pedal can be touched, then presses it once. The
        // button is never released, so the car keeps driving.
        if (isDriving || !pedal || event.time < start) return;
        const Vec2 pixel =
            viewport().toWindow(size.width, size.height).apply(pedal->contentBounds().centre());
        screen.movePointer(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
        screen.setButton(true);
        isDriving = true;
    });
    engine.run();
    if (goalTime == 0) throw std::runtime_error("the car does not reach the goal");
    const auto first = watch->pauses.begin() + static_cast<std::ptrdiff_t>(pausesBefore);
    report("the popup at the goal of a road: the longest pause",
           *std::max_element(first, watch->pauses.end()), "ms", atMost(50));
}

const Bench bench("pauses", [](const Options& options) {
    visitAll(options, laptop);
    reachGoal(options, laptop);
    visitAll(options, upright);
});

const Bench twoCores("pauses_two_cores", [](const Options& options) {
    // Set before any engine exists: threads inherit the cores of the thread that starts them. It
    // lasts for the rest of the process, so this is a bench of its own and not a part of "pauses".
    cpu_set_t cores;
    CPU_ZERO(&cores);
    for (const int core : {0, 1}) CPU_SET(core, &cores);
    if (sched_setaffinity(0, sizeof(cores), &cores) != 0) throw std::runtime_error("no two cores");
    visitAll(options, laptop);
    driveAlong(options, laptop, 50);
    driveAlong(options, largeLaptop, 33);
});

}  // namespace

}  // namespace ruxi::pauses_bench
