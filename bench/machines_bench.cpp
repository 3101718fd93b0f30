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
    double opening, shown;     // the aims
};

const char* const trigger = "tap \"trigger\"";
const char* const launch = "drag \"stick\" 1388,1900 over 200ms";
constexpr Machine machines[] = {
    {"slot_machine", trigger, 150, 30}, {"fruit_machine", trigger, 150, 40}, {"egg_machine", trigger, 150, 5},
    {"pinball", launch, 150, 5},        {"pinball2", launch, 150, 5},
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
            engine_.tick();
            window_.paint();
        });
    }

    // Of the ticks from the start of a game until the machine slows down, or prints its card.
    SlowestTick slowestTick(const Machine& machine) {
        open(machine);
        engine_.advance(600);
        Play(engine_).line(machine.begin);
        window_.paint();
        SlowestTick slowest;
        for (int i = 0; i < 330; ++i) {
            SlowestTick next = slowest;
            next.add(window_, [this] { engine_.tick(); });
            if (findShown("card")) break;
            slowest = next;
        }
        return slowest;
    }

  private:
    Engine engine_;
    ShownStage window_;
};

const Bench bench("machines", [](const Options& options) {
    Hall hall(options);
    for (const Machine& machine : machines) {
        std::vector<double> openings, alone, shown;
        for (int game = 0; game < 7; ++game) {
            openings.push_back(hall.open(machine));
            const SlowestTick slowest = hall.slowestTick(machine);
            alone.push_back(slowest.alone);
            shown.push_back(slowest.shown);
        }
        const std::string name = machine.name;
        report(name + " opens with face3, until its first picture", median(openings), "ms",
               atMost(machine.opening));
        SlowestTick{median(alone), median(shown)}.report("  a game on it", atMost(2), atMost(machine.shown));
    }
});

}  // namespace

}  // namespace ruxi::machines_bench
