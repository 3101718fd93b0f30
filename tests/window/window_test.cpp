/*
 * Runs the engine in real windows on virtual screens and checks both directions: the pixels that
 * reach the screen and the input that reaches the engine. The interactive tests hook a callback
 * into the engine's frames, which counts ticks, acts at chosen ones and finally calls exit, so
 * that a lost event ends in a failed check and not in a hang. Several let a second thread move the
 * mouse while run() holds the main one. The RealWindow tests share one screen but get an engine
 * each, so whatever a test leaves on the screen is still there for the next.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <filesystem>
#include <functional>
#include <thread>
#include <vector>

#include "engine/app/engine.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "engine/time/frames.h"
// Last: the X headers define macros with common names.
#include "window/virtual_screen.h"

namespace ruxi {
namespace {

constexpr int width = 300, height = 400;
// The waiting loops that sleep 10 ms a turn use it as their limit too, which makes about 6
// seconds.
constexpr int patience = 600;  // ticks; a busy machine may take its time

// X lists the children of the root from bottom to top, so the last one is the topmost window.
// There must be at least one, as the index is count - 1. The list belongs to the caller, hence
// XFree.
XID topWindow(const VirtualScreen& screen) {
    XID root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    XQueryTree(screen.display(), DefaultRootWindow(screen.display()), &root, &parent, &children, &count);
    const XID top = children[count - 1];
    XFree(children);
    return top;
}

// The engine in a real window, which fills a virtual screen at first.
class RealWindow : public testing::Test {
  protected:
    // The screen outlives every engine_ of the suite: it is set up before the first test is
    // constructed and goes after the last one is destroyed.
    static void SetUpTestSuite() { screen.emplace(width, height); }
    static void TearDownTestSuite() { screen.reset(); }

    static XID window() { return topWindow(*screen); }

    // Compares the screen with the engine's picture, pixel by pixel. The sizes come first, because
    // after a resize the picture may lag behind the window. The pixels are read from the screen's
    // corner, so the window has to lie at (0, 0) with nothing over it.
    bool showsThePicture() {
        XWindowAttributes actual;
        XGetWindowAttributes(screen->display(), window(), &actual);
        const Pixels picture = engine_.picture();
        if (actual.width != picture.width || actual.height != picture.height) return false;
        const std::vector<std::uint32_t> shown = screen->pixels(0, 0, picture.width, picture.height);
        for (std::size_t i = 0; i < shown.size(); ++i) {
            // The cast to uint8_t keeps a value above 127 from spreading a sign over the higher
            // bits. Alpha is not compared: the bytes 255, 51, 0, 255 have to show as 0xFF3300.
            const auto channel = [&](int index) {
                return std::uint32_t{std::uint8_t(picture.rgba[4 * i + index])};
            };
            if (shown[i] != (channel(0) << 16 | channel(1) << 8 | channel(2))) return false;
        }
        return true;
    }

    static inline std::optional<VirtualScreen> screen;
    Engine engine_{{.width = width, .height = height, .home = testing::TempDir()}};
};

TEST_F(RealWindow, showsThePictureWhateverHappens) {
    setBackground({0.9, 0.8, 0.6, 1});
    const Ref<Circle> ball = create<Circle>(400.0, 500.0, 150.0);
    ball->tint = {1, 0.2, 0, 0.7};
    Display* display = screen->display();
    // The other window is destroyed as soon as it is mapped. If it stayed, topWindow would take it
    // for the engine's window and every later comparison would fail.
    const auto cover = [&] {
        const XID other =
            XCreateSimpleWindow(display, DefaultRootWindow(display), 150, 200, 90, 90, 0, 0, 0xff);
        XMapWindow(display, other);
        XDestroyWindow(display, other);
    };
    const auto minimiseAndRestore = [&] {
        const XID own = window();
        XUnmapWindow(display, own);
        XMapWindow(display, own);
    };
    // The movements add up. Across, 400 + 33 + 1100 = 1533, and down, 500 - 71 + 1600 = 2029,
    // which puts the ball on the lower right corner. The next movement brings it back to (1033,
    // 1129).
    const std::vector<std::pair<const char*, std::function<void()>>> steps = {
        {"the start", [] {}},
        {"a movement", [&] { ball->translate(33, -71); }},
        {"a movement over the corner", [&] { ball->translate(1100, 1600); }},
        {"another window on top", cover},
        {"minimising", minimiseAndRestore},
        {"shrinking", [&] { XResizeWindow(display, window(), 251, 203); }},
        {"a movement in the small window", [&] { ball->translate(-500, -900); }},
        {"growing", [&] { XResizeWindow(display, window(), 290, 399); }},
        {"a removal", [&] { ball->removeSelf(); }},
    };
    std::size_t step = 0;
    int waited = 0;
    // `waited` is 0 on the tick that carries out a step and counts up while the picture is still
    // wrong. A match sets it back to 0, so the next tick starts the next step. The tick of the
    // step counts too, which leaves 599 comparisons before the failure is reported.
    enterFrame().add([&](const FrameEvent&) {
        if (waited++ == 0) {
            steps[step].second();
            // Waits until the server has carried out the requests, so that the next tick compares
            // with the new state. False leaves queued events alone.
            XSync(display, False);
        } else if (showsThePicture()) {
            waited = 0;
            if (++step == steps.size()) engine_.exit();
        } else if (waited == patience) {
            ADD_FAILURE() << "the window is wrong after " << steps[step].first;
            engine_.exit();
        }
    });
    engine_.run();
    // Fails as well if the engine stopped by itself before the last step.
    EXPECT_EQ(step, steps.size());
}

TEST_F(RealWindow, aFastMouseLosesNoPoint) {
    constexpr int moves = 200;
    std::vector<TouchEvent> events;
    touches().unhandled().add([&](TouchEvent& event) {
        events.push_back(event);
        if (event.phase == TouchPhase::ended) engine_.exit();
        return true;
    });
    const auto drag = [] {
        screen->movePointer(10, 50);
        screen->setButton(true);
        for (int i = 1; i <= moves; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            screen->movePointer(10 + i, 50);
        }
        screen->setButton(false);
    };
    // Declared after everything its thread uses, here and in the tests below: a jthread joins when
    // it is destroyed, and locals are destroyed in reverse order.
    std::jthread hand;
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        if (++ticks == 1) hand = std::jthread(drag);  // at once: the click may bring the focus
        if (ticks == patience) engine_.exit();
    });
    engine_.run();

    // One press, 200 moves and one release make 202 events. If the server or the engine merged
    // moves, there would be fewer. ASSERT stops here, as the loop below indexes the events.
    ASSERT_EQ(events.size(), moves + 2);
    // Pixels are taken at their centre and scaled to 1536 units across the window: the press at
    // pixel 10 gives 10.5 * 1536 / 300 = 53.76. The release, at index 201, is not part of this
    // loop.
    for (int i = 0; i <= moves; ++i) EXPECT_NEAR(events[i].x, (10.5 + i) * 1536.0 / width, 1e-6);
    EXPECT_TRUE(std::ranges::is_sorted(events, {}, &TouchEvent::time));
}

TEST_F(RealWindow, EachMouseButtonIsTheFingerAndASecondOneCountsForNothing) {
    std::string heard;
    touches().unhandled().add([&](TouchEvent& event) {
        // Any phase other than the beginning and the end becomes '!', so a stray move would spoil
        // the expected text too.
        heard += event.phase == TouchPhase::began ? '(' : event.phase == TouchPhase::ended ? ')' : '!';
        return true;
    });
    touches().press(7, {300, 300}, 0);  // the server never tells of its end
    // Two rounds of two overlapping buttons. In the first, the second button goes up before the
    // first one, in the second round after it. Each round may add just one "()".
    const std::pair<unsigned, bool> steps[] = {{3, true}, {1, true}, {1, false}, {3, false},
                                               {2, true}, {3, true}, {2, false}, {3, false}};
    std::jthread hand;
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        if (++ticks == 1)
            hand = std::jthread([&] {
                screen->movePointer(100, 100);
                for (const auto& [button, isDown] : steps) screen->setButton(isDown, button);
            });
        // The text starts with touch 7, which begins and is then dropped without a normal end:
        // "(!". The two rounds of buttons add "()()".
        if (heard == "(!()()" || ticks == patience) engine_.exit();
    });
    engine_.run();
    EXPECT_EQ(heard, "(!()()");
}

TEST_F(RealWindow, AStrokeThatMinimisingEndedDoesNotSwallowTheNextOne) {
    // Atomic, as the main thread counts while the other one waits for the counts.
    std::atomic<int> began = 0, cancelled = 0;
    touches().unhandled().add([&](TouchEvent& event) {
        began += event.phase == TouchPhase::began;
        cancelled += event.phase == TouchPhase::cancelled;
        return true;
    });
    const auto waitFor = [](const std::atomic<int>& count) {
        for (int i = 0; i < patience && count == 0; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    };
    std::jthread hand;
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        // `own` is looked up here, before the thread starts, and serves for both hiding and
        // showing the window.
        if (++ticks == 1)
            hand = std::jthread([&, own = window()] {
                screen->movePointer(100, 100);
                screen->setButton(true);
                // The press has to arrive before the window goes, or there would be no stroke to
                // cut short. In the same way the window returns only after the cancellation, so
                // the second press cannot be mixed up with the first stroke.
                waitFor(began);
                XUnmapWindow(screen->display(), own);
                screen->setButton(false);
                waitFor(cancelled);
                XMapWindow(screen->display(), own);
                screen->setButton(true);
                screen->setButton(false);
            });
        if (began == 2 || ticks == patience) engine_.exit();
    });
    engine_.run();
    EXPECT_EQ(began, 2);
}

TEST_F(RealWindow, AStrokeEndsWhenAnotherWindowComesOverIt) {
    std::string heard;
    touches().unhandled().add([&](TouchEvent& event) {
        heard += event.phase == TouchPhase::began ? '(' : event.phase == TouchPhase::ended ? ')' : '-';
        return true;
    });
    Display* display = screen->display();
    XID other = 0;
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        // This callback is a script in ticks: press at 10, cover the window once the press is
        // heard, release at 50 over the other window, move without a button until 89 and stop at
        // 90.
        if (++ticks == 10) {
            XSetInputFocus(display, window(), RevertToNone, CurrentTime);
            screen->movePointer(100, 100);
            screen->setButton(true);
        } else if (!other && heard == "(") {
            // Covers the right half, x from 150 to 299. The release at (200, 100) falls on it,
            // while the later moves at x = 100 fall on the engine's window again.
            other = XCreateSimpleWindow(display, DefaultRootWindow(display), 150, 0, 150, 400, 0, 0, 0xff);
            XMapWindow(display, other);
            XSetInputFocus(display, other, RevertToNone, CurrentTime);
            XSync(display, False);
            // Sets the clock to a known place, however long the press took to arrive. The release
            // then follows 30 ticks later.
            ticks = 20;
        } else if (other && ticks == 50) {  // by now the window knows
            screen->movePointer(200, 100);
            screen->setButton(false);
        } else if (other && ticks > 50 && ticks < 90) {
            screen->movePointer(100, 100 + ticks);
        } else if ((other && ticks == 90) || ticks == patience) {
            engine_.exit();
        }
    });
    engine_.run();
    // Without the press the other window was never created, and there is nothing to destroy.
    // Otherwise it has to go, as the next tests share the screen and look for the topmost window.
    ASSERT_TRUE(other);
    XDestroyWindow(display, other);
    // A stroke that was still open would turn the moves after the release into '-' at the end of
    // the text.
    EXPECT_TRUE(heard.starts_with("(") && heard.ends_with(")")) << heard;
}

TEST_F(RealWindow, AClosedTerminalEndsItLikeTheCloseButton) {
    bool hasEnded = false;
    systemEvents().add([&](SystemEvent event) { hasEnded |= event == SystemEvent::applicationExit; });
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        // By default either signal would kill the whole test program, so reaching the checks shows
        // that the engine handles both.
        if (++ticks == 2) raise(SIGPIPE);
        if (ticks == 4) raise(SIGHUP);
        if (ticks == patience) engine_.exit();
    });
    engine_.run();
    EXPECT_TRUE(hasEnded);
    // Reaching `patience` would mean that the fallback ended the run and not the signal.
    EXPECT_LT(ticks, patience);
}

TEST(WindowEdge, ItsFirstAndLastPixelsTakePresses) {
    constexpr int shortHeight = 350;  // its first row would be rounded to a place above the screen
    VirtualScreen screen(width, shortHeight);
    Engine engine{{.width = width, .height = shortHeight, .home = testing::TempDir()}};
    int presses = 0, ticks = 0;
    // The new count is also the answer of the handler, so it is true from the first press on.
    touches().unhandled().add([&](TouchEvent& event) { return presses += event.phase == TouchPhase::began; });
    std::jthread hand;
    enterFrame().add([&](const FrameEvent&) {
        if (++ticks == 1)
            hand = std::jthread([&] {
                // The two corners are (0, 0) and (299, 349).
                for (const auto& [x, y] : {std::pair(0, 0), {width - 1, shortHeight - 1}}) {
                    screen.movePointer(x, y);
                    screen.setButton(true);
                    screen.setButton(false);
                }
            });
        if (presses == 2 || ticks == patience) engine.exit();
    });
    engine.run();
    EXPECT_EQ(presses, 2);
}

TEST(WindowPlace, ItFillsALandscapeDisplayAndTwoShareAnyDisplay) {
    // A window on its own stays 48 below the height of the work area: 768 - 44 - 48 = 676. In the
    // upright display its height is 1080 * 4 / 3 = 1440, and (1920 - 48 - 1440) / 2 = 216 centres
    // it. The fixed size is centred likewise, at (1366 - 300) / 2 = 533 and (768 - 48 - 400) / 2 =
    // 160. Two windows share the whole work area, side by side or one above the other.
    const struct {
        int displayWidth, displayHeight, panel;  // which lies at the bottom
        Options options;
        int x, y, width, height;
        bool makesRoom = false;
    } cases[] = {
        {1366, 768, 44, {}, 0, 0, 1366, 676},
        {1366, 768, 44, {}, 0, 0, 683, 724, true},
        {1366, 768, 44, {.openerId = "first"}, 683, 0, 683, 724},
        {1080, 1920, 0, {}, 0, 216, 1080, 1440},
        {1080, 1920, 0, {}, 0, 0, 1080, 960, true},
        {1080, 1920, 0, {.openerId = "first"}, 0, 960, 1080, 960},
        {1366, 768, 0, {.monitor = true}, 0, 0, 1366, 720},
        {1366, 768, 0, {.width = 300, .height = 400, .monitor = true}, 533, 160, 300, 400},
    };
    for (const auto& each : cases) {
        const VirtualScreen screen(each.displayWidth, each.displayHeight);
        // Has to come before the engine is constructed. The engine never runs here, so the
        // constructor and makeRoom alone must put the window in place.
        screen.setWorkArea(each.displayWidth, each.displayHeight - each.panel);
        Options options = each.options;
        options.home = testing::TempDir();
        Engine engine(options);
        if (each.makesRoom) engine.makeRoom();
        XWindowAttributes actual;
        XGetWindowAttributes(screen.display(), topWindow(screen), &actual);
        EXPECT_EQ((std::array{actual.x, actual.y, actual.width, actual.height}),
                  (std::array{each.x, each.y, each.width, each.height}));
        // What a partner is told, and the next screen is laid out for.
        EXPECT_EQ(windowViewport().visibleArea(), Viewport::forWindow(each.width, each.height).visibleArea());
    }
}

// The desktop here ends programs whose windows don't keep to the size that they were given.
TEST(WaylandWindow, ItFillsTheDisplayFromTheStart) {
    const std::string folder = testing::TempDir(), name = "wayland-test";
    // Set before the desktop starts, as its socket is created in this folder. The loop below waits
    // for that socket to appear.
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
    const VirtualScreen screen(1366, 768);
    const Process desktop({"weston", "--backend=x11-backend.so", "--use-pixman", "--width=1366",
                           "--height=768", "--idle-time=0", "--socket=" + name});
    for (int i = 0; i < patience && !std::filesystem::exists(folder + name); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    // Only now, because the desktop itself needs the X display. From here on the engine can find
    // nothing but the Wayland socket.
    unsetenv("DISPLAY");
    setenv("WAYLAND_DISPLAY", name.c_str(), 1);

    Engine engine({.home = folder});
    const Bounds first = windowViewport().visibleArea();
    int ticks = 0;
    enterFrame().add([&](const FrameEvent&) {
        if (++ticks == 30) engine.exit();
    });
    engine.run();
    EXPECT_EQ(ticks, 30);
    EXPECT_EQ(engine.picture().width, 1366);
    // The area was noted before the first frame, so a window that got its real size only later
    // would show up here.
    EXPECT_EQ(windowViewport().visibleArea(), first);
}

}  // namespace
}  // namespace ruxi
