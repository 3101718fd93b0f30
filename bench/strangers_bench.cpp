// What another device can make the program keep, how it can slow it down, and what an hour with a friend
// needs. Each row has a process of its own, since memory that was freed says nothing.

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "app/connect/connect_service.h"
#include "app/courses/tutorial_draw_params.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/touches.h"
#include "engine/link/memory_link.h"
#include "engine/link/socket_link.h"
#include "engine/time/clock.h"
#include "lib/link/bridge.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"
#include "strokes/sharing/data_packer.h"
#include "strokes/sharing/touch_event_sender.h"
#include "ten_minutes.h"

namespace ruxi::strangers_bench {

namespace {

using connect::Mode;

constexpr double mostMegabytes = 300;

// Crosses a pipe as raw bytes in inOwnProcess(), so it may hold plain values only, no strings or
// pointers.
struct Result {
    double megabytes = 0;  // that the device has added, at most
    double seconds = 0;    // until it was lost, or stopped
};

// As many strokes as there is room for messages. The layers take turns.
std::string dots(int count) {
    std::string stream(1, 2);
    for (int i = 0; i < count; ++i) {
        put8(stream, brushRecord);
        putBrush(stream, {"brush_test04", 1}, 1 + i % 2);
        put8(stream, 1);
        // A grid 1300 dots wide, one unit apart: dot 1301 lies at 101, 101. It repeats after
        // 1,690,000 dots, more than any row here asks for, so no two dots of a stream share a
        // place.
        putPoint(stream, {100.0 + i % 1300, 100.0 + i / 1300 % 1300});
        put8(stream, 1);
        put8(stream, fingerEndRecord);
        put8(stream, 1);
    }
    return stream;
}

// Ten strokes down a high canvas. Other numbers give others, until all of it is coloured.
std::string colouredSheet(int number) {
    std::string stream(1, 2);
    for (int i = 0; i < 10; ++i) {
        put8(stream, brushRecord);
        putBrush(stream, {"brush_test06", 80}, 1);
        put8(stream, 1);
        for (double y = -1000; y < 3000; y += 40) {
            // 83 and 1516 share no divisor, so the strokes visit each of the 1516 columns once
            // before one repeats. Sheet 0 starts with 10, 93 and 176, sheet 1 with 840; after
            // sheet 151 all columns have been used.
            putPoint(stream, {10.0 + (number * 10 + i) * 83 % 1516, y});
            put8(stream, 1);
        }
        put8(stream, fingerEndRecord);
        put8(stream, 1);
    }
    return stream;
}

// Plays both sides in one process: engine_ runs the program that is measured, far_ is the other
// device, joined to it by a link in memory. The rows call ask() and then send(), and result()
// holds the highest memory that look() saw on the way. comeAnew() changes the device but keeps the
// peak, so one visit can take in several devices.
class Visit {
  public:
    explicit Visit(const Options& options) : engine_(options), service_(options) {
        setUpApp(options);
        enterLibScenes();
        enterScenes();
        bridge().open(std::move(near_));
        gotoScene(scene_info::home());
        engine_.advance(500);
        engine_.picture();
        window_.paint();
        // Taken when the home screen has been shown and painted, so that only what comes after it
        // counts as added.
        before_ = residentMegabytes();
    }

    // Under another id: for the program it is another device.
    void comeAnew() {
        // Copied first, for emplace() destroys the old link before it builds the new one. The ids
        // grow as far, far', far''.
        const std::string id = far_->id() + "'";
        far_.emplace(id, static_cast<MemoryLink&>(*bridge().link()));
        // send() makes no tick while this is set, so a new device has to clear it.
        isLost_ = false;
    }

    void ask(connect::SceneRequest request) {
        request.originalDeviceId = far_->id();
        far_->send("near", {Command::gotoSceneWithBytes, encodeRequest(request), request.bytesData});
        engine_.advance(600);
        if (findShown("alert")) Play(engine_).line("tap \"alert-2\"");
        // Five seconds of engine time in steps of 100 ms, with a look at the memory after each, so
        // that a peak while the scene opens is caught as well as the level it settles at.
        for (int i = 0; i < 50; ++i) {
            engine_.advance(100);
            look();
        }
    }

    // Until the device is lost. `make` gets the number of the tick.
    void send(int seconds, const std::function<LinkMessage(int)>& make, int ticksOfPicture = 60) {
        for (int now = 0; now < seconds * 60 && !isLost_; ++now) {
            far_->send("near", make(now));
            engine_.tick();
            for (const LinkEvent& event : far_->takeEvents()) isLost_ |= event.kind == LinkEvent::Kind::lost;
            if (now % ticksOfPicture == 0) look();
            // Tick 215,999 is the last of an hour and gives 3599.98, so a device that is kept to
            // the end scores just under 60 minutes. The limit of 59.9 below allows for that.
            result_.seconds = now / 60.0;
        }
        look();
    }

    Result result() const { return result_; }

  private:
    // Only a window gives back what earlier screens have freed.
    void look() {
        engine_.picture();
        window_.paint();
        result_.megabytes = std::max(result_.megabytes, residentMegabytes() - before_);
    }

    Engine engine_;
    ShownStage window_;
    connect::Service service_;
    // Order matters: far_ is built on *near_ and so comes after it. The constructor's body then
    // moves near_ to the bridge, which leaves it empty; comeAnew() therefore gets the link from
    // the bridge.
    std::unique_ptr<MemoryLink> near_ = std::make_unique<MemoryLink>("near");
    std::optional<MemoryLink> far_{std::in_place, "far", *near_};
    double before_ = 0;
    bool isLost_ = false;
    Result result_;
};

template <class Work>
auto inOwnProcess(const Work& work) {
    int ends[2];
    if (pipe(ends) != 0) throw ProgramError("no pipe");
    const pid_t child = fork();
    if (child == 0) {
        const auto result = work();
        // _exit() ends the copy without running the exit handlers and static destructors it has
        // inherited from the parent.
        _exit(write(ends[1], &result, sizeof result) == sizeof result ? 0 : 1);
    }
    // The parent must give up its own writing end. Otherwise read() would wait forever when the
    // child dies without an answer, as the pipe would still have a writer.
    close(ends[1]);
    decltype(work()) result;
    const bool hasAnswered = read(ends[0], &result, sizeof result) == sizeof result;
    close(ends[0]);
    waitpid(child, nullptr, 0);
    if (!hasAnswered) throw ProgramError("a visit has failed");
    return result;
}

Result visit(const Options& options, const std::function<void(Visit&)>& work) {
    return inOwnProcess([&] {
        Visit visit(options);
        work(visit);
        return visit.result();
    });
}

// The two crayons of the tray as they come. The second one is a spray of fine flecks.
const BrushLook outlining{"brush_test04", 26}, colouring{"brush_test06", 80};

// Fingers that draw strokes of 100 ticks, or dots.
LinkMessage touches(int now, int fingers, const BrushLook& crayon, bool isDots) {
    std::string batch;
    for (int finger = 0; finger < fingers; ++finger) {
        const auto add = [&](TouchPhase phase) {
            const double angle = now / 6.0, x = 200 + finger * 331 % 1100;
            batch += encodeTouch({phase,
                                  {.text = std::to_string(finger)},
                                  {x + 60 * std::sin(angle), 300.0 + now % 100 * 2 + finger * 97 % 1200},
                                  crayon,
                                  1 + (crayon == colouring)}) +
                     ";";
        };
        // A stroke begins at tick 0 of each hundred, moves through 1 to 98 and ends at 99. A dot
        // begins and ends within one tick, so its batch holds two events for each finger.
        if (isDots || now % 100 == 0) add(TouchPhase::began);
        if (!isDots && now % 100 > 0 && now % 100 < 99) add(TouchPhase::moved);
        if (isDots || now % 100 == 99) add(TouchPhase::ended);
    }
    return {Command::touches, batch};
}

// They leave the drawing area and come back, each time as a new stroke.
LinkMessage overTheEdge(int now, const char* mark = "") {
    std::string batch = mark;
    // The fingers go down once, at tick 0 on x = 767. After that they only move, to 769 on odd
    // ticks and back on even ones, across the middle at 768.
    for (int finger = 0; finger < 32; ++finger)
        batch += encodeTouch({now == 0 ? TouchPhase::began : TouchPhase::moved,
                              {.text = std::to_string(finger)},
                              {768.0 + (now % 2 ? 1 : -1), finger * 10.0}}) +
                 ";";
    return {Command::touches, batch};
}

// --- Callers over real sockets

// A device in a process of its own. From start() on it asks to show a drawing of 8 MB, which is too long, and
// whenever it is turned away it asks again.
class Caller {
  public:
    Caller(const std::string& id, const std::string& group) {
        if (pipe(start_) != 0) throw ProgramError("no pipe");
        process_ = fork();
        // Only the parent gets past here as a Caller. The copy goes into call(), which does not
        // return, so the destructor does not run there.
        if (process_ != 0) return;
        // If the parent dies without running the destructor, the kernel ends the caller too, which
        // would otherwise loop on.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        call(id, group);
    }
    Caller(const Caller&) = delete;
    ~Caller() {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
        for (const int end : start_) close(end);
    }
    void start(std::uint16_t port) const {
        if (write(start_[1], &port, sizeof port) != sizeof port) throw ProgramError("a caller has ended");
    }

  private:
    [[noreturn]] void call(const std::string& id, const std::string& group) const {
        // Made before the caller waits for its port, so that once started it has only to connect
        // and send.
        const LinkMessage request{Command::gotoSceneWithBytes,
                                  connect::encodeRequest({.originalDeviceId = id}),
                                  minutesOfDrawing(500, {"brush_test06", 80})};
        std::uint16_t port = 0;
        if (read(start_[0], &port, sizeof port) != sizeof port) _exit(1);
        SocketLink link({{id}, group});
        link.introduce("near", port);
        link.send("near", request);
        for (;; std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
            link.serve();
            for (const LinkEvent& event : link.takeEvents())
                if (event.kind == LinkEvent::Kind::lost) link.send("near", request);
        }
    }

    int start_[2];
    pid_t process_;
};

// A child who draws on a free sheet, at 60 ticks a second where the machine can.
class DrawingChild {
  public:
    DrawingChild(const Options& options, const std::string& group) : engine_(options), service_(options) {
        setUpApp(options);
        enterLibScenes();
        enterScenes();
        auto link = std::make_unique<SocketLink>(SocketLinkOptions{{"near"}, group});
        port_ = link->port();
        bridge().open(std::move(link));
        gotoScene(scene_info::tutorial_draw({.isDualDraw = true}));
        engine_.advance(2000);
        window_.paint();
    }
    std::uint16_t port() const { return port_; }

    double picturesPerSecond(int seconds) {
        using Clock = std::chrono::steady_clock;
        const Clock::time_point start = Clock::now(), end = start + std::chrono::seconds(seconds);
        int pictures = 0;
        for (Clock::time_point next = start; Clock::now() < end; ++pictures) {
            moveFinger(pictures);
            engine_.tick();
            window_.paint();
            if (findShown("alert")) throw ProgramError("a caller was heard");
            // A late picture moves the timetable instead of being made up for: after one of 40 ms
            // the next is due at once, but no burst follows. So a hold-up lowers the rate, which
            // stays near 60 at best.
            next = std::max(next + std::chrono::microseconds(16667), Clock::now());
            std::this_thread::sleep_until(next);
        }
        return pictures / std::chrono::duration<double>(Clock::now() - start).count();
    }

  private:
    static void moveFinger(int now) {
        const int step = now % 100;
        const Vec2 place{400 + 300 * std::sin(now / 6.0), 400.0 + step * 8};
        // ruxi:: is needed here, since the touches() above, which builds messages, hides the one
        // of the engine.
        if (step == 0) ruxi::touches().press(1, place, engineTime());
        if (step > 0 && step < 99) ruxi::touches().move(1, place, engineTime());
        if (step == 99) ruxi::touches().release(1, place, engineTime());
    }

    Engine engine_;
    ShownStage window_;
    connect::Service service_;
    std::uint16_t port_ = 0;
};

// The callers begin before the engine: a process that draws already can't be copied.
Pair picturesBesideCallers(const Options& options) {
    const std::string group = newDeviceId();
    const Caller first("first", group), second("second", group);
    DrawingChild child(options, group);
    // Both callers exist by now but have no port yet, so this rate is taken before they send
    // anything. It is what the other rate is compared with, hence second in the returned pair.
    const double alone = child.picturesPerSecond(5);
    first.start(child.port());
    second.start(child.port());
    return {child.picturesPerSecond(10), alone};
}

const Bench bench("strangers", [](const Options& options) {
    Options pad = options, tv = options;
    pad.link = tv.link = Reach::machine;
    pad.width = tv.width = 1920;
    pad.height = tv.height = 1080;
    tv.monitor = true;
    report("pictures a second of a drawing child, beside two callers with 8 MB / alone",
           inOwnProcess([&] { return picturesBesideCallers(pad); }), "", atLeast(0.9));

    const auto row = [](const char* name, const Options& own, const std::function<void(Visit&)>& work) {
        report(name, visit(own, work).megabytes, "MB", atMost(mostMegabytes));
    };
    row("an invitation full of dots, then dots until the partner is lost", pad, [](Visit& visit) {
        visit.ask({.bytesData = dots(500'000)});
        // 250 dots a tick make 15,000 a second, up to 900,000 in the minute if the device is not
        // lost before.
        visit.send(60, [](int now) { return touches(now, 250, {"brush_test04", 1}, true); });
    });
    row("a teacher whose fingers go over the edge", pad, [](Visit& visit) {
        visit.ask({.mode = Mode::tutorial, .game = {.partnerScreen = {1536, 2048}, .isStudent = true}});
        visit.send(300, [](int now) { return overTheEdge(now); });
    });
    const MonitorParams large{.sceneName = Mode::cooperation, .screenWH = {1536, 4096}};
    row("a big screen with two high canvases, full of dots", tv, [&](Visit& visit) {
        visit.ask({.mode = Mode::monitor, .monitor = large});
        const std::string drawings = *packMonitorBytesData({dots(60'000), dots(60'000)});
        visit.send(60, [&](int) {
            return LinkMessage{Command::bytes, tvSignalOf(Mode::cooperation, "bytes_data"), drawings};
        });
    });
    row("the same with fingers that go over the edge", tv, [&](Visit& visit) {
        visit.ask({.mode = Mode::monitor, .monitor = large});
        // The mark changes every two ticks and the side every tick, so both sides come up with and
        // without it: ticks 0 and 1 give 767 and 769 without the mark, ticks 2 and 3 the same with
        // it.
        visit.send(300, [](int now) { return overTheEdge(now, now % 4 < 2 ? "" : "M"); });
    });

    row("a big screen that ten devices fill with colours, one after the other", tv, [&](Visit& visit) {
        for (int device = 0; device < 10; ++device) {
            visit.ask({.mode = Mode::monitor, .monitor = large});
            visit.send(60, [](int now) {
                const std::string sheet = colouredSheet(now);
                return LinkMessage{Command::bytes, tvSignalOf(Mode::cooperation, "bytes_data"),
                                   *packMonitorBytesData({sheet, sheet})};
            });
            // The ten devices visit one and the same process, so what is kept of one still counts
            // when the next one comes.
            visit.comeAnew();
        }
    });

    const auto minutes = [&](const std::string& drawing, int fingers, const BrushLook& crayon) {
        // These rows report the time and not the memory, so the last argument of send() asks for a
        // picture only once in 3600 ticks, a minute of engine time.
        const Result result = visit(pad, [&](Visit& visit) {
            visit.ask({.bytesData = drawing});
            visit.send(
                3600, [=](int now) { return touches(now, fingers, crayon, false); }, 3600);
        });
        return result.seconds / 60;
    };
    report("minutes with a friend who has drawn for an hour, until it is lost",
           minutes(minutesOfDrawing(60), 1, outlining), "", atLeast(59.9));
    report("minutes with one who has coloured for an hour and goes on",
           minutes(minutesOfDrawing(60, colouring), 1, colouring), "", atLeast(59.9));
    report("minutes with one who scribbles with ten fingers and never pauses", minutes("", 10, outlining), "",
           atLeast(45));
    report("the same while it colours", minutes("", 10, colouring), "", atLeast(45));
});

}  // namespace

}  // namespace ruxi::strangers_bench
