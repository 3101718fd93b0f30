// What the machines cost: until the first picture, and while they play.

#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::machines_bench {

namespace {

struct Machine {
    const char *name, *begin;  // the line that starts a game
    double opening, frame;     // the aims
};

const char* const trigger = "tap \"trigger\"";
const char* const launch = "drag \"stick\" 1388,1900 over 200ms";
constexpr Machine machines[] = {
    {"slot_machine", trigger, 150, 2}, {"fruit_machine", trigger, 150, 2}, {"egg_machine", trigger, 100, 2},
    {"pinball", launch, 100, 2},       {"pinball2", launch, 100, 2},
};

class Hall {
  public:
    explicit Hall(const Options& options) : engine_(options) {
        setUpApp(options);
        enterScenes();
        scenes().enter("blank", [] { return Ref<Scene>(new Scene); });
    }

    // Coming from an empty screen, so that nothing of the role is loaded.
    double open(const Machine& machine) {
        gotoScene({"blank"});
        engine_.advance(100);
        window_.paint();
        return cost([&] {
            gotoScene(scene_info::mini_game({.typeName = "face3", .gameName = machine.name}));
            frame();
        });
    }

    // Of the ticks from the start of a game until the machine slows down, or prints its card.
    double slowestFrame(const Machine& machine) {
        open(machine);
        engine_.advance(600);
        Play(engine_).line(machine.begin);
        window_.paint();
        double slowest = 0;
        for (int i = 0; i < 330; ++i) {
            const double time = ownCost([&] { frame(); });
            if (findShown("card")) break;
            slowest = std::max(slowest, time);
        }
        return slowest;
    }

  private:
    void frame() {
        engine_.tick();
        window_.paint();
    }

    Engine engine_;
    ShownStage window_;
};

double medianOf(const std::function<double()>& measure) {
    std::vector<double> times(7);
    std::ranges::generate(times, measure);
    return median(times);
}

const Bench bench("machines", [](const Options& options) {
    Hall hall(options);
    for (const Machine& machine : machines) {
        const std::string name = machine.name;
        report(name + " opens with face3, until its first picture",
               medianOf([&] { return hall.open(machine); }), "ms", atMost(machine.opening));
        report(name + ", slowest tick and picture of a game, main thread",
               medianOf([&] { return hall.slowestFrame(machine); }), "ms", atMost(machine.frame));
    }
});

}  // namespace

}  // namespace ruxi::machines_bench
