// A child colours a free sheet for an hour, with one finger and the crayon as it comes. The picture is all
// that has to be kept, so the hour takes little more memory than its first minutes.

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/saved_drawings.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "engine/display/touches.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::colouring_bench {

namespace {

// One sweep a second across the sheet and back, each a little lower.
void colour(ShownStage& window, int minutes) {
    constexpr int ticksOfSweep = 50, rest = 10;
    for (int sweep = 0; sweep < minutes * 60; ++sweep) {
        const double y = 300 + sweep * 37 % 1000;
        for (int tick = 0; tick < ticksOfSweep + rest; ++tick) {
            const double share = tick / double{ticksOfSweep};
            const Vec2 place{sweep % 2 ? 1400 - 1200 * share : 200 + 1200 * share, y + 40 * share};
            if (tick == 0) touches().press(1, place, 0);
            if (tick > 0 && tick < ticksOfSweep) touches().move(1, place, 0);
            if (tick == ticksOfSweep) touches().release(1, place, 0);
            engine().tick();
            if (tick % 10 == 0) window.paint();
        }
    }
}

const Bench bench("colouring", [](const Options& options) {
    Engine engine(options);
    setUpApp(options);
    enterScenes();
    gotoScene(scene_info::tutorial_draw());
    engine.advance(3000);
    Play(engine).line("tap \"icon-2\"");
    ShownStage window;
    colour(window, 5);
    if (SavedDrawings().all().empty()) throw ProgramError("nothing was drawn");
    const double early = residentMegabytes();
    colour(window, 55);
    report("an hour of colouring with one finger, memory beyond that after five minutes",
           residentMegabytes() - early, "MB", atMost(60));
});

}  // namespace

}  // namespace ruxi::colouring_bench
