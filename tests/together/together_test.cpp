#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/draw/picture_codec.h"
#include "engine/link/socket_link.h"
#include "test_run.h"
// Last: the X headers define macros with common names.
#include "window/virtual_screen.h"

namespace ruxi {
namespace {

namespace fs = std::filesystem;

// For each place of the 1536 x 2048 design: '#' where there is crayon, '.' where there is paper.
// `shift` is how far down the shot shows the design.
std::string inkAt(const std::string& shot, const std::vector<std::pair<int, int>>& places, int shift = 0) {
    std::ifstream file(testing::TempDir() + shot, std::ios::binary);
    const RawPicture picture = decodeRaw(std::string(std::istreambuf_iterator<char>(file), {})).value();
    const double scale = picture.height / 2048.0;
    std::string marks;
    for (const auto& [x, y] : places) {
        const auto column = static_cast<int>(picture.width / 2.0 + (x - 768) * scale);
        const auto row = static_cast<int>((y + shift) * scale);
        int darkest = 255;
        for (int i = 0; i < 25; ++i)
            for (int channel = 0; channel < 3; ++channel) {
                const int pixel = (row + i / 5 - 2) * picture.width + column + i % 5 - 2;
                darkest =
                    std::min<int>(darkest, static_cast<unsigned char>(picture.rgba.at(4 * pixel + channel)));
            }
        marks += darkest < 150 ? '#' : '.';
    }
    return marks;
}

// Its shots land in the test's folder.
bool playTogether(const std::string& name) {
    const std::string command = "cd '" + testing::TempDir() + "' && RUXI_PROGRAM='" RUXI_PROGRAM "' '" +
                                sourceFile("tools/together").string() + "' '" +
                                sourceFile("tests/together/" + name + ".play").string() + "'";
    return std::system(command.c_str()) == 0;
}

TEST(Together, ThreeCopiesShowTheSameStrokes) {
    ASSERT_TRUE(playTogether("drawing_together"));
    // Before the invitation; both at once; after the TV joined; rubbed out; the two last strokes.
    const std::vector<std::pair<int, int>> places = {{400, 1100}, {600, 1150}, {500, 400}, {768, 1450},
                                                     {952, 750},  {1120, 400}, {200, 950}};
    constexpr int halfTheTray = 186;  // the TV centres the drawing area
    EXPECT_EQ(inkAt("left.png", places), "####...");
    EXPECT_EQ(inkAt("right.png", places), "####...");
    EXPECT_EQ(inkAt("big.png", places, halfTheTray), "####...");
    EXPECT_EQ(inkAt("big-end.png", places, halfTheTray), "####.##");
}

TEST(Together, ALessonEndsWithTwoDrawingsInEachGallery) {
    ASSERT_TRUE(playTogether("lesson"));
    // The teacher's wall and the line taken back, before the student's turn.
    EXPECT_EQ(inkAt("teacher.png", {{400, 1100}, {768, 1600}}), "#.");
}

TEST(Together, TurnsShowTheSameStrokesOnATvThatJoinsLate) {
    ASSERT_TRUE(playTogether("pingpong"));
    // The first turn; taken back; under the finger when the time ran out; after that.
    for (const char* shot : {"left.png", "clock.png", "big.png"})
        EXPECT_EQ(inkAt(shot, {{400, 1100}, {768, 1700}, {700, 1500}, {1200, 1700}}), "#.#.") << shot;
}

TEST(Together, TwoHalvesMakeOneCharacterOnScreensOfDifferentWidth) {
    ASSERT_TRUE(playTogether("cooperation"));
    // The body, and an eye and the mouth that the other child drew zoomed in.
    EXPECT_EQ(inkAt("big.png", {{1028, 1450}, {409, 642}, {684, 915}}), "###");
    for (const char* shot : {"left-card.png", "right-card.png"})
        EXPECT_EQ(inkAt(shot, {{923, 1078}, {554, 587}, {718, 758}, {718, 481}}), "###.") << shot;
}

TEST(Together, BothCardsGiveTheCupAndAFaceToTheSameDrawing) {
    ASSERT_TRUE(playTogether("contest"));
}

TEST(Together, AnotherRoundKeepsTheTvAndAThirdChildCanInviteOverTheCard) {
    ASSERT_TRUE(playTogether("again"));
}

// The least that a window manager does: it shows windows, and gives one that asks for it as a panel does the
// front, or not. To be served from time to time.
class WindowManager {
  public:
    explicit WindowManager(Display* display) : display_(display) {
        const XID root = DefaultRootWindow(display),
                  own = XCreateSimpleWindow(display, root, 0, 0, 1, 1, 0, 0, 0);
        for (const XID window : {root, own})
            XChangeProperty(display, window, atom("_NET_SUPPORTING_WM_CHECK"), XA_WINDOW, 32, PropModeReplace,
                            reinterpret_cast<const unsigned char*>(&own), 1);
        XSelectInput(display, root, SubstructureRedirectMask);
        XSync(display, False);
    }

    void serve() {
        while (XPending(display_)) {
            XEvent event;
            XNextEvent(display_, &event);
            if (event.type == MapRequest) show(event.xmaprequest.window);
            if (event.type != ClientMessage || event.xclient.message_type != atom("_NET_ACTIVE_WINDOW"))
                continue;
            constexpr long byPanel = 2;
            hasBeenAsked |= event.xclient.data.l[0] == byPanel;
            if (isWilling && event.xclient.data.l[0] == byPanel) show(event.xclient.window);
        }
    }

    bool isWilling = true, hasBeenAsked = false;

  private:
    Atom atom(const char* name) const { return XInternAtom(display_, name, False); }
    void show(XID window) {
        XMapRaised(display_, window);
        XSetInputFocus(display_, window, RevertToNone, CurrentTime);
        XSync(display_, False);
    }

    Display* display_;
};

// Real windows, three quarters as wide as the virtual screen, and the user's folders in a place
// of the test's.
class RealCopies : public testing::Test {
  protected:
    RealCopies() {
        for (const char* name : {"XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_CONFIG_HOME"})
            setenv(name, (testing::TempDir() + name).c_str(), 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
    }

    std::vector<std::string> command() const {
        return {RUXI_PROGRAM,   "--size", "384x512",     "--link", "machine",
                "--link-group", group,    "--device-id", "first"};
    }
    static fs::path folder(const char* name) { return fs::path(testing::TempDir()) / "XDG_DATA_HOME" / name; }

    // In real time, since these copies have clocks of their own.
    bool until(
        const std::function<bool()>& condition, const std::function<void()>& meanwhile = [] {}) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            meanwhile();
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            link.serve();
        }
        return true;
    }
    bool finds(std::size_t copies) {
        return until([&] { return link.devices().size() == copies; },
                     [&] { link.search(true), link.serve(); });
    }

    // Places are those of the design, a quarter of its size here.
    void drag(int x, int y, int way = 0) {
        screen.movePointer(left + x / 4, y / 4);
        screen.setButton(true);
        for (int i = 1; i <= 8; ++i) screen.movePointer(left + (x + way * i / 8) / 4, y / 4);
        screen.setButton(false);
    }
    bool shows(int x, int y, std::uint32_t colour) {
        return screen.pixels(left + x / 4, y / 4, 1, 1)[0] == colour;
    }
    // Waits for the control to show its colour, and taps it until it has gone.
    bool use(int x, int y, std::uint32_t colour) {
        return until([&] { return shows(x, y, colour); }) &&
               until([&] { return !shows(x, y, colour); }, [&] { drag(x, y); });
    }

    void invite() {
        link.send("first",
                  {Command::gotoScene, R"({"originalDeviceId":"test","name":"app.ui.scene_tutorial_draw",)"
                                       R"("signalPrefix":"dual_draw","params":{"sceneData":{}}})"});
    }

    bool isShown(XID window) {
        XWindowAttributes look{};
        return window && XGetWindowAttributes(screen.display(), window, &look) &&
               look.map_state == IsViewable;
    }
    // 0 when there is none.
    XID windowNamed(const std::string& title) {
        XID root = 0, parent = 0, *children = nullptr;
        unsigned count = 0;
        XQueryTree(screen.display(), DefaultRootWindow(screen.display()), &root, &parent, &children, &count);
        XID found = 0;
        for (unsigned i = 0; i < count; ++i) {
            char* name = nullptr;
            if (XFetchName(screen.display(), children[i], &name) && title == name) found = children[i];
            XFree(name);
        }
        XFree(children);
        return found;
    }

    static constexpr std::uint32_t leaf = 0x6CC66A, mint = 0x3DBFA5, sky = 0x49B5E8, key = 0x3566C9;
    static constexpr int besideTheMiddle = 128;
    int left = besideTheMiddle / 2;  // of the window that is used
    VirtualScreen screen{384 + besideTheMiddle, 512};
    const std::string group = newDeviceId();
    SocketLink link{{{"test", DeviceType::tv}, group}};
};

TEST_F(RealCopies, ASecondStartBringsTheWindowBackWithoutAWord) {
    XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });  // a window may go while it is asked
    Process first(command()), again(command());                  // children click until something happens
    ASSERT_TRUE(finds(1));
    EXPECT_TRUE(until([&] { return first.status() == 0 || again.status() == 0; }));
    const XID window = windowNamed("Ruxi Pintamo");
    ASSERT_TRUE(window);
    XUnmapWindow(screen.display(), window);
    XSync(screen.display(), False);
    Process second(command());
    EXPECT_TRUE(until([&] { return second.status() == 0 && isShown(window); }));
    EXPECT_FALSE(fs::exists(folder("ruxi-pintamo-2")));
}

TEST_F(RealCopies, ASecondStartEndsOnlyOnceTheWindowIsInFront) {
    XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    WindowManager manager(screen.display());
    const auto serve = [&] { manager.serve(); };
    const Process first(command());
    ASSERT_TRUE(until([&] { return windowNamed("Ruxi Pintamo") && !link.devices().empty(); },
                      [&] { link.search(true), serve(); }));
    const XID window = windowNamed("Ruxi Pintamo");
    XUnmapWindow(screen.display(), window);  // as when another desktop is shown
    manager.isWilling = false;
    Process refused(command());
    EXPECT_TRUE(until([&] { return isShown(windowNamed("Ruxi Pintamo is open already")); }, serve));
    EXPECT_TRUE(manager.hasBeenAsked);
    EXPECT_FALSE(refused.status());

    manager.isWilling = true;
    Process second(command());
    EXPECT_TRUE(until([&] { return second.status() == 0; }, serve));
    XID focus = 0;
    int revert = 0;
    XGetInputFocus(screen.display(), &focus, &revert);
    EXPECT_EQ(focus, window);
}

TEST_F(RealCopies, AnInvitationBringsAMinimisedWindowBack) {
    const Process first(command());
    ASSERT_TRUE(finds(1));
    const XID window = windowNamed("Ruxi Pintamo");
    ASSERT_TRUE(window);
    XUnmapWindow(screen.display(), window);
    XSync(screen.display(), False);
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    invite();
    EXPECT_TRUE(use(1016, 1400, leaf));
}

TEST_F(RealCopies, ANewWindowJoinsWithAFolderOfItsOwn) {
    const Process first(command());
    ASSERT_TRUE(finds(1));
    invite();  // the shortest way to a page that can invite
    ASSERT_TRUE(use(1016, 1400, leaf));
    link.disconnect("first");
    ASSERT_TRUE(use(516, 76, mint));
    // The same guess passes the grown-ups' sum sooner or later: a wrong one closes it.
    const auto guess = [&] {
        link.search(true);
        if (!shows(973, 1434, sky)) return;
        drag(973, 1434);
        if (until([&] { return shows(450, 970, key); })) drag(509, 970), drag(776, 1371);  // 18
    };
    ASSERT_TRUE(until([&] { return link.devices().size() == 2; }, guess));
    left = besideTheMiddle;
    ASSERT_TRUE(use(1016, 1400, leaf));

    const auto hasDrawing = [](const char* name) {
        std::error_code error;
        return !fs::is_empty(folder(name) / "documents/data", error) && !error;
    };
    EXPECT_TRUE(until([&] { return hasDrawing("ruxi-pintamo") && hasDrawing("ruxi-pintamo-2"); },
                      [&] { drag(400, 800, 400); }));
    // The new window ends when its screen does.
}

}  // namespace
}  // namespace ruxi
