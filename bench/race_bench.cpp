// A tick of a race costs little more than its physics, whatever the length of the road, and a restart is
// quick. On a laptop's display, where the road is widest.

#include "app/car/race/game.h"
#include "app/car/race/helper.h"
#include "app/saved_cars.h"
#include "engine/app/engine.h"
#include "lib/start/set_up.h"
#include "physics_watch.h"
#include "shown_stage.h"

namespace ruxi::race_bench {

namespace {

using namespace car;

Ref<RaceGame> startRace(int section) {
    const Ref<RaceGame> game = new RaceGame(create<Group>(), whollyPaintedCar(), {std::to_string(section)});
    game->create();
    game->start();
    game->startTracking();
    game->touch({.x = 1500});  // the right pedal
    return game;
}

// Means of the main thread; the picture counts for all threads.
struct Drive {
    int section = 0;
    double tick = 0, physics = 0, picture = 0;
};

// Through the section, or up to where the car is held up in it.
Drive drive(Engine& engine, int section) {
    constexpr int mostTicks = 900, ticksPerPicture = 10;
    PhysicsWatch physics;
    const Ref<RaceGame> game = startRace(section);
    const levels::LoaderManager& road = *game->levelContext().host->levelLoader;
    const DisplayObject& chassis = *game->car().getChassis();
    while (chassis.x < 3000 && game->carControllable() && game->getTimeConsuming() < 20) engine.tick();
    physics.start();
    ShownStage window;
    window.paint();
    std::vector<double> pictures;
    double tickTime = 0;
    int ticks = 0;
    do {
        tickTime += ownCost([&] { engine.tick(); });
        if (ticks % ticksPerPicture == 0) pictures.push_back(cost([&] { window.paint(); }));
    } while (++ticks < mostTicks && chassis.x < road.endPosMark->x - 1500);
    const double physicsTime = physics.time();
    game->exit();
    return {section, tickTime / ticks, physicsTime / ticks, median(pictures)};
}

// The usual tick with its picture at the start of section 1. Of the further sections neither the orders run
// nor anything is seen.
double driveFromStart(Engine& engine, const std::vector<std::string>& furtherSections) {
    const Ref<RaceGame> game = startRace(1);
    levels::placePieces(*game->levelContext().host->levelLoader, furtherSections);
    ShownStage window;
    std::vector<double> times;
    for (int tick = 0; tick < 300; ++tick)
        times.push_back(cost([&] {
            engine.tick();
            window.paint();
        }));
    game->exit();
    return median(times);
}

double restart(int section) {
    ShownStage window, nextWindow;  // else what looks the same again would not be painted
    const Ref<RaceGame> first = startRace(section);
    window.paint();
    Ref<RaceGame> second;
    const double time = cost([&] {
        const std::vector<Ref<Texture>> held = texturesIn(*first->view());
        first->exit();
        second = startRace(section);
        nextWindow.paint();
    });
    second->exit();
    return time;
}

double blendedScreen() {
    const Ref<Image> image = create<Image>(Picture(whollyPaintedCar().body), 3000, 2048, 768, 1024);
    ShownStage window;
    window.paint();
    std::vector<double> times;
    for (int i = 0; i < 51; ++i) {
        image->x += 1;
        times.push_back(cost([&] { window.paint(); }));
    }
    image->removeSelf();
    return median(times);
}

void reportPicture(const std::string& name, const Drive& drive) {
    report(name + " / a screen of plain blending", {drive.picture, blendedScreen()}, "ms", atMost(7));
}

// Returns the section whose pictures are the dearest.
int measureLaptop(const Options& given) {
    Options options = given;
    options.width = 1366;
    options.height = 768;
    Engine engine(options);
    setUpApp(options);
    Drive busiest, dearest;
    double slowestRestart = 0;
    std::vector<std::string> otherSections;
    for (int section = 1; section <= sectionCount; ++section) {
        const Drive times = drive(engine, section);
        if (times.tick > busiest.tick) busiest = times;
        if (times.picture > dearest.picture) dearest = times;
        slowestRestart = std::max(slowestRestart, restart(section));
        if (section > 1) otherSections.push_back("level" + std::to_string(section));
    }
    const std::string name = "a tick of the busiest section (" + std::to_string(busiest.section) + ")";
    report(name + ", without its picture", busiest.tick, "ms", atMost(4));
    report(name + " / its physics", {busiest.tick, busiest.physics}, "ms", atMost(2));
    reportPicture("a picture of section " + std::to_string(dearest.section) + ", the dearest", dearest);
    report("tick and picture at the start of twelve sections, without their orders / of one",
           takeTurns(
               5, [&] { return driveFromStart(engine, otherSections); },
               [&] { return driveFromStart(engine, {}); }),
           "ms", atMost(1.8));
    report("the slowest restart of a race, with its first picture", slowestRestart, "ms", atMost(300));
    return dearest.section;
}

const Bench bench("race", [](const Options& options) {
    const int dearest = measureLaptop(options);
    Engine engine(options);
    setUpApp(options);
    reportPicture("on an upright sheet, that section", drive(engine, dearest));
});

}  // namespace

}  // namespace ruxi::race_bench
