// What decorative particles cost: moving them, and drawing the paint splash.

#include "app/animations/splats.h"
#include "bare_quads.h"
#include "devtools/experiments/particle_tuning.h"
#include "engine/app/engine.h"
#include "engine/time/clock.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::particles_bench {

namespace {

constexpr int ticks = 300;

// With everything that costs: braking, falling, turning with the flight, watching the screen's edge.
void measureMoving(Engine& engine) {
    const Ref<Emitter> emitter = create<Emitter>({.x = 768, .y = 1024});
    const ParticleType type{.imagePath = {"assets/images/particle/splat_grey2.png"},
                            .imageWidth = 40,
                            .imageHeight = 40,
                            .velocityStart = 100,
                            .velocityVariation = 200,
                            .velocityChange = -0.5,
                            .directionVariation = 360,
                            .weight = 0.02,
                            .autoOrientation = true,
                            .scaleInSpeed = 0.1,
                            .fadeOutSpeed = -0.1,
                            .lifeTime = 10'000};
    // All 2,000 are wanted at once and for the whole measurement, hence the long lifeTime; the
    // check after it makes sure that none has ended.
    emitter->attach({.type = type, .rate = 2000});
    emitter->startOnce();
    // One tick passes before the clock starts, so that the start of the emitter is not part of the
    // figure.
    engine.tick();
    const double used = cost([&] { engine.advance(ticks * tickTime); });
    if (emitter->particles().size() != 2000) throw ProgramError("particles ended too soon");
    report("moving 2,000 particles for a tick, without the picture", used / ticks, "ms", atMost(0.2));
    emitter->removeSelf();
}

void measureEditor(Engine& engine) {
    const Ref<devtools::TunedEmitter> smoke = devtools::addSmoke(stage());
    smoke->parameters["maxParticles"] = 1000;
    // Time for the smoke to fill up before anything is measured.
    engine.advance(2000);
    ShownStage window;
    window.paint();
    const double used = ownCost([&] {
        for (int i = 0; i < ticks; ++i) {
            engine.tick();
            window.paint();
        }
    });
    // Particles end and new ones come, so the number may waver a little below 1,000. With far
    // fewer the figure would look better than it is.
    if (smoke->particles().size() < 950) throw ProgramError("too few particles");
    report("tick and picture of 1,000 particles in their editor, main thread", used / ticks, "ms",
           atMost(1.5));
    // Each measurement removes its emitter, because the next one runs in the same engine and would
    // pay for it.
    smoke->removeSelf();
}

void measureSplash(Engine& engine) {
    // Declared before the splash, so it is destroyed after the splash's reference is let go.
    Context owner;
    const Ref<animations::OilSplats> splash = create<animations::OilSplats>(owner);
    splash->startPlay();
    engine.advance(6000);
    const Pair times = paintedAndBare(15, *splash);
    // The number of blots is read from the emitter as it is after the six seconds, so the row
    // tells what was really drawn.
    report("the paint splash of " + std::to_string(splash->emitter().particles().size()) +
               " blots / bare drawing",
           rates(1000, times), "/s", atLeast(0.8));
    splash->removeSelf();
}

const Bench bench("particles", [](const Options& options) {
    Engine engine(options);
    measureMoving(engine);
    measureEditor(engine);
    measureSplash(engine);
});

}  // namespace

}  // namespace ruxi::particles_bench
