// A tick of a race costs little more than its physics, whatever the length of the road, and a restart is
// quick. What a picture costs is told in screens of plain blending.

#include <cstdlib>
#include <filesystem>

#include "app/car/race/game.h"
#include "app/car/race/helper.h"
#include "app/saved_cars.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "lib/start/set_up.h"
#include "measure.h"

using namespace ruxi;
using namespace ruxi::car;

namespace {

double now() {
    return processorTime(CLOCK_THREAD_CPUTIME_ID);
}

Ref<RaceGame> startRace(const std::string& levelId) {
    const Ref<RaceGame> game = new RaceGame(create<Group>(), whollyPaintedCar(), {levelId});
    game->create();
    game->start();
    game->startTracking();
    return game;
}

// Mean times of a whole tick and of its physics, while the car is driven through the section, or is held up
// in it.
Pair measureTicks(Engine& engine, int section) {
    constexpr int mostTicks = 900;
    // The physics runs between the last frame listener and the first late one.
    double physicsStart = 0, physicsTime = 0, tickTime = 0;
    const Subscription after =
        lateFrame().subscribe([&](const FrameEvent&) { physicsTime += now() - physicsStart; });
    const Ref<RaceGame> game = startRace(std::to_string(section));
    const Subscription before = enterFrame().subscribe([&](const FrameEvent&) { physicsStart = now(); });

    const levels::LoaderManager& road = *game->levelContext().host->levelLoader;
    const DisplayObject& chassis = *game->car().getChassis();
    game->touch({.x = 1500});
    while (chassis.x < 3000 && game->carControllable() && game->getTimeConsuming() < 20) engine.tick();
    physicsTime = 0;
    int ticks = 0;
    do {
        const double start = now();
        engine.tick();
        tickTime += now() - start;
    } while (++ticks < mostTicks && chassis.x < road.endPosMark->x - 1500);
    game->exit();
    return {tickTime / ticks, physicsTime / ticks};
}

// With the physics at rest and the car pushed along by hand, so that camera and background are all that
// works.
double measureScrolling(Engine& engine, int extraSections) {
    constexpr int ticks = 3000;
    const Ref<RaceGame> game = startRace("start");
    levels::placePieces(*game->levelContext().host->levelLoader,
                        std::vector<std::string>(extraSections, "levelstart"));
    physics::pause();
    game->levelContext().host->levelLoader->setPaused(true);  // its paths and animations
    game->car().handleAllAnimations(false);
    const double start = now();
    for (int tick = 0; tick < ticks; ++tick) {
        game->car().getChassis()->x += 15;
        engine.tick();
    }
    const double time = (now() - start) / ticks;
    game->exit();
    return time;
}

double measureRestart(int section) {
    const Ref<RaceGame> first = startRace(std::to_string(section));
    const double start = processorTime();
    const std::vector<Ref<Texture>> held = texturesIn(*first->view());
    first->exit();
    const Ref<RaceGame> second = startRace(std::to_string(section));
    const double time = processorTime() - start;
    second->exit();
    return time;
}

// The processor time of all threads for painting the stage at 768 x 1024.
double measurePainting() {
    GlTexture target(768, 1024);
    std::vector<double> times;
    DrawList shown;  // holds the textures made for small pictures, as the window's list does
    for (int round = 0; round < 9; ++round) {
        const double start = processorTime();
        DrawList list;
        Painter painter(list, {0.5, 0, 0, 0.5, 0, 0});
        painter.pushClip({0, 0, 1536, 2048});
        stage().paint(painter);
        render(list,
               {.framebuffer = target.framebuffer(), .width = target.width(), .height = target.height()});
        finishRendering();
        times.push_back(processorTime() - start);
        shown = list;
    }
    return median(times);
}

// Some way into the section, or where the car is held up in it.
double measurePicture(Engine& engine, int section) {
    const Ref<RaceGame> game = startRace(std::to_string(section));
    game->touch({.x = 1500});
    while (game->car().getChassis()->x < 4500 && game->getTimeConsuming() < 10) engine.tick();
    const double time = measurePainting();
    game->exit();
    return time;
}

double measureScreenWidePicture() {
    const Ref<Image> image = create<Image>(Picture(whollyPaintedCar().body), 1536, 2048, 768, 1024);
    const double time = measurePainting();
    image->removeSelf();
    return time;
}

}  // namespace

int main() {
    char home[] = "/tmp/ruxi-race-XXXXXX";
    if (!mkdtemp(home)) return 1;
    {
        Engine engine({.headless = true, .home = home});
        setUpApp({});
        Pair busiest{};
        int busiestSection = 0;
        double slowestRestart = 0, slowestPicture = 0;
        for (int section = 1; section <= sectionCount; ++section) {
            if (const Pair times = measureTicks(engine, section); times.measured > busiest.measured) {
                busiest = times;
                busiestSection = section;
            }
            slowestRestart = std::max(slowestRestart, measureRestart(section));
            slowestPicture = std::max(slowestPicture, measurePicture(engine, section));
        }
        const std::string name = "a tick of the busiest section (" + std::to_string(busiestSection) + ") / ";
        report((name + "aim").c_str(), busiest.measured, 4, "ms", "at most 1.00");
        report((name + "its physics").c_str(), busiest.measured, busiest.against, "ms", "at most 2.00");
        report("camera and background, 30 sections / 1", measureScrolling(engine, 29),
               measureScrolling(engine, 0), "ms", "at most 1.20");
        report("the slowest restart of a race / aim", slowestRestart, 300, "ms", "at most 1.00");
        report("the slowest picture of a race / one blended picture", slowestPicture,
               measureScreenWidePicture(), "ms");
    }
    std::filesystem::remove_all(home);
}
