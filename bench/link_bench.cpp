// Two devices and a TV, over real sockets on loopback. The far ends live in this process, and
// are served outside of the measured ticks.

#include "app/connect/connect_service.h"
#include "app/scenes.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "app/ui/two_device/game_canvas.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/pollers.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "engine/link/socket_link.h"
#include "engine/time/clock.h"
#include "lib/link/bridge.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"
#include "ten_minutes.h"

namespace ruxi::link_bench {

namespace {

// Looks only at the direct children of the current view. It returns null while no such page is
// shown, which timeToPage uses for waiting, but requireDrawn needs a page to be there.
Ref<tutorial_draw::CustomPage> shownPage() {
    for (const Ref<DisplayObject>& child : currentView()->children())
        if (const auto page = child.as<tutorial_draw::CustomPage>()) return page;
    return nullptr;
}

// A figure means nothing if the strokes did not arrive.
void requireDrawn(std::size_t bytes) {
    if (shownPage()->saver().packer()->stream().size() < bytes) throw ProgramError("strokes are missing");
}

// Each finger has its own column, 65 from the next, and swings up to 60 to both sides of it. It
// goes down 9 in a tick, from 400 to 1291, and starts again after 100 ticks, which is the length
// of a stroke in drawOnBothSides.
Vec2 fingerPlace(int finger, int tick) {
    return {150.0 + finger * 65 + 60 * std::sin(tick / 6.0), 400.0 + tick % 100 * 9};
}

// Holds the app with its engine, and plays the partner and the TV through two links of its own.
// One thread runs all of them, so whatever waits for an answer must keep serving the far ends. The
// measurements build on each other's state and run in the order given at the end.
class Devices {
  public:
    explicit Devices(const Options& options) : engine_(options), service_(options) {
        setUpApp(options);
        enterLibScenes();
        enterScenes();
        auto near = std::make_unique<SocketLink>(SocketLinkOptions{{"near"}, group_});
        // The port must be asked before the link moves into the bridge, as the local pointer is
        // empty afterwards.
        far_.introduce("near", near->port());
        bridge().open(std::move(near));
    }

    // Returns the processor time from the yes to the finished page, without the overlay's wait.
    double join(const std::string& drawing) {
        goHome();
        // Ends the connection that an earlier join may have left, so each round begins with a new
        // request.
        far_.disconnect("near");
        far_.send("near", {Command::gotoSceneWithBytes, connect::encodeRequest({.originalDeviceId = "far"}),
                           drawing});
        while (!findShown("alert")) tick();
        // These ticks pass before timeToPage starts its clock, which keeps the overlay's wait out
        // of the result.
        ticks(35);
        return timeToPage([&] { play("tap \"alert-2\""); });
    }

    void measureOpening() {
        // The same bytes are sent by the partner and written to the folder, so the ratio shows
        // what receiving a drawing costs beside opening it from a file.
        const std::string drawing = tenMinutes();
        makeFolder("data/long");
        writeFile("data/long/draw.pack", drawing);
        writeFile("data/long/data.json", encodeJson(toJson(DrawingDocument())));
        const auto receive = [&] {
            const double time = join(drawing);
            // Checked after the time is taken, so that the check is not part of it.
            requireDrawn(drawing.size());
            return time;
        };
        const auto reopen = [this] {
            goHome();
            return timeToPage(
                [] { gotoScene(scene_info::tutorial_draw({.dataDir = "data/long/", .type = "temp"})); });
        };
        report("ten minutes from the yes to the partner's page / reopened", takeTurns(5, receive, reopen),
               "ms", atMost(1.5));
    }

    void measureRest() {
        constexpr int rounds = 2000;
        // Lets the messages from joining run out before the counting starts.
        ticks(60);
        received_ = 0;
        // Runs only the pollers, not whole ticks, so that nothing but the idle work counts.
        // Messages that they send would still be noticed, because the far ends are served in the
        // 600 ticks below and the count is not reset in between.
        const double time = ownCost([] {
            for (int i = 0; i < rounds; ++i) runPollers(Poll::tick);
        });
        ticks(600);
        report("a link that nobody uses, for a tick", time / rounds, "ms", atMost(0.02));
        report("  messages that it sends in ten seconds", received_, "", atMost(0));
    }

    // Our finger to the far end's poll; a record there is on the canvas in the same tick.
    void measureDelay() {
        int slowest = 0;
        touches().press(1, {400, 600}, engineTime());
        for (int i = 0; i < 30; ++i) {
            // Waits 4, 5 and 6 ticks in turn, so that the moves do not all fall on the same beat
            // of a sender that works every few ticks.
            ticks(4 + i % 3);
            // Reset after the wait, or a late message from the move before would end the next loop
            // at once.
            received_ = 0;
            touches().move(1, {400.0 + i * 20, 620}, engineTime());
            int waited = 1;  // the far end may have polled just before our tick
            // A message that arrives in the first tick gives 2: one for that tick and one for the
            // start value.
            for (; received_ == 0; ++waited) tick();
            slowest = std::max(slowest, waited);
        }
        touches().release(1, {1000, 620}, engineTime());
        ticks(120);
        report("from a finger's move to the partner's canvas", slowest, "ticks", atMost(4));
    }

    void measureTwentyFingers() {
        connectTv();
        constexpr int tickCount = 1200;
        const SlowestTick slowest = drawOnBothSides(10, tickCount, {});
        constexpr std::size_t pointSize = 5;
        // Twenty fingers in 1,200 ticks make 24,000 points, or 120,000 bytes. Nine tenths of that,
        // 108,000, must be in the stream, which leaves room for a few ticks without a point.
        requireDrawn(20 * tickCount * pointSize * 9 / 10);
        slowest.report("ten fingers on each side and a TV", atMost(4), atMost(20));
    }

    void measureContest() {
        using namespace two_device;
        // The button is there because connectTv waited for it in measureTwentyFingers, so this
        // method must run after that one.
        play("tap \"tv-on\"");
        goHome();
        far_.disconnect("near");
        const RemoteDrawParams game{.partnerScreen = {1536, 2048},
                                    .courseInfo = wholeCharacters("animal")[0]};
        far_.send(
            "near",
            {Command::gotoScene,
             connect::encodeRequest({.mode = connect::Mode::vs, .originalDeviceId = "far", .game = game})});
        while (!findShown("alert")) tick();
        ticks(35);
        play("tap \"alert-2\"");
        while (!findShown("tv") || findShown("loading")) tick();
        // The contest is a new page, so the TV has to be connected once more.
        connectTv();
        tv_.send("near", {Command::signal, "vs_draw_monitor_sync"});
        while (!findShown("clock")) tick();
        far_.send("near", {Command::bytes, "vs_draw_magic_props", "art"});
        drawOnBothSides(5, 3500, {768, 1024})
            .report("a contest with five fingers each, a prop and a TV", atMost(4), atMost(50));

        // Both canvases have the same parent, so the partner's is found by its name from our own.
        const auto own = findShown("canvas").as<GridMultitouchCanvas>();
        const auto partners = own->parent()->child("other-canvas").as<GridMultitouchCanvas>();
        // Scores of empty canvases would cost next to nothing and make the figure worthless.
        if (own->isEmpty() || partners->isEmpty()) throw ProgramError("strokes are missing");
        const CellSet course = own->getRecordGrids();  // more than any character has
        report("  both scores", cost([&] {
                   for (const auto& canvas : {own, partners})
                       calcScore(course, Grid::spread(canvas->getRecordGrids(), 1));
               }),
               "ms", atMost(10));

        // Puts the strokes of both players into one drawing. This must happen before join goes
        // home and leaves the page with the canvases.
        const Ref<DrawDataPacker> both = packStream();
        for (const auto& canvas : {own, partners}) both->load(canvas->packer()->stream());
        // Nothing is begun here: the ticks go on until the contest's time is up and the card opens
        // by itself.
        const double card = timeToPopup("result");
        // Completes pending file work, so that it does not run into the next measurement.
        finishFileWork();
        // Called only to bring up a page with all these strokes; its time is not used.
        join(both->stream());
        ticks(120);
        window_.paint();
        const Vec2 finish = findShown("finish")->worldPlace();
        // The press stays outside of the timing, which begins with the release.
        touches().press(1, finish, engineTime());
        const double popup =
            timeToPopup("draw_complete", [&] { touches().release(1, finish, engineTime()); });
        report("  from time-up to the card's first picture / finish popup of a drawing", {card, popup}, "ms",
               atMost(1.5));
    }

  private:
    // Each step waits for what the next one needs: the TV must be in the list before it is tapped,
    // and connected before it can send its answer. At the end the button for a connected TV is
    // shown.
    void connectTv() {
        play("tap \"tv\"");
        while (!findShown("device-tv")) tick();
        ticks(20);
        play("tap \"device-tv\"");
        while (!tv_.isConnected("near")) tick();
        tv_.send("near", {Command::signal, "monitor_answer_yes,2304,2048"});
        while (!findShown("tv-on")) tick();
    }

    // The partner counts its places from `origin`.
    SlowestTick drawOnBothSides(int fingers, int tickCount, Vec2 origin) {
        // The partner's touches are batched by the app's own sender, but leave through the far
        // link.
        TouchEventSender farFingers([this](const std::string& id, const std::string& batch) {
            far_.send(id, {Command::touches, batch});
        });
        farFingers.setTargetDeviceId("near");
        window_.paint();  // the page itself
        SlowestTick slowest;
        for (int now = 0; now < tickCount; ++now) {
            // A stroke takes 100 ticks: it begins at 0, moves from 1 to 98 and ends at 99. So
            // tickCount must be a multiple of 100, or the last strokes stay open.
            const TouchPhase phase = now % 100 == 0    ? TouchPhase::began
                                     : now % 100 == 99 ? TouchPhase::ended
                                                       : TouchPhase::moved;
            // The partner's fingers count from 10, so that their numbers and columns differ from
            // ours, which start at 0.
            for (int finger = 10; finger < 10 + fingers; ++finger)
                farFingers.addEvent({phase,
                                     {.text = std::to_string(finger)},
                                     fingerPlace(finger, now) - origin,
                                     BrushLook{"brush_test04", 26}});
            // Sends every third tick, and also when a stroke ends, which need not fall on one:
            // tick 99 does, tick 199 does not.
            if (now % 3 == 0 || phase == TouchPhase::ended) farFingers.flush();
            slowest.add(window_, [&] {
                for (int finger = 0; finger < fingers; ++finger)
                    moveFinger(finger, phase, fingerPlace(finger, now));
                // Calls the engine directly, since tick() would add the serving of the far ends to
                // the measured time.
                engine_.tick();
            });
            serveFarEnds();
        }
        return slowest;
    }

    // The tick that opens the popup, and its first picture. What was shown before is painted already.
    double timeToPopup(
        const char* name, const std::function<void()>& begin = [] {}) {
        window_.paint();
        for (bool isFirst = true;; isFirst = false) {
            // Taken anew in each turn, so the ticks spent waiting do not count. If the popup opens
            // in the fiftieth tick, the result holds that tick, the one after it and the picture.
            const double before = processorTime();
            if (isFirst) begin();
            tick();
            if (!currentView()->child(name)) continue;
            tick();
            window_.paint();
            return processorTime() - before;
        }
    }

    static void moveFinger(int finger, TouchPhase phase, Vec2 place) {
        if (phase == TouchPhase::began) touches().press(finger, place, engineTime());
        if (phase == TouchPhase::moved) touches().move(finger, place, engineTime());
        if (phase == TouchPhase::ended) touches().release(finger, place, engineTime());
    }

    void serveFarEnds() {
        for (SocketLink* end : {&far_, &tv_}) {
            end->serve();
            // Counts the messages of both ends together. measureRest and measureDelay set the
            // count to 0 before they use it.
            received_ += static_cast<int>(end->takeEvents().size());
        }
    }
    // The loops that wait must use this and not the engine's tick alone, for the far ends would
    // otherwise never be served and their answers never come.
    void tick() {
        engine_.tick();
        serveFarEnds();
    }
    void ticks(int count) {
        for (; count > 0; --count) tick();
    }
    void play(const char* line) { Play(engine_).line(line); }
    void goHome() {
        gotoScene(scene_info::home());
        ticks(120);
    }
    // The page before must be gone already, or it would be found at once and end the wait. That is
    // why the callers go home first.
    double timeToPage(const Work& begin) {
        return cost([&] {
            begin();
            while (!shownPage() || !shownPage()->isReady()) tick();
            window_.paint();
        });
    }

    Engine engine_;
    ShownStage window_;
    connect::Service service_;
    // Members are built in the order of their declaration, so the group must stand before the two
    // links that receive it.
    const std::string group_ = newDeviceId();
    SocketLink far_{{{"far"}, group_}}, tv_{{{"tv", DeviceType::tv}, group_}};
    int received_ = 0;
};

const Bench bench("link", [](const Options& options) {
    // The options arrive as const, so a copy carries the changed reach.
    Options linked = options;
    linked.link = Reach::machine;
    Devices devices(linked);
    devices.measureOpening();
    // The last opening may have been from a file, without a partner. An empty drawing gives the
    // next three measurements a fresh page that is shared with one.
    devices.join("");
    devices.measureRest();
    devices.measureDelay();
    devices.measureTwentyFingers();
    devices.measureContest();
});

}  // namespace

}  // namespace ruxi::link_bench
