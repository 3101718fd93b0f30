// Plays the installed program as a child would: started like an entry of the menu, not by root, in a real
// window, by the pointer alone. A twin without a window plays a file, and the pointer does what its finger
// does. So the twin says where things are, and what the window must show.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/start/start.h"
#include "lib/system/screen.h"
#include "test_run.h"
#include "window/virtual_screen.h"

namespace ruxi {
namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;

constexpr int width = 384, height = 512;
constexpr uid_t nobody = 65534;

// Asks at once and then every 50 ms, by the real clock. The condition comes before the look at the
// time, so it is tried at least once.
bool within(std::chrono::seconds time, const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + time;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(50ms);
    }
    return true;
}

struct InstalledTest : testing::Test {
    const fs::path prefix = std::getenv("RUXI_PREFIX") ? std::getenv("RUXI_PREFIX") : "";
    const fs::path home = prefix / "home";
    // Same size and seed as the program gets on its command line, so pictures can be compared
    // pixel by pixel and chance falls alike. Its home is a separate folder, so the files counted
    // at the end are the program's own.
    Engine twin{{.headless = true, .width = width, .height = height, .home = prefix / "twin", .seed = 1}};
    VirtualScreen display{width, height};
    // The twin's picture from before the tap or drag that is being played. followFinger holds the
    // window against it.
    Pixels expected;
    bool isDown = false;

    std::vector<std::string> command() const {
        fs::create_directory(home);
        std::vector<std::string> words;
        // Root hands the home over first, since after setpriv the program runs with another user
        // and group and no supplementary groups. The death signal ends the program if the test
        // dies.
        if (getuid() == 0) {
            EXPECT_EQ(chown(home.c_str(), nobody, nobody), 0);
            const std::string id = std::to_string(nobody);
            words = {"setpriv", "--reuid", id, "--regid", id, "--clear-groups", "--pdeathsig", "TERM"};
        }
        // env -i empties the environment, so the program sees just these three variables. It
        // starts in the root folder and is looked up in the installed bin folder alone.
        words.insert(words.end(),
                     {"env", "-i", "-C", "/", "HOME=" + home.string(), "PATH=" + (prefix / "bin").string(),
                      std::string("DISPLAY=") + std::getenv("DISPLAY"), "ruxi-pintamo", "--size",
                      std::to_string(width) + "x" + std::to_string(height), "--seed", "1", "--link", "off"});
        return words;
    }

    // Between window and twin, about a pixel: the mean over all channels, of 255.
    double difference(int x, int y, int reach) const {
        const std::vector<std::uint32_t> shown = display.pixels(0, 0, width, height);
        double sum = 0, count = 0;
        // The square is cut off at the window's edges. A reach of 12 well inside gives 24 x 24
        // pixels, so 1728 channels. A shown pixel packs red, green and blue from bit 16 downwards,
        // while the picture has four bytes a pixel, of which the fourth is left out.
        for (int row = std::max(0, y - reach); row < std::min(height, y + reach); ++row)
            for (int column = std::max(0, x - reach); column < std::min(width, x + reach); ++column)
                for (int c = 0, i = row * width + column; c < 3; ++c, ++count)
                    sum += std::abs(int(shown[i] >> (16 - 8 * c) & 255) - expected.rgba[4 * i + c]);
        return sum / count;
    }
    bool comesToLookAlike() const {
        // From the corner, a reach of the full height covers the whole window, as it is higher
        // than wide.
        return within(30s, [&] { return difference(0, 0, height) < 8; });
    }

    void followFinger() {
        const bool isPressed = touches().isPressed(1);
        if (isPressed) {
            const Vec2 place = touches().placeOf(1) * (width / screen().W);
            // On a busy machine the window is late with the button. Something may move there, too.
            if (!isDown) within(3s, [&] { return difference(place.x, place.y, 12) < 12; });
            // The pointer goes first, so that the button goes down at the new place. When the
            // finger lifts, the pointer stays and the release happens there.
            display.movePointer(place.x, place.y);
        }
        if (std::exchange(isDown, isPressed) != isPressed) display.setButton(isPressed);
        // Slows the twin to the pace of real time, at which the window runs.
        std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(tickTime));
    }

    bool hasWindowWithIcon() const {
        XID root = 0, parent = 0, *windows = nullptr;
        unsigned count = 0;
        XQueryTree(display.display(), DefaultRootWindow(display.display()), &root, &parent, &windows, &count);
        // False makes the atom if it does not exist yet: the search then simply finds no match.
        const Atom icon = XInternAtom(display.display(), "_NET_WM_ICON", False);
        bool isFound = false;
        for (const XID window : std::span(windows, count)) {
            int number = 0;
            Atom* properties = XListProperties(display.display(), window, &number);
            isFound = isFound || std::count(properties, properties + number, icon);
            XFree(properties);
        }
        XFree(windows);
        return isFound;
    }
};

TEST_F(InstalledTest, AChildGoesThroughAMachineAndACourseIntoTheGallery) {
    ASSERT_TRUE(fs::exists(prefix / "share/ruxi-pintamo/data.bin")) << "start this by tests/installed/run";
    const Process program(command());
    enterScenes();
    ASSERT_TRUE(startProgram({}, "home"));
    systemEvents().emit(SystemEvent::applicationStart);
    const Subscription following = enterFrame().subscribe([this](const FrameEvent&) { followFinger(); });

    Play play(twin);
    std::ifstream lines(sourceFile("tests/app/course_test.play"));
    for (std::string line; std::getline(lines, line);) {
        // The window must have caught up before the pointer acts on it. Other lines are played
        // without waiting.
        if (line.starts_with("tap") || line.starts_with("drag")) {
            expected = twin.picture();
            ASSERT_TRUE(comesToLookAlike()) << "before: " << line;
        }
        play.line(line);
    }
    expected = twin.picture();
    EXPECT_TRUE(comesToLookAlike());
    EXPECT_TRUE(hasWindowWithIcon());

    int courses = 0;
    for (const auto& drawing : fs::directory_iterator(home / ".local/share/ruxi-pintamo/documents/data"))
        courses += fs::exists(drawing.path() / "course.json") && fs::exists(drawing.path() / "thumb.png");
    EXPECT_EQ(courses, 1);
}

}  // namespace
}  // namespace ruxi
