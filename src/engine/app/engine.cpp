#include "engine/app/engine.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <optional>

#include "engine/app/play.h"
#include "engine/app/two_windows.h"
#include "engine/app/window.h"
#include "engine/base/heap.h"
#include "engine/base/random.h"
#include "engine/device/events.h"
#include "engine/device/pollers.h"
#include "engine/device/viewport.h"
#include "engine/display/layer.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "engine/draw/painter.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/screen_picture.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/folders.h"
#include "engine/net/http.h"
#include "engine/particles/emitter.h"
#include "engine/physics/world.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sounds.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {

using SteadyClock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

Engine* running = nullptr;

// More ticks than these are not made up after a slow picture.
constexpr int mostTicksAtOnce = 5;
// A text that grew is drawn sharp a moment after its last movement.
constexpr double settlingTime = 200;

// All that a person sees, for a target of so many pixels.
void listScreen(DrawList& list, int pixelWidth, int pixelHeight) {
    list.clear();
    const Transform toWindow = viewport().toWindow(pixelWidth, pixelHeight), toContent = toWindow.inverse();
    Painter painter(list, toWindow);
    // The background also lies beside the screen, where the window is wider.
    const Vec2 start = toContent.apply(Vec2{0, 0}),
               end = toContent.apply(Vec2{static_cast<double>(pixelWidth), static_cast<double>(pixelHeight)});
    const Bounds window{start.x, start.y, end.x, end.y};
    painter.pushClip(window);
    painter.box(Fill(captureBackground()), Colour(), window);
    painter.pushClip(viewport().visibleArea());
    stage().paint(painter);
    dialogLayer().paint(painter);
    painter.popClip();
    painter.popClip();
}

CopyKind copyKindOf(const Options& options) {
    if (!options.openerId.empty() || (options.monitor && options.home.empty())) return CopyKind::further;
    return options.headless ? CopyKind::any : CopyKind::only;
}

std::string resourceFolder() {
    std::error_code error;
    const std::optional<std::string> folder =
        findResources(std::filesystem::read_symlink("/proc/self/exe", error));
    if (!folder) throw ProgramError("the program cannot start without its resources");
    return *folder;
}

}  // namespace

struct Engine::Parts {
    std::optional<Window> window;
    std::optional<TwoWindows> twoWindows;
    int pixelWidth = 768, pixelHeight = 1024;  // without a window
    ScreenPicture screen;
    long seenCallbacks = 0;
    long errorsAtStart = unhandledErrorCount();
    double restsFrom = 0;  // engine time at which the screen stands still
    SteadyClock::time_point nextTick = SteadyClock::now();
};

Engine::Engine(const Options& options) : parts_(std::make_unique<Parts>()) {
    if (running) throw ProgramError("the engine runs already");
    setUpHeap();
    if (options.seed) random().seed(*options.seed);
    if (!setBaseFolders(options.home, resourceFolder(), copyKindOf(options)))
        throw ProgramError("the program cannot start without its folders");
    setPhotosHome(options.home);
    if (!options.headless) {
        allowSoundDevice();
        parts_->window.emplace(options);
        parts_->twoWindows.emplace(*parts_->window, !options.openerId.empty());
        parts_->pixelWidth = parts_->window->pixelWidth();
        parts_->pixelHeight = parts_->window->pixelHeight();
        loadPicturesAhead(true);
    } else if (options.width) {
        parts_->pixelWidth = options.width;
        parts_->pixelHeight = options.height;
    }
    detail::setTickCount(0);
    detail::setWindowViewport(Viewport::forWindow(parts_->pixelWidth, parts_->pixelHeight));
    detail::setViewport(windowViewport());
    running = this;
}

Engine::~Engine() {
    finishFileWork();  // nothing that was to be saved is lost, and no answer meets the next engine
    loadPicturesAhead(false);
    pictureWorkers().stop();  // the next engine may have other folders
    clearHttp();
    touches().clear();
    scenes().clear();
    clearStage();
    dialogLayer().removeChildren();
    timers().clear();
    transitions().clear();
    clearSounds();
    enterFrame().clear();
    lateFrame().clear();
    physics::detail::clear();
    physicsStep().clear();
    clearEvents();
    setBackground({0, 0, 0, 1});
    setParticleTimeScale(1);
    parts_.reset();
    running = nullptr;
}

void Engine::tick() {
    detail::setTickCount(detail::tickCount() + 1);
    const double now = engineTime();
    runPollers(Poll::tick);
    // Without a window the clock is turned by hand, and file work takes no time on it.
    parts_->window ? pollFileWork() : finishFileWork();
    pollSounds();
    timers().tick(now);
    transitions().tick(now);
    enterFrame().emit({now});
    physicsStep().emit();
    lateFrame().emit({now});
}

void Engine::advance(double milliseconds) {
    for (int ticks = static_cast<int>(std::ceil(milliseconds / tickTime - 1e-9)); ticks > 0 && !isEnding_;
         --ticks)
        tick();
}

Pixels Engine::picture() {
    const std::optional<Window>& window = parts_->window;
    const int width = window ? window->pixelWidth() : parts_->pixelWidth;
    const int height = window ? window->pixelHeight() : parts_->pixelHeight;
    DrawList list;
    listScreen(list, width, height);
    return renderPixels(list, width, height);
}

int Engine::play(std::istream& lines) {
    systemEvents().emit(SystemEvent::applicationStart);
    tick();
    const int status = Play(*this).run(lines);
    touches().cancelAll();
    systemEvents().emit(SystemEvent::applicationExit);
    return status == 0 && unhandledErrorCount() > parts_->errorsAtStart ? 1 : status;
}

int Engine::run() {
    Window& window = *parts_->window;
    systemEvents().emit(SystemEvent::applicationStart);
    parts_->nextTick = SteadyClock::now();
    while (!isEnding_) {
        drawIfChanged();
        window.serve(window.isMinimised() ? 100
                                          : Milliseconds(parts_->nextTick - SteadyClock::now()).count());
        if (window.isClosed()) exit();
        parts_->twoWindows->serve();
        if (window.isMinimised()) {
            runPollers(Poll::minimised);
            parts_->nextTick = SteadyClock::now();  // the clock stands still
        } else {
            catchUp();
        }
    }
    touches().cancelAll();
    systemEvents().emit(SystemEvent::applicationExit);
    return 0;
}

void Engine::raiseWindow() {
    if (parts_->twoWindows) parts_->twoWindows->bringToFront();
}

void Engine::shareDisplay() {
    if (parts_->twoWindows) parts_->twoWindows->shareDisplay();
}

void Engine::makeRoom() {
    if (parts_->twoWindows) parts_->twoWindows->makeRoom();
}

void Engine::setWindowIcon(const std::string& file) {
    if (!parts_->window) return;
    if (std::optional<Pixels> icon = decodePicture(readFile(file, Folder::resource).value_or("")))
        parts_->window->setIcon(*icon);
}

void Engine::catchUp() {
    const auto step = std::chrono::duration_cast<SteadyClock::duration>(Milliseconds(tickTime));
    for (int made = 0; SteadyClock::now() >= parts_->nextTick && !isEnding_; ++made) {
        if (made == mostTicksAtOnce) {
            parts_->nextTick = SteadyClock::now() + step;  // the rest of the lost time is dropped
            return;
        }
        tick();
        parts_->nextTick += step;
    }
}

// Only callbacks change what is shown, and effects that move by themselves.
bool Engine::isAtRest() {
    if (parts_->seenCallbacks != detail::callbackCount || parts_->screen.isMoving())
        parts_->restsFrom = engineTime() + settlingTime;
    parts_->seenCallbacks = detail::callbackCount;
    return engineTime() > parts_->restsFrom;
}

void Engine::drawIfChanged() {
    Window& window = *parts_->window;
    const bool isResting = isAtRest(), isDamaged = window.takeDamage();
    if (window.isMinimised() || (isResting && !isDamaged)) return;
    guarded([&] {
        listScreen(parts_->screen.next(), window.pixelWidth(), window.pixelHeight());
        const auto changed = parts_->screen.paint(window.pixelWidth(), window.pixelHeight());
        if (isDamaged || changed)
            window.present(parts_->screen, isDamaged ? parts_->screen.whole() : *changed);
    });
    parts_->seenCallbacks = detail::callbackCount;  // drawing changes nothing
}

Engine& engine() {
    if (!running) throw ProgramError("the engine does not run");
    return *running;
}

void setBackground(const Colour& colour) {
    captureBackground() = colour;
}

}  // namespace ruxi
